/**
 * Tests the main process of the real application: its start, its windows, its request filter, and all ways in which it
 * can exit.
 */
import { randomInt } from "node:crypto";
import { mkdir, readFile, writeFile } from "node:fs/promises";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { join } from "node:path";
import type { Frame } from "playwright-core";
import { beforeEach, expect, it, onTestFinished } from "vitest";
import type { Bridge } from "#app/bridge.ts";
import {
  type Application,
  dataDirectoryOf,
  holds,
  launchApplication,
  reloadBy,
  startApplication,
} from "#test/harness/application.ts";
import { seededRandom } from "#test/harness/monkey.ts";
import { giveNodeOwnPort } from "#test/harness/ports.ts";

/**
 * The tests drive the real application through its page, its views, its menus and its message
 * boxes, and then look for the result outside of it: in the configuration and log files of its
 * data directory, in its exit code and in the processes and files it leaves. `withBridge` runs
 * code in the page, and `startDaemons` builds on it for the tests that need running daemons.
 * Random waits come from one seeded generator that all tests share.
 */
const pathOf = (home: string, name: string) => join(dataDirectoryOf(home), name);
/**
 * Reads the whole file at each call, so it can be polled while the application writes.
 */
const readLog = ({ home }: { home: string }) => readFile(pathOf(home, "quelmont.log"), "utf8");

/**
 * Set TEST_SEED to repeat a run. Otherwise a whole number from 0 to 2147483646 is drawn.
 */
const SEED = Number(process.env.TEST_SEED ?? randomInt(2 ** 31 - 1));
/**
 * The generator continues from test to test, so a seed gives the same waits only when the same
 * tests run in the same order.
 */
const roll = seededRandom(SEED);
beforeEach(({ onTestFailed }) => onTestFailed(() => console.error(`TEST_SEED=${SEED}`)));

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/** Runs a function in the wallet page, with the bridge's objects. */
const withBridge = async <Answer, Argument>(
  page: Frame,
  work: (bridge: Bridge, argument: Argument) => Answer | Promise<Answer>,
  argument?: Argument,
): Promise<Answer> => {
  // The page may be there before the bridge is, and the function would then fail.
  await holds(page, "window.wallet");
  // The function travels as source text and can't see the test's variables, so values must come
  // through `argument`, as JSON. A missing argument arrives as null.
  return page.evaluate(`(${work})(globalThis, ${JSON.stringify(argument ?? null)})`) as Promise<Answer>;
};

/** Starts the node and a wallet's daemon, which must have exited at the end. */
const startDaemons = async (quelmont: Application) => {
  // The port must be set before the daemons start below.
  await giveNodeOwnPort(dataDirectoryOf(quelmont.home));
  const page = await quelmont.walletPage();
  await withBridge(page, async ({ wallet }) => {
    // The wallet must exist before its daemon can be started for it.
    await wallet.createNewWallet("mine", true);
    return Promise.all([wallet.startDaemon({}, true), wallet.startWallet("mine", true, {})]);
  });
  return page;
};

it("shows the wallet window, and asks the user there before a host is trusted", async () => {
  const quelmont = await startApplication();
  const page = await quelmont.walletPage();
  const view = await quelmont.confirmationView();
  // Turns both outcomes into strings, so that a refusal is an ordinary answer and not a failed
  // evaluation.
  const askFor = (host: string) =>
    withBridge(
      page,
      ({ wallet }, host) => {
        wallet.onConfirmationDialogCallbacks(
          () => {},
          () => {},
        );
        return wallet.allowVSPHost(host).then(
          () => "allowed",
          (error) => String(error),
        );
      },
      host,
    );

  // with this length, one line more or less depends on whether there is a scroll bar
  const host = `https://${"a".repeat(232)}.example`;
  // Not awaited yet: the promise settles only after the user has answered in the view.
  const accepted = askFor(host);
  await view.getByText(host).waitFor();
  // the view's height fits its content, with the buttons visible and without a scroll bar
  await holds(
    view,
    "innerWidth === 540 && innerHeight === dialog.offsetHeight && content.scrollHeight === content.clientHeight",
  );
  await quelmont.answerConfirmation("Accept");
  expect(await accepted).toBe("allowed");

  const rejected = askFor("https://other.example");
  await view.getByText("https://other.example").waitFor();
  await view.locator("body").press("Escape");
  expect(await rejected).toContain("User rejected confirmation");

  const { allowed_vsp_hosts: hosts } = JSON.parse(await readFile(pathOf(quelmont.home, "config.json"), "utf8"));
  // The accepted host is stored, and the rejected one must not be.
  expect(hosts).toEqual([host]);
});

