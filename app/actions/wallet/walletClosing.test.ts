/*
 * Runs the commands that close a wallet in a store of the application, with the bridge's calls
 * replaced by mocks. `start` dispatches the actions that lead to an open wallet; a test may change
 * a mock's answer first, then it dispatches a command. The checks compare the mocks' calls, the
 * page's path and what is left in the state. The mocks are shared by the whole module, so their
 * calls and answers are reset before each test.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { configureStore, createPageHistory, push } from "#app/store/index.ts";
import { putBridge } from "#test/page/bridge.ts";
import { finalShutdown } from "../application/applicationLife.ts";
import { closeWalletRequest, stopUnfinishedWallet } from "../WalletLoaderActions.ts";

vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

const closeWallet = vi.fn();
const stopWallet = vi.fn();
const logout = vi.fn();
beforeEach(() => {
  // The answer must be a promise, since `closeOpenWallet` calls `catch` on it, and it must be
  // true, since `stopAll` takes a false answer of `stopWallet` for a failure.
  for (const call of [closeWallet, stopWallet, logout]) call.mockReset().mockResolvedValue(true);
  const cleanPrivacyLogs = async () => new Uint8Array();
  putBridge({
    wallet: { closeWallet, stopWallet, cleanPrivacyLogs, setSelectedWallet: () => true, onDaemonStopped: () => {} },
    dex: { logout, stop: async () => true },
  });
});

/** Opens a page with an open wallet and a Trezor. */
const start = () => {
  const store = configureStore({}, createPageHistory("/home"));
  store.dispatch({ type: "SESSION_OPENED" });
  // `stopAll` asks the daemon to close the wallet only if the state has both a loader and a wallet
  // service.
  store.dispatch({ type: "LOADER_SUCCESS", loader: "loader" });
  store.dispatch({ type: "GETWALLETSERVICE_SUCCESS", walletService: "service" });
  store.dispatch({ type: "TRZ_LOADDEVICE", device: "one" });
  store.dispatch({ type: "TRZ_DEVICETRANSPORT_START" });
  return { ...store, path: () => store.getState().router.location.pathname };
};

it("closes the wallet once, however often the command is called", async () => {
  const { dispatch, getState, path } = start();
  await Promise.all([dispatch(closeWalletRequest()), dispatch(closeWalletRequest())]);
  expect(closeWallet.mock.calls).toEqual([["loader"]]);
  expect(stopWallet).toHaveBeenCalledOnce();
  expect(path()).toBe("/getstarted/initial");
  expect(getState().trezor.connected).toBe(false);
});

it.each([
  { failure: "the daemon does not close it", call: closeWallet, outcome: () => Promise.reject(new Error("stuck")) },
  { failure: "the daemon cannot be stopped", call: stopWallet, outcome: () => Promise.resolve(false) },
])("shows the error when $failure, and stops the daemon in any case", async ({ call, outcome }) => {
  // Either failure is collected in `stopAll` and thrown only after `stopWallet` was called.
  call.mockImplementation(outcome);
  const { dispatch, getState, path } = start();
  await dispatch(closeWalletRequest());
  expect(stopWallet).toHaveBeenCalledOnce();
  expect(path()).toBe("/error");
  expect(String(getState().daemon.walletError)).toMatch(/stuck|Error stopping/);
  expect(getState().grpc.walletService).toBeUndefined();
});

it("returns to the list of wallets when the open wallet's daemon has exited", async () => {
  closeWallet.mockRejectedValue({ code: 14, toString: () => "14 UNAVAILABLE: No connection established" });
  const { dispatch, path } = start();
  await dispatch(closeWalletRequest());
  expect(path()).toBe("/getstarted/initial");
});

it("returns from the wallet's pages when the daemon has exited before the wallet was set up", async () => {
  const { dispatch, path } = start();
  // `needsNoWallet` is anchored at the path's start, so its "error" doesn't match "/walletError"
  // and the command has to leave this page.
  dispatch(push("/walletError"));
  await dispatch(stopUnfinishedWallet());
  expect(path()).toBe("/getstarted/initial");
});

it("keeps showing the shutdown that the user has requested while the wallet was closing", async () => {
  const { dispatch, getState, path } = start();
  // Not awaited, so that the shutdown is requested before the closing ends and its last `show` has
  // to skip the start screens.
  const closing = dispatch(closeWalletRequest());
  dispatch(finalShutdown());
  await closing;
  expect(path()).toBe("/shutdown");
  expect(getState().grpc.walletService).toBeUndefined();
});

it("stays open while the exchange client has active orders", async () => {
  logout.mockRejectedValue(new Error("cannot log out with active orders"));
  const { dispatch, getState, path } = start();
  dispatch({ type: "DEX_LOGIN_SUCCESS" });
  await dispatch(closeWalletRequest());
  // The refused logout ends `closeWalletRequest` before `finalCloseWallet`, so neither the session
  // nor the daemon is touched.
  expect(stopWallet).not.toHaveBeenCalled();
  expect(path()).toBe("/home");
  expect(getState().grpc.walletService).toBe("service");
  expect(getState().control.cantCloseModalVisible).toBe(true);
});
