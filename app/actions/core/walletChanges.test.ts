/*
 * Checks that work in progress delays the closing of a wallet and a reload of the page, and that
 * the user can cut the wait for closing short. Work is a promise that a test ends by hand or by
 * the fake clock. `closeDuring` registers such work before it asks for the close, so the close
 * finds a hold and has to wait.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { configureStore, createPageHistory } from "#app/store/index.ts";
import { putBridge } from "#test/page/bridge.ts";
import { changeWallet, holdWalletOpen, waitBeforeReload } from "./walletChanges.ts";

vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

const holdOpen = vi.fn();

beforeEach(() => {
  vi.useFakeTimers();
  putBridge({ wallet: { holdOpen } });
});
afterEach(() => void vi.useRealTimers());

/** Work that the test ends. */
const startWork = () => {
  let end = () => {};
  // The executor runs at once, so `end` is already the real resolver when it is returned.
  const work = new Promise<void>((resolve) => {
    end = resolve;
  });
  return { work, end };
};

/** Closes a wallet while something holds it open. */
const closeDuring = (work: Promise<unknown>, daemonError?: string) => {
  const { dispatch, getState } = configureStore({}, createPageHistory());
  // With an error text, the wait counts the daemon as exited and offers the forced close after 0
  // ms instead of 20,000 ms.
  dispatch({ type: "WALLET_ERROR", error: daemonError });
  dispatch(holdWalletOpen(work));
  const close = vi.fn(async () => void dispatch({ type: "SESSION_ENDED" }));
  void dispatch(changeWallet(close));
  return { dispatch, close, waits: () => getState().daemon.closingWaits };
};

it("closes a wallet only when all work that holds it open has ended, also what began meanwhile or has failed", async () => {
  const [first, second] = [startWork(), startWork()];
  const { dispatch, close, waits } = closeDuring(first.work);
  // This hold begins while the close is already waiting for the first, so the wait must look at
  // the holds again after each one ends.
  dispatch(holdWalletOpen(second.work));
  // Failed work must release its hold like any other, or the wallet could never close by itself.
  dispatch(holdWalletOpen(Promise.reject(new Error("no"))));
  first.end();
  await vi.advanceTimersByTimeAsync(0);
  expect([close.mock.calls.length, waits()]).toEqual([0, {}]);
  expect(holdOpen).toHaveBeenLastCalledWith(true);
  second.end();
  await vi.advanceTimersByTimeAsync(0);
  expect([close.mock.calls.length, waits()]).toEqual([1, undefined]);
  expect(holdOpen).toHaveBeenLastCalledWith(false);
});

it.each([
  { what: "has ended", workMs: 1000, afterMs: 1000 },
  { what: "takes too long", workMs: 90_000, afterMs: 20_000 },
])("delays a reload of the page until the work $what", async ({ workMs, afterMs }) => {
  const { dispatch } = configureStore({}, createPageHistory());
  const halfOfWork = () => new Promise((resolve) => void setTimeout(resolve, workMs / 2));
  // The second half is registered before the hold of the first is released, so the holds never run
  // empty in between. Work of 1000 ms is two halves of 500 ms, and the reload follows at 1000 ms.
  // Work of 90,000 ms is still in its first half when the limit of 20,000 ms ends the wait.
  dispatch(holdWalletOpen(halfOfWork().then(() => dispatch(holdWalletOpen(halfOfWork())))));
  const reload = vi.fn();
  void dispatch(waitBeforeReload()).then(reload);
  await vi.advanceTimersByTimeAsync(afterMs - 1);
  expect(reload).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect(reload).toHaveBeenCalledOnce();
});

it.each([
  { when: "when the work takes too long", afterMs: 20_000 },
  { when: "at once when the daemon has exited", error: "killed", afterMs: 0 },
])("lets the user close the wallet anyway $when", async ({ error, afterMs }) => {
  const begin = Date.now();
  const { close, waits } = closeDuring(new Promise(() => {}), error);
  expect(waits()).toEqual({ closeAnyway: undefined });
  await vi.advanceTimersToNextTimerAsync();
  // The fake clock also drives Date.now, so the difference is exactly the delay of the timer that
  // offered the forced close.
  expect([Date.now() - begin, waits()]).toEqual([afterMs, { closeAnyway: expect.any(Function) }]);
  expect(close).not.toHaveBeenCalled();
  // The work never ends, so this call alone can end the wait: it drops the holds and lets the
  // close go on.
  waits()?.closeAnyway?.();
  await vi.advanceTimersByTimeAsync(0);
  expect(close).toHaveBeenCalledOnce();
  expect(holdOpen).toHaveBeenLastCalledWith(false);
});
