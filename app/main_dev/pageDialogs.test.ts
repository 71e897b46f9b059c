/*
 * Sends three file dialogs through the queue of `createPageDialogs` under a simulated clock, then
 * a fourth that is answered quickly. The open dialogs stay open until the test answers them, and
 * the save dialog fails.
 */
import type { Dialog, WebContents } from "electron";
import { expect, it, onTestFinished, vi } from "vitest";
import { TestView, TestWindow } from "#test/mainProcess/testWindows.ts";
import { createPageDialogs } from "./pageDialogs.ts";

it("shows one dialog at a time, and the next one after a failure, too", async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  // Each open dialog adds its own resolver, so the index follows the order in which they appeared.
  const answers: ((answer: object) => void)[] = [];
  const showOpenDialog = vi.fn(() => new Promise((resolve) => answers.push(resolve)));
  const showSaveDialog = vi.fn().mockRejectedValue(new Error("no dialogs here"));
  const dialog = { showOpenDialog, showSaveDialog } as unknown as Dialog;
  const confirmation = { end: vi.fn() };
  const blocker = { block: async () => {}, unblock: vi.fn(), cover: new TestView().contents as unknown as WebContents };
  const window = new TestWindow().asWindow;
  const dialogs = createPageDialogs({ getLocale: () => "en" }, dialog, window, blocker, confirmation);

  const first = dialogs.chooseSource();
  // Caught at once, as the failure happens before the test awaits it.
  const failed = dialogs.chooseTarget().catch(String);
  const last = dialogs.chooseSource();
  // Long enough for the waits before a dialog, yet the second one must not appear while the first
  // is unanswered.
  await vi.advanceTimersByTimeAsync(10_000);
  expect([showOpenDialog, showSaveDialog].map(({ mock }) => mock.calls.length)).toEqual([1, 0]);
  answers[0]({ canceled: true });
  await first;
  await vi.advanceTimersByTimeAsync(10_000);
  expect(await failed).toContain("no dialogs here");
  expect(showOpenDialog).toHaveBeenCalledTimes(2);
  answers[1]({ canceled: false });
  expect(await last).toEqual({ canceled: false, isHasty: false });
  const hasty = dialogs.chooseSource();
  // The dialog opens within these two seconds and is answered fewer than 30 steps later, which
  // makes it hasty.
  await vi.advanceTimersByTimeAsync(2000);
  answers[2]({ canceled: false });
  expect(await hasty).toEqual({ canceled: false, isHasty: true });
  expect(dialogs.isAnyOpen()).toBe(false);
});
