/**
 * Starts the real application for a test, with a home directory of its own, and drives it:
 *
 *     const quelmont = await startApplication({ args: ["--testnet"] });
 *     const wallet = await quelmont.walletPage();        // Playwright's Frame: getByRole, locator, evaluate…
 *     await wallet.getByRole("button", { name: "Create" }).click();
 *     await quelmont.answerConfirmation("Accept");
 *     await quelmont.chooseMenu("View", "Reload UI");    // also: answerBox("Yes"), chooseFile("/path"), exchangeWindow()
 *     await quelmont.stop();       // fails if a process or a temporary file is left, or a programming error was logged
 *
 * A test that ends without `stop`, also one that fails, is stopped and checked all the same.
 * Run one file: npx vitest run --project e2e test/e2e/NAME.test.ts     QUELMONT_SHOW=1 shows the windows.
 */
import { type ChildProcess, spawn } from "node:child_process";
import { randomUUID } from "node:crypto";
import { once } from "node:events";
import { chmod, mkdir, mkdtemp, readdir, readFile, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { type Browser, chromium, type Frame, type Locator, type Page } from "playwright-core";
import { onTestFinished } from "vitest";
import { PROGRAMMING_ERROR } from "#app/helpers/errors.ts";
import { freePort } from "./ports.ts";

export type Settings = {
  /** The application's command line. Without `--custombinpath` the local network's programs are used. */
  args?: string[];
  env?: Record<string, string | undefined>;
  /** A directory that an earlier application of the same test left, to open it again. */
  home?: string;
  /** Another folder with a built application; for tests of the shell itself. */
  folder?: string;
  /** How many pages its window loads at the start: the wallet page and the confirmation view, unless said otherwise. */
  pages?: number;
};

const root = join(import.meta.dirname, "../..");
/** Long enough for a machine that has much else to do. */
const TIMEOUT_MS = 60_000;

export const dataDirectoryOf = (home: string): string => join(home, ".config/quelmont");

const until = async <T>(
  what: string,
  look: () => Promise<T | undefined> | T | undefined,
  timeoutMs = TIMEOUT_MS,
): Promise<T> => {
  const end = Date.now() + timeoutMs;
  for (;;) {
    const found = await look();
    if (found !== undefined) return found;
    if (Date.now() > end) throw new Error(`Waited ${timeoutMs / 1000} s in vain for ${what}`);
    await new Promise((resolve) => setTimeout(resolve, 25));
  }
};

/**
 * Waits until something holds in a page. Playwright's own wait polls inside the page, where its content policy forbids
 * what it polls with.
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

/** Does what loads a page again, and waits for the new document: for a moment the old one still answers. */
export const reloadBy = async (page: Frame, cause: () => Promise<unknown>): Promise<void> => {
  await page.evaluate("window.isOld = true");
  await cause();
  await holds(page, "!window.isOld && document.readyState === 'complete'");
};

/**
 * Clicks what has just appeared over a page. Until Chromium has drawn it, the pointer goes to the page below, and
 * Playwright takes such a click for done.
 */
export const clickOverPage = async (control: Locator): Promise<void> => {
  await until(`the pointer to reach ${control}`, async () => {
    await control.evaluate((element: HTMLElement) => {
      element.onmousemove = () => {
        element.onmousemove = null;
      };
    });
    await control.hover();
    return (await control.evaluate((element: HTMLElement) => element.onmousemove === null)) || undefined;
  });
  await control.click();
};

/** Every process that an application started, however far down, carries the name of its run in its environment. */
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

/** A directory that a run may fill: its home, with the temporary files and the programs that it finds first. */
const prepareHome = async (given: string | undefined): Promise<string> => {
  const home = given ?? (await mkdtemp(join(tmpdir(), "quelmont-test-")));
  await mkdir(join(home, "bin"), { recursive: true });
  const opener = join(home, "bin/xdg-open");
  await writeFile(opener, `#!/bin/sh\necho "$1" >> "${join(home, "opened-links")}"\n`);
  await chmod(opener, 0o755);
  return home;
};

/** What went wrong in the application without ending it, such as a command that failed in the background. */
const programmingErrors = async (home: string): Promise<string[]> => {
  const directory = dataDirectoryOf(home);
  // further instances write files of their own
  const names = (await readdir(directory).catch(() => [])).filter((name) => /^quelmont.*\.log$/.test(name));
  const logs = await Promise.all(names.map((name) => readFile(join(directory, name), "utf8")));
  return logs.flatMap((log) => log.split("\n")).filter((line) => line.includes(PROGRAMMING_ERROR));
};

/** Starts the application without waiting for a window: for starts that end by themselves. */
export const launchApplication = async ({ args = [], env = {}, home: given, folder }: Settings = {}) => {
  const home = await prepareHome(given);
  const run = randomUUID();
  // a short name: Chromium makes a socket below it, whose path may have 107 letters
  const temporary = await mkdtemp(join(home, "t"));
  const trezorBridge = `http://127.0.0.1:${await freePort()}`;
  const { XDG_CONFIG_HOME: _, ...inherited } = process.env;
  const child = spawn(process.execPath, [join(root, "scripts/start.mjs"), ...args], {
    cwd: root,
    stdio: ["ignore", "pipe", "pipe"],
    env: {
      ...inherited,
      HOME: home,
      TMPDIR: temporary,
      PATH: `${join(home, "bin")}:${process.env.PATH}`,
      QUELMONT_HOME: home,
      QUELMONT_RUN: run,
      QUELMONT_BUILT: "1",
      QUELMONT_INSPECT: "1",
      QUELMONT_TREZOR_BRIDGE_URL: trezorBridge,
      ...(process.env.QUELMONT_SHOW === "1" ? {} : { QUELMONT_HEADLESS: "1" }),
      ...(folder && { QUELMONT_FOLDER: folder }),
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

  /** Waits for every process of this run to end; what is left after that is a fault, and is ended here. */
  const checkNothingLeft = async () => {
    if (isChecked) return;
    isChecked = true;
    let left = await processesOf(run);
    for (let waits = 0; left.length > 0 && waits < 100; waits++) {
      await new Promise((resolve) => setTimeout(resolve, 50));
      left = await processesOf(run);
    }
    for (const { pid } of left) process.kill(pid, "SIGKILL");
    const files = await readdir(temporary);
    if (left.length > 0)
      throw new Error(`Left running:\n${left.map(({ command }) => command).join("\n")}\n\n${output}`);
    if (files.length > 0) throw new Error(`Left in the temporary directory: ${files.join(", ")}`);
    const errors = await programmingErrors(home);
    if (errors.length > 0) throw new Error(`Logged:\n${errors.join("\n")}`);
  };

  /** Asks the application to end, as the system does, and sees that nothing of it is left. */
  const stop = async () => {
    let isForced = false;
    const patience = setTimeout(() => {
      isForced = child.kill("SIGKILL");
    }, TIMEOUT_MS);
    child.kill("SIGTERM");
    await exited;
    clearTimeout(patience);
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
  return { home, trezorBridge, process: child as ChildProcess, exited, output: () => output, checkNothingLeft, stop };
};

const lastLines = (text: string): string => text.trimEnd().split("\n").slice(-20).join("\n");

/** What a page says first and last, where its notices are, or why that can't be told. */
const describeFrame = async (frame: Frame): Promise<string> => {
  const text = await frame.innerText("body", { timeout: 5000 }).catch(String);
  return `${frame.url()}: ${text.replaceAll(/\s+/g, " ").replace(/^(.{400}).+(.{400})$/, "$1 … $2")}`;
};

/**
 * Playwright loses a page that arrives while it connects, or while the test keeps its process busy, and then waits for
 * it for ever: it comes in only when Chromium has them all.
 */
const pagesArrived = (endpoint: string, count: number): Promise<true> =>
  until(`${count} pages in Chromium`, async () => {
    const listing = await fetch(`http://${new URL(endpoint).host}/json/list`);
    const targets = ((await listing.json()) as { type: string; url: string }[]).filter(({ url }) => url);
    const countOf = (kind: string) => targets.filter(({ type }) => type === kind).length;
    return (countOf("page") > 0 && countOf("iframe") >= count) || undefined;
  });

export type Application = Awaited<ReturnType<typeof startApplication>>;

/** Starts the application and waits until its pages can be reached. */
export const startApplication = async (settings: Settings = {}) => {
  const launched = await launchApplication(settings);
  const { home, output } = launched;
  const endpoint = await until("Chromium", () => {
    if (launched.process.exitCode !== null) throw new Error(`The application ended at its start.\n${output()}`);
    return /DevTools listening on (ws:\S+)/.exec(output())?.[1];
  });
  await pagesArrived(endpoint, settings.pages ?? 2);
  const browser: Browser = await chromium.connectOverCDP(endpoint);
  // Playwright keeps a temporary directory for as long as it thinks of the browser
  onTestFinished(() => browser.close());
  // the application decides whether a window may close; without a listener Playwright would decide first
  for (const context of browser.contexts()) {
    context.on("dialog", () => {});
    context.setDefaultTimeout(TIMEOUT_MS);
  }
  const pages = (): Page[] => browser.contexts().flatMap((context) => context.pages());

  const frames = (): Frame[] => pages().flatMap((page) => page.frames());

  // a failure that comes once in a thousand runs has to tell its cause that one time
  onTestFinished(async ({ task }) => {
    const failure = task.result?.errors?.[0];
    if (!failure) return;
    const shown = await Promise.all(frames().map(describeFrame));
    const log = await readFile(join(dataDirectoryOf(home), "quelmont.log"), "utf8").catch(String);
    failure.message += ["\n\nShown:", ...shown, "Logged:", lastLines(log), "Printed:", lastLines(output())].join("\n");
  });

  /** What Playwright sees and what Chromium has: the two tell whether a page was lost, and by whom. */
  const describePages = async (): Promise<string> => {
    const session = await browser.newBrowserCDPSession();
    const { targetInfos } = await session.send("Target.getTargets");
    const targets = targetInfos.map(({ type, url }) => `${type} ${url}`);
    return `Seen: ${frames().map((one) => one.url())}\nIn Chromium: ${targets}\n${output()}`;
  };

  /** A page is there once it has loaded: before that its scripts, and the bridge, may be missing. */
  const frame = async (what: string, address: RegExp): Promise<Frame> => {
    const found = await until(what, () => frames().find((candidate) => address.test(candidate.url()))).catch(
      async (error: Error) => {
        throw new Error(`${error.message}\n${await describePages()}`);
      },
    );
    await found.waitForLoadState();
    return found;
  };
  /** The document around the wallet page, where menus, boxes and file dialogs are drawn. */
  const shellFrame = (): Promise<Page> =>
    until("the window", () => pages().find((page) => /shell\.localhost/.test(page.url())));

  const confirmationView = () => frame("the confirmation view", /\/dist\/confirmation-dialog\.html/);

  /** The confirmation view once it shows a question and has come to rest: it moves as it grows with its text. */
  const question = async (): Promise<Frame> => {
    const view = await confirmationView();
    const element = await view.frameElement();
    const place = async () => JSON.stringify(await element.boundingBox());
    await until("a question", async () => (await view.locator("#accept").isEnabled()) || undefined);
    await element.waitForElementState("visible");
    await until("the view to rest", async () => {
      const before = await place();
      await new Promise((resolve) => setTimeout(resolve, 100));
      return before === (await place()) || undefined;
    });
    return view;
  };

  return {
    ...launched,
    browser,
    shellFrame,
    /** Any page of the application, by its address. */
    page: (address: RegExp) => frame(`the page ${address}`, address),
    walletPage: () => frame("the wallet page", /\/dist\/app\.html/),
    confirmationView,
    question,
    answerConfirmation: async (name: "Accept" | "Reject") =>
      clickOverPage((await question()).getByRole("button", { name })),
    exchangeWindow: () =>
      until("the exchange window", () => pages().find((page) => /127\.0\.0\.1:5760/.test(page.url()))),
    /** Clicks through the application menu. */
    chooseMenu: async (...labels: string[]) => {
      const shell = await shellFrame();
      for (const name of labels) await clickOverPage(shell.getByRole("menuitem", { name }));
    },
    /** Presses a button of the message box that is open, or opens within the usual patience; answers its text. */
    answerBox: async (button: string) => {
      const box = (await shellFrame()).getByRole("dialog");
      const text = await box.innerText();
      await clickOverPage(box.getByRole("button", { name: button, exact: true }));
      return text;
    },
    /**
     * Answers the file dialog with a path; without one it is cancelled. It uses no key: Chromium never reports back
     * on one that is released over a page which the answer loads again.
     */
    chooseFile: async (path?: string) => {
      const box = (await shellFrame()).getByRole("dialog");
      if (path === undefined) return clickOverPage(box.getByRole("button", { name: "Cancel" }));
      await box.getByLabel("Path").evaluate((field: HTMLInputElement, value) => {
        field.value = value;
      }, path);
      return clickOverPage(box.getByRole("button").last());
    },
    /** The links that the application opened in the system's browser. */
    openedLinks: async () =>
      (await readFile(join(home, "opened-links"), "utf8").catch(() => "")).split("\n").filter(Boolean),
    /** Closes the window as its user does: the application may refuse. */
    closeWindow: async () => (await shellFrame()).close({ runBeforeUnload: true }),
  };
};
