/*
 * Simulates a window whose page loads, crashes or stays silent, and counts the calls of
 * `shutDown`. Closing the window sends the page a question and starts a timer, which a message
 * from the page must cancel. The fake clock decides whether the timeout of 1000 ms passes.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { TestWindow } from "#test/mainProcess/testWindows.ts";
import { askPageBeforeClosing, type Closing } from "./closeRequest.ts";

let window: TestWindow;
let closing: Closing;
let isPageWaiting = false;
const shutDown = vi.fn();

beforeEach(() => {
  vi.useFakeTimers();
  shutDown.mockClear();
  isPageWaiting = false;
  window = new TestWindow();
  closing = askPageBeforeClosing(window.asWindow, { shutDown, isPageWaiting: () => isPageWaiting, timeoutMs: 1000 });
  // Vitest runs the returned function after each test.
  return () => vi.useRealTimers();
});

/**
 * Tells whether the window was kept open, which holds even when the shutdown starts at once.
 */
const close = () => {
  const event = { preventDefault: vi.fn() };
  window.emit("close", event);
  return event.preventDefault.mock.calls.length > 0;
};

it("leaves the decision to a responding page", () => {
  window.contents.emit("did-finish-load");
  expect(close()).toBe(true);
  expect(window.contents.sent).toEqual([["check-can-close"]]);
  closing.onPageMessage();
  vi.advanceTimersByTime(5000);
  expect(shutDown).not.toHaveBeenCalled();
});

it("shuts down at once when the page never loaded or has crashed", () => {
  expect(close()).toBe(true);
  expect(shutDown).toHaveBeenCalledTimes(1);
  window.contents.emit("did-finish-load");
  window.contents.hasCrashed = true;
  close();
  expect(shutDown).toHaveBeenCalledTimes(2);
});

it("shuts down when the page does not respond, but not while it waits for the main process", () => {
  window.contents.emit("did-finish-load");
  isPageWaiting = true;
  closing.request();
  // The timer starts again at 1000, 2000 and so on up to 5000 ms; the next one ends at 6000 ms,
  // within the last advance.
  vi.advanceTimersByTime(5500);
  expect(shutDown).not.toHaveBeenCalled();
  isPageWaiting = false;
  vi.advanceTimersByTime(1000);
  expect(shutDown).toHaveBeenCalledTimes(1);
});
