/*
 * Checks when the exchange client's logout lets the application close: active orders forbid it,
 * while other failures and silence do not. No test logs in through the page, so the notices show
 * what a user sees who logged in elsewhere.
 */
import { afterEach, expect, it, vi } from "vitest";
import { configureStore, createPageHistory } from "#app/store/index.ts";
import { putBridge } from "#test/page/bridge.ts";
import { testState } from "#test/page/testState.ts";
import { logoutExchange } from "./exchangeLogout.ts";

vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));
afterEach(() => {
  vi.useRealTimers();
});

const logout = vi.fn();
/**
 * Without an argument, `dexEnabled` is undefined, which means not known yet and differs from
 * false.
 */
const start = (dexEnabled?: boolean) => {
  putBridge({ dex: { logout }, wallet: { log: () => {} } });
  return configureStore(testState({ walletLoader: { dexEnabled } }), createPageHistory("/home"));
};

it.each([
  { answer: "cannot log out with active orders", mayClose: false, notices: 1 },
  { answer: "not logged in", mayClose: true, notices: 0 },
])("logs out a client whose user logged in outside the page: '$answer'", async ({ answer, mayClose, notices }) => {
  logout.mockRejectedValue(new Error(answer));
  // after a reload, the page does not know the open wallet yet
  for (const dexEnabled of [true, undefined]) {
    const { dispatch, getState } = start(dexEnabled);
    expect(await dispatch(logoutExchange())).toBe(mayClose);
    expect(getState().control.cantCloseModalVisible).toBe(!mayClose);
    expect(getState().snackbar.messages).toHaveLength(notices);
  }
});

it("does not call the client of a wallet without the exchange", async () => {
  // Drops the calls and the rejection left by the tests before, as the mock is shared.
  logout.mockReset();
  expect(await start(false).dispatch(logoutExchange())).toBe(true);
  expect(logout).not.toHaveBeenCalled();
});

it("a client that never answers does not block closing", async () => {
  // Must come before the logout starts, so that its time limit runs on the fake clock.
  vi.useFakeTimers();
  logout.mockReturnValue(new Promise(() => {}));
  const closing = start(true).dispatch(logoutExchange());
  // Well past the limit of 30,000 ms, after which the logout gives up waiting and allows the
  // closing.
  await vi.advanceTimersByTimeAsync(60_000);
  expect(await closing).toBe(true);
});