it("shows its question again after the confirmation view has crashed", async () => {
  const quelmont = await startApplication();
  await withBridge(await quelmont.walletPage(), ({ wallet }) => {
    const nothing = () => {};
    wallet.onConfirmationDialogCallbacks(nothing, nothing);
    // Neither awaited nor returned, so that `withBridge` ends while the question is still open.
    wallet.allowVSPHost("https://vsp.example");
  });
  const view = await quelmont.confirmationView();
  await view.getByText("https://vsp.example").waitFor();
  // A crashing page never finishes loading, so the error of this call is expected.
  await view.goto("chrome://crash").catch(() => {});

  // Playwright considers the whole window crashed and finds no frames of it any more, but passes on messages to them
  const session = await quelmont.browser.newBrowserCDPSession();
  // Finds the view by its address, attaches to it and passes the command on as a nested message.
  // It gives undefined while the view doesn't exist or the evaluation fails, so that callers can
  // poll it.
  const evaluateInView = async (expression: string): Promise<unknown> => {
    const { targetInfos } = await session.send("Target.getTargets");
    const target = targetInfos.find(({ url }) => url.endsWith("confirmation-dialog.html"));
    if (!target) return undefined;
    const { sessionId } = await session.send("Target.attachToTarget", { targetId: target.targetId });
    // Listens before the message is sent, or a quick answer could be missed.
    const answered = new Promise<string>((answer) => {
      session.once("Target.receivedMessageFromTarget", ({ message }) => answer(message));
    });
    const message = JSON.stringify({ id: 1, method: "Runtime.evaluate", params: { expression } });
    await session.send("Target.sendMessageToTarget", { sessionId, message });
    const { result } = JSON.parse(await answered);
    await session.send("Target.detachFromTarget", { sessionId });
    return result?.result.value;
  };
  // The expression is false until the button is enabled, so the poll succeeds only when the
  // question can also be answered.
  await expect
    .poll(() => evaluateInView("accept.ariaDisabled === 'false' && content.textContent"))
    .toContain("https://vsp.example");
  await evaluateInView("accept.click()");
  await expect
    .poll(() => readFile(pathOf(quelmont.home, "config.json"), "utf8"))
    .toMatch(/"allowed_vsp_hosts":\s*\[\s*"https:\/\/vsp.example"/);
});

it("blocks requests of every window to hosts that were not allowed", async () => {
  let requests = 0;
  const server = createServer((_request, response) => {
    requests += 1;
    response.end();
  }).listen(0, "127.0.0.1");
  onTestFinished(() => void server.close());
  await new Promise((resolve) => server.once("listening", resolve));
  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}/`;

  const quelmont = await startApplication();
  for (const page of [await quelmont.walletPage(), await quelmont.confirmationView()]) {
    // Without "no-cors", the browser would report the same error for a request that did reach the
    // server, since the server sends no CORS headers.
    const answer = await page.evaluate((url) => fetch(url, { mode: "no-cors" }).then(() => "reached", String), address);
    expect(answer).toContain("Failed to fetch");
    // Images are loaded in another way than `fetch` and must be blocked, too. `decode` settles
    // once the attempt is over, so the count below isn't read too early.
    await page.evaluate(
      (src) =>
        Object.assign(new Image(), { src })
          .decode()
          .catch(() => {}),
      address,
    );
  }
  expect(requests).toBe(0);
});

it("exits when its window is closed, and stops the daemons", async () => {
  const quelmont = await startApplication();
  await startDaemons(quelmont);
  await quelmont.closeWindow();
  expect(await quelmont.exited).toEqual({ code: 0, signal: null });
  await quelmont.checkNothingLeft();
  expect(await readLog(quelmont)).toContain("Final shutdown pause. Quitting app.");
});

/**
 * The command gets no answer from a process that dies, so it isn't awaited. The condition "false"
 * never becomes true, and waiting for it ends only when the crash is noticed.
 */
const crash = async (page: Frame) => {
  const session = await page.page().context().newCDPSession(page);
  session.send("Page.crash").catch(() => {});
  await page.waitForFunction("false").catch(() => {});
};

it("logs that its page has crashed, and loads it again", async () => {
  const quelmont = await startApplication();
  await crash(await quelmont.walletPage());
  // The pattern requires the mounting after the crash. The line from the first start comes earlier
  // in the log and can't satisfy it.
  await expect
    .poll(() => readLog(quelmont))
    .toMatch(/\[ERR\] QLMT: The page app.html is gone: crashed.*Main app container mounted/s);
});

it("can be closed after its page has crashed", async () => {
  const quelmont = await startApplication();
  // Here the daemons are running when the page crashes, so the main process must stop them without
  // the page's help.
  await crash(await startDaemons(quelmont));
  await quelmont.closeWindow();
  expect(await quelmont.exited).toEqual({ code: 0, signal: null });
  await quelmont.checkNothingLeft();
});

it("leaves no process and no incomplete file when it is terminated at any moment of its start", async () => {
  const endAfter = async (waitMs: number) => {
    const quelmont = await launchApplication();
    await pause(waitMs);
    quelmont.process.kill("SIGTERM");
    await quelmont.exited;
    // Electron itself can leave a temporary file when it is ended so early
    await quelmont.checkNothingLeft().catch(({ message }) => expect(message).not.toContain("Left running"));
    // A missing file is fine and counts as an empty object, but a half-written one would fail to
    // parse.
    const config = await readFile(pathOf(quelmont.home, "config.json"), "utf8").catch(() => "{}");
    expect(() => JSON.parse(config)).not.toThrow();
  };
  // Covers the first three seconds in twelve slots of 250 ms, four at a time. With `waitMs` 1000,
  // `more` 500 and a roll of 120, the application is terminated after 1620 ms.
  for (let waitMs = 0; waitMs < 3000; waitMs += 1000) {
    await Promise.all([0, 250, 500, 750].map((more) => endAfter(waitMs + more + roll(250))));
  }
});

it("leaves no daemon behind when it is terminated while one is starting", async () => {
  // The small limits make early moments more likely than a single long range would.
  for (const longestMs of [50, 200, 800]) {
    const quelmont = await startApplication();
    // Not awaited, because the stop is meant to interrupt it, and its failure is then expected.
    startDaemons(quelmont).catch(() => {});
    await pause(roll(longestMs));
    await quelmont.stop();
  }
});

it("shows the user's own texts in its menus, and explains why it refuses a file", async () => {
  const quelmont = await startApplication();
  const page = await quelmont.walletPage();
  const file = join(quelmont.home, "texts.json");
  let starts = 0;
  const chooseView = async (item: string) => {
    // the page hears of the menu only after its first paint, which is later than its load
    starts += 1;
    // Splitting at n occurrences gives n + 1 parts. The first call waits for one mounting and
    // hence two parts, the second call for three. Every choice must therefore be followed by
    // exactly one reload.
    await expect
      .poll(async () => (await readLog(quelmont)).split("Main app container mounted"))
      .toHaveLength(starts + 1);
    await quelmont.chooseMenu("View", item);
  };
  const load = async (content: string) => {
    await writeFile(file, content);
    await chooseView("Load Custom Translation");
    // the page is reloaded once the menus have their texts
    await reloadBy(page, () => quelmont.chooseFile(file));
  };
  // This is valid JSON, but not an object with texts. The page is reloaded even so, which keeps
  // the count of starts right.
  await load("[]");
  expect(await quelmont.answerBox("OK")).toContain("Error loading translation file");
  // The first text renames the menu item that is chosen next. The second one must not appear in
  // the question about overwriting.
  await load('{ "appMenu.reloadUI": "Once more", "dialogs.confirmFileOverwrite": "Create a new file?" }');
  await reloadBy(page, () => chooseView("Once more"));

  // whoever wrote the texts could have put a link to another file there
  const saving = withBridge(page, async ({ wallet, fs }) => {
    const { filePath } = await wallet.showSaveDialog();
    fs.openWritable(filePath ?? "");
  }).catch(String);
  const list = join(quelmont.home, "list.csv");
  await writeFile(list, "");
  // The file exists already, so opening it for writing leads to the question.
  await quelmont.chooseFile(list);
  // The question keeps its own wording and names the file, although the loaded translation has
  // another text for it.
  expect(await quelmont.answerBox("Cancel")).toContain(`Overwrite contents of file ${list}?`);
  expect(await saving).toContain("User canceled file overwrite");
});

it("shows a separate page for a second instance, without affecting the first one and its log", async () => {
  const first = await startApplication();
  await first.walletPage();
  const log = await readLog(first);
  // Uses the first instance's home. Only one page is expected, because the notice replaces the
  // wallet window.
  const second = await startApplication({ home: first.home, pages: 1 });
  const notice = await second.page(/secondInstance\.html/);
  expect(await notice.locator("main").innerText()).toContain("Multiple instances of quelmont running.");
  await second.closeWindow();
  expect((await second.exited).code).toBe(0);
  // the first instance may have written more lines: the second one must neither clear the file nor write to it
  const later = await readLog(first);
  expect(later.startsWith(log)).toBe(true);
  // Each start that uses the log writes this line, so a second match would come from the second
  // instance.
  expect(later.match(/Using config\/data from/g)).toHaveLength(1);
  expect(await withBridge(await first.walletPage(), ({ wallet }) => wallet.getCLIOptions())).toMatchObject({
    rpcPresent: false,
  });
  // both instances share a directory for temporary files, which must be empty at the end
  await first.stop();
});

it("answers --version and a wrong command line without a window", async () => {
  const version = await launchApplication({ args: ["--version"] });
  expect((await version.exited).code).toBe(0);
  // The output can arrive after the exit, so it is polled.
  await expect.poll(version.output).toMatch(/Quelmont version \d/);
  const wrong = await launchApplication({ args: ["--testnet", "--mainnet"] });
  expect((await wrong.exited).code).toBe(0);
  await expect.poll(wrong.output).toContain("Cannot use both --testnet and --mainnet.");
});

it("shows the path of a broken configuration file, and leaves the file unchanged", async () => {
  // A run that ends at once provides a home. It must be over before its directory is prepared for
  // the real start.
  const { home, exited, checkNothingLeft } = await launchApplication({ args: ["--version"] });
  await exited;
  await checkNothingLeft();
  const file = pathOf(home, "config.json");
  await mkdir(join(file, ".."), { recursive: true });
  await writeFile(file, "{ broken");
  // No page is expected, since the error box comes before any window.
  const quelmont = await startApplication({ home, pages: 0 });
  // Read before the button is pressed, because the box is gone once the application ends.
  const text = await quelmont.readBox();
  // the application ends while the button is pressed
  await quelmont.answerBox("OK").catch(() => {});
  expect(text).toContain("Config File Error");
  expect(text).toContain(file);
  expect((await quelmont.exited).code).toBe(0);
  expect(await readFile(file, "utf8")).toBe("{ broken");
});

it("explains that it can't start in a read-only directory", async () => {
  const { home, exited, checkNothingLeft } = await launchApplication({ args: ["--version"] });
  await exited;
  await checkNothingLeft();
  // a read-only directory stands in for a full disk, which gives the same error but can't be created everywhere
  await mkdir(pathOf(home, ""), { recursive: true });
  // An empty file takes the path "wallets", so no directory can be created there. The message must
  // name this path.
  await writeFile(pathOf(home, "wallets"), "");
  const quelmont = await startApplication({ home, pages: 0 });
  const text = await quelmont.readBox();
  // the application ends while the button is pressed
  await quelmont.answerBox("OK").catch(() => {});
  expect(text).toContain("Quelmont can't start");
  expect(text).toContain(pathOf(home, "wallets"));
  // This failure ends with code 1, while the broken configuration above ends with 0.
  expect((await quelmont.exited).code).toBe(1);
});
