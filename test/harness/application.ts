/**
 * Starts and controls the real application for a test, with a home directory and a display of its own:
 *
 *     const quelmont = await startApplication({ args: ["--testnet"] });
 *     const wallet = await quelmont.walletPage();        // Playwright's Frame: getByRole, locator, evaluate…
 *     await wallet.getByRole("button", { name: "Create" }).click();
 *     await quelmont.answerConfirmation("Accept");
 *     await quelmont.chooseMenu("View", "Reload UI");    // also: answerBox("Yes"), chooseFile("/path")
 *     await quelmont.stop();       // fails if a process or a temporary file is left, or a programming error was logged
 *
 * A test that ends without `stop`, also one that fails, is stopped and checked all the same.
 *
 *     npx vitest run --project e2e test/e2e/NAME.test.ts      # runs one file; QUELMONT_SHOW=1 shows the windows
 */
import { type ChildProcess, spawn } from "node:child_process";
import { randomUUID } from "node:crypto";
import { once } from "node:events";
import { chmod, mkdir, mkdtemp, readdir, readFile, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { isDeepStrictEqual } from "node:util";
import type { Frame } from "playwright-core";
import { onTestFinished } from "vitest";
import { PROGRAMMING_ERROR } from "#app/helpers/errors.ts";
import { controlDesktop, prepareDesktop } from "./desktop.ts";
import { connectToPages, findEndpoint } from "./electron.ts";
import { freePort } from "./ports.ts";
import { clickOverPage, TIMEOUT_MS, until } from "./waiting.ts";

export type Settings = {
  /** The application's command line. Without `--custombinpath` the local network's programs are used. */
  args?: string[];
  env?: Record<string, string | undefined>;
  /** The home directory of an earlier application in the same test, to open it again. */
  home?: string;
  /** Starts it with `npm start`, like a user. */
  usesNpm?: boolean;
  /** Starts it in a terminal. Writing "\\x03" to the process presses Ctrl+C there, and killing it closes the terminal. */
  hasTerminal?: boolean;
  /** Another folder with a built application. */
  folder?: string;
  /** The number of pages that the application loads at its start; by default the wallet page and the confirmation view. */
  pages?: number;
};

const root = join(import.meta.dirname, "../..");
export const dataDirectoryOf = (home: string): string => join(home, ".config/quelmont");

/**
 * Waits until an expression is true in a page. Playwright's own `waitForFunction` evaluates code in the page, which the
 * content security policy forbids.
 */
export const holds = <Arg>(page: Frame, claim: string | ((arg: Arg) => unknown), arg?: Arg): Promise<true> =>
  until(`${claim}`, async () => {
    const answer =
      typeof claim === "string"
        ? page.evaluate(`Boolean(${claim})`)
        : page.evaluate(claim as (arg: unknown) => unknown, arg);
    const isLeaving = (error: Error) => {
      if (!error.message.includes("context was destroyed")) throw error;
    };
    return (await answer.catch(isLeaving)) ? true : undefined;
  });

/** Runs `cause`, which reloads a page, and waits for the new document: for a moment the old one still answers. */
export const reloadBy = async (page: Frame, cause: () => Promise<unknown>): Promise<void> => {
  await page.evaluate("window.isOld = true");
  await cause();
  await holds(page, "!window.isOld && document.readyState === 'complete'");
};

/** Finds every process that an application has started, directly or not: all have the run's id in their environment. */
const processesOf = async (run: string): Promise<{ pid: number; command: string }[]> => {
  const pids = (await readdir("/proc")).filter((name) => /^\d+$/.test(name));
  const found = await Promise.all(
    pids.map(async (pid) => {
      const environment = await readFile(`/proc/${pid}/environ`, "utf8").catch(() => "");
      if (!environment.includes(`QUELMONT_RUN=${run}`)) return [];
      const command = await readFile(`/proc/${pid}/cmdline`, "utf8").catch(() => "");
      return command ? [{ pid: Number(pid), command: command.replaceAll("\0", " ").slice(0, 200) }] : [];
    }),
  );
  return found.flat();
};

/** The directory of a run: its home, its temporary files, and a folder of programs that comes first on PATH. */
const prepareHome = async (given: string | undefined): Promise<string> => {
  const home = given ?? (await mkdtemp(join(tmpdir(), "quelmont-test-")));
  await mkdir(join(home, "bin"), { recursive: true });
  const opener = join(home, "bin/xdg-open");
  await writeFile(opener, `#!/bin/sh\necho "$1" >> "${join(home, "opened-links")}"\n`);
  await chmod(opener, 0o755);
  return home;
};

/** The programming errors in the application's logs, such as a failed background command. */
const programmingErrors = async (home: string): Promise<string[]> => {
  const directory = dataDirectoryOf(home);
  // further instances write their own log files
  const names = (await readdir(directory).catch(() => [])).filter((name) => /^quelmont.*\.log$/.test(name));
  const logs = await Promise.all(names.map((name) => readFile(join(directory, name), "utf8")));
  return logs.flatMap((log) => log.split("\n")).filter((line) => line.includes(PROGRAMMING_ERROR));
};

/** Starts the application without waiting for a window, for tests in which it exits by itself. */
export const launchApplication = async (settings: Settings = {}) => {
  const { args = [], env = {}, home: given, folder, usesNpm, hasTerminal } = settings;
  const home = await prepareHome(given);
  const run = randomUUID();
  // a short name: Chromium creates a socket in this folder, whose path is limited to 107 characters
  const temporary = await mkdtemp(join(home, "t"));
  const trezorBridge = `http://127.0.0.1:${await freePort()}`;
  const { XDG_CONFIG_HOME: _, DISPLAY, WAYLAND_DISPLAY, ...inherited } = process.env;
  // several windows on one display without a window manager would take the focus from each other
  const display = process.env.QUELMONT_SHOW === "1" ? { DISPLAY, WAYLAND_DISPLAY } : {};
  const start = usesNpm ? ["npm", "start", "--"] : [process.execPath, join(root, "scripts/start.mjs")];
  const command = [...start, ...args];
  const [program = "", ...words] = hasTerminal ? ["script", "-qfec", command.join(" "), "/dev/null"] : command;
  const child = spawn(program, words, {
    cwd: root,
    stdio: ["pipe", "pipe", "pipe"],
    env: {
      ...inherited,
      ...display,
      HOME: home,
      TMPDIR: temporary,
      PATH: `${join(home, "bin")}:${process.env.PATH}`,
      QUELMONT_HOME: home,
      QUELMONT_RUN: run,
      QUELMONT_BUILT: "1",
      QUELMONT_TREZOR_BRIDGE_URL: trezorBridge,
      ...(folder && { QUELMONT_FOLDER: folder }),
      ...(await prepareDesktop(home, run)),
      ...env,
    },
  });
  let output = "";
  for (const stream of [child.stdout, child.stderr]) stream.on("data", (data: Buffer) => (output += data));
  const exited = once(child, "exit").then(([code, signal]) => ({
    code: code as number | null,
    signal: signal as string | null,
  }));
  let isChecked = false;

  /** Waits for every process of this run to exit; any that remains is an error, and is killed here. */
  const checkNothingLeft = async () => {
    if (isChecked) return;
    isChecked = true;
    let left = await processesOf(run);
    // the programs notice only after a while that a killed application has gone
    for (let waits = 0; left.length > 0 && waits < 200; waits++) {
      await new Promise((resolve) => setTimeout(resolve, 100));
      left = await processesOf(run);
    }
    for (const { pid } of left) process.kill(pid, "SIGKILL");
    // an Electron that was killed leaves the folder of its lock
    const files = (await readdir(temporary)).filter((name) => !name.startsWith("scoped_dir"));
    if (left.length > 0)
      throw new Error(`Left running:\n${left.map(({ command }) => command).join("\n")}\n\n${output}`);
    if (files.length > 0) throw new Error(`Left in the temporary directory: ${files.join(", ")}`);
    const errors = await programmingErrors(home);
    if (errors.length > 0) throw new Error(`Logged:\n${errors.join("\n")}`);
  };

  /** Asks the application to exit, like the system does, and checks that no process or file is left. */
  const stop = async () => {
    let isForced = false;
    const timer = setTimeout(() => {
      isForced = child.kill("SIGKILL");
    }, TIMEOUT_MS);
    child.kill("SIGTERM");
    await exited;
    clearTimeout(timer);
    await checkNothingLeft();
    if (isForced) throw new Error(`The application didn't end when asked.\n${output}`);
  };

  onTestFinished(async () => {
    try {
      await stop();
    } finally {
      if (!given) await rm(home, { recursive: true, force: true });
    }
  });
  return {
    home,
    run,
    trezorBridge,
    process: child as ChildProcess,
    exited,
    output: () => output,
    checkNothingLeft,
    stop,
  };
};

const lastLines = (text: string): string => text.trimEnd().split("\n").slice(-20).join("\n");

/** The beginning and the end of a page's text, where notices appear, or the error. */
const describeFrame = async (frame: Frame): Promise<string> => {
  const text = await frame.innerText("body", { timeout: 5000 }).catch(String);
  return `${frame.url()}: ${text.replaceAll(/\s+/g, " ").replace(/^(.{400}).+(.{400})$/, "$1 … $2")}`;
};

export type Application = Awaited<ReturnType<typeof startApplication>>;

/** Starts the application and waits until its pages can be accessed. */
export const startApplication = async (settings: Settings = {}) => {
  const launched = await launchApplication(settings);
  const { home, output } = launched;
  const endpoint = await until("Electron", () => {
    if (launched.process.exitCode !== null) throw new Error(`The application ended at its start.\n${output()}`);
    return findEndpoint(output());
  });
  const browser = await connectToPages(endpoint, settings.pages ?? 2);
  // Playwright keeps a temporary directory until the browser is closed, which takes 30 s while a wallet is open
  onTestFinished(async () => {
    try {
      await launched.stop();
    } finally {
      await browser.close();
    }
  });
  // the application decides whether a window may close; without a listener Playwright would confirm it first
  for (const context of browser.contexts()) {
    context.on("dialog", () => {});
    context.setDefaultTimeout(TIMEOUT_MS);
  }
  const frames = (): Frame[] =>
    browser.contexts().flatMap((context) => context.pages().flatMap((page) => page.frames()));

  // adds the page's text and the logs to the error, since a rare failure can't be reproduced easily
  onTestFinished(async ({ task }) => {
    const failure = task.result?.errors?.[0];
    if (!failure) return;
    const shown = await Promise.all(frames().map(describeFrame));
    const log = await readFile(join(dataDirectoryOf(home), "quelmont.log"), "utf8").catch(String);
    failure.message += ["\n\nShown:", ...shown, "Logged:", lastLines(log), "Printed:", lastLines(output())].join("\n");
  });

  /** Lists the frames in Playwright and the targets in Electron, to show where a page was lost. */
  const describePages = async (): Promise<string> => {
    const session = await browser.newBrowserCDPSession();
    const { targetInfos } = await session.send("Target.getTargets");
    const targets = targetInfos.map(({ type, url }) => `${type} ${url}`);
    return `Seen: ${frames().map((one) => one.url())}\nIn Electron: ${targets}\n${output()}`;
  };

  /** Waits until a page has loaded: before that its scripts, and the bridge, may be missing. */
  const frame = async (what: string, address: RegExp): Promise<Frame> => {
    const found = await until(what, () => frames().find((candidate) => address.test(candidate.url()))).catch(
      async (error: Error) => {
        throw new Error(`${error.message}\n${await describePages()}`);
      },
    );
    await found.waitForLoadState();
    return found;
  };
  const desktop = controlDesktop(home, launched.run);

  const confirmationView = () => frame("the confirmation view", /\/dist\/confirmation-dialog\.html/);

  /** The confirmation view, once it shows a confirmation and has stopped resizing. */
  const question = async (): Promise<Frame> => {
    const view = await confirmationView();
    await until("a question", async () => (await view.locator("#accept").isEnabled()) || undefined);
    await until("the view to rest", async () => {
      const before = await desktop.viewPlace();
      await new Promise((resolve) => setTimeout(resolve, 100));
      return (before && isDeepStrictEqual(before, await desktop.viewPlace())) || undefined;
    });
    return view;
  };

  const readBox = async () => (await until("a box", desktop.box)).text;

  return {
    ...launched,
    browser,
    desktop,
    /** Any page of the application, by its URL. */
    page: (address: RegExp) => frame(`the page ${address}`, address),
    walletPage: () => frame("the wallet page", /\/dist\/app\.html/),
    confirmationView,
    question,
    answerConfirmation: async (name: "Accept" | "Reject") =>
      clickOverPage((await question()).getByRole("button", { name })),
    exchangeWindow: async () => (await frame("the exchange's page", /127\.0\.0\.1:5760/)).page(),
    /** Clicks an item of the application menu. */
    chooseMenu: desktop.chooseMenu,
    /** Waits for a message box, and returns its text. */
    readBox,
    /** Waits for a message box, clicks one of its buttons, and returns its text. */
    answerBox: async (button: string) => {
      const text = await readBox();
      await desktop.answerBox({ button });
      return text;
    },
    /** Answers the file dialog with a path; without one it is cancelled. */
    chooseFile: async (path?: string) => {
      await readBox();
      await desktop.answerBox(path === undefined ? { button: "Cancel" } : { path });
    },
    /** The links that the application opened in the system's browser. */
    openedLinks: async () =>
      (await readFile(join(home, "opened-links"), "utf8").catch(() => "")).split("\n").filter(Boolean),
    /** Ends the main process at once, like a power failure. */
    kill: async () => {
      process.kill(await desktop.process(), "SIGKILL");
      await launched.exited;
    },
    /** Closes the window with its close button, which the application may refuse. */
    closeWindow: desktop.close,
  };
};
