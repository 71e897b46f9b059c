import { expect, it, vi } from "vitest";
import { TestContents } from "#test/mainProcess/testWindows.ts";
import { clicksEnded } from "./clicks.ts";

it("waits until somebody who clicks several times has stopped", async () => {
  vi.useFakeTimers();
  const page = new TestContents();
  const ended = vi.fn();
  const waiting = clicksEnded(page as never).then(ended);
  for (let clicks = 0; clicks < 3; clicks++) {
    await vi.advanceTimersByTimeAsync(400);
    page.emit("input-event", {}, { type: "mouseDown" });
  }
  await vi.advanceTimersByTimeAsync(400);
  expect(ended).not.toHaveBeenCalled();
  vi.runAllTimers();
  await waiting;
  expect(page.listenerCount("input-event")).toBe(0);
  vi.useRealTimers();
});
