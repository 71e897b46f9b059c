// @vitest-environment happy-dom
import { act, renderHook } from "@testing-library/react";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { useNotice } from "./useNotice.ts";

// The hook works with timers, so each step below moves a fake clock by an exact time.
beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

it("fades out with its text one second after the last trigger", () => {
  const { result } = renderHook(useNotice);
  const seen = () => [result.current.notice, result.current.isShown];
  const pass = (ms: number) => act(() => vi.advanceTimersByTime(ms));
  expect(seen()).toEqual([undefined, false]);

  act(() => result.current.notify("copied"));
  pass(900);
  act(() => result.current.notify("generated"));
  pass(900);
  // 1800 ms after the first trigger but only 900 ms after the second, which has restarted the
  // second of display.
  expect(seen()).toEqual(["generated", true]);
  pass(100);
  // Hidden, but the text is kept for the fade.
  expect(seen()).toEqual(["generated", false]);
  // another trigger during the animation
  act(() => result.current.notify("copied"));
  // A removal left over from the interrupted fade would have cleared the new text by now.
  pass(999);
  expect(seen()).toEqual(["copied", true]);
  // 1500 ms after the last trigger the text is gone too.
  pass(501);
  expect(seen()).toEqual([undefined, false]);
});
