/*
 * Runs the three guards against misdirected clicks on a fake clock: the wait for rest, the
 * repeated dialog and the count of recent clicks. Input is simulated by emitting `input-event` on
 * the shared `page`. The guards read timers and `performance.now`, so the results depend only on
 * how far a test moves the clock.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { TestContents, TestWindow } from "#test/mainProcess/testWindows.ts";
import { answerWhenRead, inputEnded, watchClicks } from "./clicks.ts";

let page: TestContents;
const click = (type: string) => page.emit("input-event", {}, { type });

beforeEach(() => {
  vi.useFakeTimers();
  page = new TestContents();
});
afterEach(() => {
  vi.useRealTimers();
});

it.each(["mouseDown", "touchStart", "rawKeyDown"])(
  "waits until the user has stopped clicking or typing (%s)",
  async (type) => {
    const ended = vi.fn();
    const window = new TestWindow();
    // `click` emits on `page`, so it has to be the contents that `inputEnded` listens to.
    page = window.contents;
    const waiting = inputEnded(window.asWindow).then(ended);
    // Ticks come every 100 ms, so each pause gives 4 of the 5 steps of rest before the click sets
    // them back to 0.
    for (let clicks = 0; clicks < 3; clicks++) {
      await vi.advanceTimersByTimeAsync(400);
      click(type);
    }
    await vi.advanceTimersByTimeAsync(400);
    expect(ended).not.toHaveBeenCalled();
    // Ends only because the fifth quiet tick clears the interval.
    vi.runAllTimers();
    await waiting;
    expect(page.listenerCount("input-event")).toBe(0);
  },
);

it("waits while the user works in another program, and for a moment after the return", async () => {
  const ended = vi.fn();
  const window = new TestWindow();
  window.isActive = false;
  const waiting = inputEnded(window.asWindow).then(ended);
  // Each tick without focus sets the steps to 0, so the minute away counts for nothing.
  await vi.advanceTimersByTimeAsync(60_000);
  window.isActive = true;
  await vi.advanceTimersByTimeAsync(400);
  expect(ended).not.toHaveBeenCalled();
  vi.runAllTimers();
  await waiting;
});

it("shows a dialog again that was answered before anybody could read it", async () => {
  const answers = [
    { afterMs: 300, file: "below the pointer" },
    { afterMs: 2000, file: "chosen" },
    { afterMs: 300, file: undefined },
  ];
  const show = vi.fn(async () => {
    const { afterMs, file } = answers.shift()!;
    // Moves the clock while the dialog is open: 300 ms are 3 steps, fewer than the 8 for reading,
    // and 2000 ms are 20.
    await vi.advanceTimersByTimeAsync(afterMs);
    return file;
  });
  const ask = () => answerWhenRead(show, (file) => !file);
  expect(await ask()).toBe("chosen");
  expect(await ask()).toBeUndefined();
  expect(show).toHaveBeenCalledTimes(3);
});

it.each([
  { type: "mouseDown", usual: 4 },
  { type: "touchStart", usual: 2 },
])("notices more than $usual clicks in a short time ($type)", ({ type, usual }) => {
  const window = new TestWindow();
  const areMany = watchClicks(window.asWindow, page as never);
  const clickOften = (pauseMs: number) => {
    for (let clicks = 0; clicks < usual; clicks++) {
      click(type);
      vi.advanceTimersByTime(pauseMs);
    }
  };
  clickOften(4000);
  clickOften(4000);
  // Makes the earlier clicks too old, so that only those that follow can count.
  vi.advanceTimersByTime(10_000);
  clickOften(900);
  click("mouseMove");
  expect(areMany()).toBe(false);
  click(type);
  expect(areMany()).toBe(true);

  // the passphrase of a payment, for example
  click("rawKeyDown");
  // The key press emptied the lists, so these clicks stay one short of the limit.
  clickOften(100);
  expect(areMany()).toBe(false);

  // there may have been clicks in another window
  window.emit("focus");
  expect(areMany()).toBe(true);
  // A return counts for less than 10 s, so at exactly 10 s it has expired.
  vi.advanceTimersByTime(10_000);
  expect(areMany()).toBe(false);
});
