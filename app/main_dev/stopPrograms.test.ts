/*
 * Runs the application's final shutdown on fake timers and checks when it quits and what it does
 * before that. Each test loads the modules afresh, calls cleanShutdown without waiting for it, and
 * moves the clock forward with pass. The fake window and app write to one shared list, so its
 * content shows the order of their calls. The exchange library is a mock, while the node in the
 * second test is a real process.
 */
import { writeFileSync } from "node:fs";
import path from "node:path";
import { afterAll, afterEach, beforeEach, expect, it, onTestFinished, vi } from "vitest";
import { createTestHome } from "#test/mainProcess/testHome.ts";
import { isProcessAlive } from "./isProcessAlive.ts";

const { home, bin, writeProgram, remove } = createTestHome();
afterAll(remove);

const callDEX = vi.fn();
vi.mock("./libtradec.ts", () => ({ callDEX }));

const events: string[] = [];
/**
 * Keeps only the first argument, so a message to the page appears in the list under its channel
 * name.
 */
const note = (event: string, ..._values: unknown[]) => {
  events.push(event);
};
const mainWindow = { webContents: { send: note }, showAlert: vi.fn(), close: () => note("close") };
const app = { quit: () => note("quit") };

// After a shutdown no program can be started any more, so every test loads the modules anew.
const loadFresh = async () => {
  // The refusal of starts is a variable of a module, so only a new instance of that module clears
  // it. Both imports must follow this reset to share one logging module.
  vi.resetModules();
  const launch = await import("./launch.ts");
  launch.setProgramOptions({ isDebug: false, customBinPath: bin });
  const logging = await import("./logging.ts");
  const logger = logging.createLogger();
  onTestFinished(logger.close);
  const log = vi.spyOn(logger, "log");
  return { ...launch, readLog: () => log.mock.calls.map(([, text]) => text) };
};

/** Advances the fake timers, and lets pending promises settle. */
const pass = async (ms: number) => {
  await vi.advanceTimersByTimeAsync(ms);
  // setImmediate stays real, which gives events of real processes a turn as well.
  await new Promise(setImmediate);
};

beforeEach(() => {
  events.length = 0;
  callDEX.mockReset().mockResolvedValue(null);
  // Only these two are faked: pass would hang if setImmediate stood still too.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
});
afterEach(() => vi.useRealTimers());

const waiting = "Daemon still running in final shutdown pause. Waiting.";

it("shows the shutdown message after three seconds, and quits a second later", async () => {
  const { cleanShutdown, readLog } = await loadFresh();
  const shutdown = cleanShutdown(mainWindow, app);
  await pass(2_999);
  expect(events).toEqual([]);
  await pass(1);
  expect(events).toEqual(["daemon-stopped"]);
  await pass(1_000);
  expect(events).toEqual(["daemon-stopped", "close", "quit"]);
  await expect(shutdown).resolves.toBe(true);
  expect(readLog()).toEqual(["Closing quelmont.", "Final shutdown pause. Quitting app."]);
});

it("waits for a node that was only starting and takes time to stop", async () => {
  const release = path.join(home, "release");
  writeProgram(
    "vava",
    `process.removeAllListeners("SIGINT");
process.on("SIGINT", () => setInterval(() => require("node:fs").existsSync("${release}") && process.exit(0), 10));
process.stderr.write("listening");`,
  );
  const { cleanShutdown, launchVAVA, GetVavaPID, readLog } = await loadFresh();
  await expect(launchVAVA(mainWindow.webContents, true)).rejects.toThrow("listening");
  const pid = GetVavaPID()!;
  events.length = 0;

  void cleanShutdown(mainWindow, app);
  // The checks at 3,000 and 6,000 ms find the node alive, which gives two waiting messages; the
  // next one is due at 9,000 ms.
  await pass(8_000);
  expect(events).toEqual([]);
  expect(readLog().filter((text) => text === waiting)).toHaveLength(2);
  // closeClis runs at once and again after 2,000 ms, but the second call must not send another
  // signal.
  expect(readLog().filter((text) => text.startsWith("Sending SIGINT"))).toHaveLength(1);

  writeFileSync(release, "");
  while (isProcessAlive(pid)) await new Promise(setImmediate);
  // The clock goes from 8,000 to 12,000 ms: the check at 9,000 finds no process, and the window
  // closes at 10,000.
  await pass(4_000);
  expect(events).toEqual(["daemon-stopped", "close", "quit"]);
});

it("quits although the exchange can't be shut down and the window is closed", async () => {
  const { cleanShutdown, launchDex, readLog } = await loadFresh();
  await launchDex("/wallet", true, "en");
  // Set after the launch, so that the start succeeds and only the shutdown fails.
  callDEX.mockRejectedValue(new Error("the library is stuck"));
  const gone = () => {
    throw new Error("Object has been destroyed");
  };
  void cleanShutdown({ webContents: { send: gone }, close: gone }, app);
  await pass(4_000);
  expect(events).toEqual(["quit"]);
  // the exchange is asked again after two seconds
  expect(readLog().filter((text) => text === "error closing dex: Error: the library is stuck")).toHaveLength(2);
});

it("does not wait for ever for a library that hangs", async () => {
  const { cleanShutdown, launchDex } = await loadFresh();
  await launchDex("/wallet", true, "en");
  callDEX.mockReturnValue(new Promise(() => {}));
  void cleanShutdown(undefined, app);
  // The checks at 3, 6, 9 and 12 seconds are ticks 1 to 4, below the limit of 5. The fifth, at 15
  // seconds, stops waiting, and without a window the app quits at once.
  await pass(12_000);
  expect(events).toEqual([]);
  await pass(3_000);
  expect(events).toEqual(["quit"]);
});

it("prevents every further start", async () => {
  writeProgram("trezord-go", 'print("up");');
  const { cleanShutdown, launchDex, launchTrezord, GetTrezordPID } = await loadFresh();
  // Starts are refused before cleanShutdown first pauses, so the launches below already fail
  // without any time passing.
  void cleanShutdown(undefined, app);
  await expect(launchTrezord()).rejects.toThrow("trezord was not started: Quelmont is closing");
  await expect(launchDex("/wallet", true, "en")).rejects.toThrow("Quelmont is closing");
  expect(GetTrezordPID()).toBeUndefined();
});
