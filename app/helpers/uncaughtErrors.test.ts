// @vitest-environment happy-dom
import { expect, it, vi } from "vitest";
import { onUncaughtError } from "./uncaughtErrors.ts";

it("passes on errors, but not the browser's notes on postponed resizes", () => {
  const handle = vi.fn();
  onUncaughtError(handle);
  for (const message of ["ResizeObserver loop completed with undelivered notifications.", "x is not a function"]) {
    // The event has no error object, so the handler gets the message instead. Comparing the
    // complete list of calls also shows that the resize note was dropped.
    dispatchEvent(new ErrorEvent("error", { message }));
  }
  expect(handle.mock.calls).toEqual([["Uncaught error", "x is not a function"]]);
});
