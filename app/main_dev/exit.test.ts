/*
 * Records each step of an exit in `steps`, so that the tests can compare their order. The
 * application, the logger and the process's events are replaced, and `prepareExit` registers its
 * handlers anew before each test. What `holdOpen` sets belongs to the module, though, and outlasts
 * a test.
 */
import { EventEmitter } from "node:events";
import type { App } from "electron";
import { beforeEach, expect, it, onTestFinished, vi } from "vitest";
import { eventually } from "#test/eventually.ts";
import { holdOpen, prepareExit } from "./exit.ts";

let steps: string[];
const app = Object.assign(new EventEmitter(), { exit: (code: number) => steps.push(`exit ${code}`) });
const logger = {
  // Keeps only the text before the first " at ", so that no stack trace has to be expected.
  log: (level: string, text: string) => steps.push(`${level} ${text.split(" at ")[0]}`),
  close: async () => void steps.push("log closed"),
};
const process = new EventEmitter();

beforeEach(() => {
  steps = [];
  app.removeAllListeners();
  process.removeAllListeners();
  // The handlers land on the emitter above, so a test can emit an uncaught exception without
  // involving the real process.
  vi.spyOn(globalThis.process, "on").mockImplementation(process.on.bind(process) as never);
  prepareExit(app as unknown as App, logger, () => steps.push("stops sent"));
});

it("quits once, after everything was told to stop and the log is complete", async () => {
  const event = { preventDefault: vi.fn() };
  app.emit("before-quit", event);
  app.emit("before-quit", event);
  await eventually(() => expect(steps).toContain("exit 0"));
  expect(steps).toEqual(["info Caught before-quit. Set quelmont as was closed", "stops sent", "log closed", "exit 0"]);
  expect(event.preventDefault).toHaveBeenCalledTimes(2);
});

it.each([
  { end: "when the wallet page's work has ended", cause: () => holdOpen(false) },
  { end: "at once when asked a second time", cause: () => app.emit("before-quit", { preventDefault: vi.fn() }) },
  { end: "after 20 s", cause: () => vi.advanceTimersByTime(20_000) },
])("quits during a payment $end", async ({ cause }) => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  holdOpen(true);
  app.emit("before-quit", { preventDefault: vi.fn() });
  // One millisecond short of the limit: the last case then passes it, while the other two must
  // quit without the timer.
  vi.advanceTimersByTime(19_999);
  expect(steps).not.toContain("stops sent");
  cause();
  expect(steps).toContain("stops sent");
  // Releases the hold in the cases that didn't, or the next test would start with it. Repeating it
  // does no harm, since `quit` returns once the exit has begun.
  holdOpen(false);
});

it("exits after an uncaught exception, and continues after an unhandled rejection", async () => {
  vi.spyOn(console, "error").mockReturnValue();
  process.emit("unhandledRejection", "nobody waits");
  // Emptying the list here leaves only the exception's steps for the comparison below.
  expect(steps.splice(0)).toEqual(["error UNHANDLED REJECTION: nobody waits"]);
  process.emit("uncaughtException", new Error("a bug"));
  await eventually(() => expect(steps).toContain("exit 1"));
  expect(steps).toEqual(["error UNCAUGHT EXCEPTION: Error: a bug", "log closed", "exit 1"]);
});
