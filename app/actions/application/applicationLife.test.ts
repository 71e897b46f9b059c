/*
 * Checks start and exit with a real store and a fake bridge, without daemons. `start` builds both;
 * a test then dispatches a command from applicationLife.ts and reads the outcome from the state,
 * the current path or the recorded bridge calls. The daemons speak through `hear`, which holds the
 * listeners the code registers, so `registerForErrors` must run before a test calls them. The
 * mocks `log`, `setLastHeight` and `logout` are shared by the tests and reset before each.
 */
import { beforeEach, expect, it, vi } from "vitest";
import type { WalletBridge } from "#app/bridge.ts";
import { serviceEndpoints } from "#app/constants/endpoints.ts";
import { configureStore, createPageHistory } from "#app/store/index.ts";
import { eventually } from "#test/eventually.ts";
import { putBridge } from "#test/page/bridge.ts";
import { testAccount } from "#test/page/fakeWallet.ts";
import { quelmontInit, registerForErrors, shutdownApp } from "./applicationLife.ts";

vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

type Heard = Parameters<WalletBridge["onErrorReceived"]>[0];
let hear: { error: Heard; warning: Heard };
const log = vi.fn();
const setLastHeight = vi.fn();
const logout = vi.fn();

const start = (appVersion = "1.8.0", path = "/home") => {
  const nothing = () => {};
  hear = { error: nothing, warning: nothing };
  putBridge({
    wallet: {
      getServiceEndpoints: () => serviceEndpoints(),
      log,
      setLastHeight,
      onDaemonStopped: nothing,
      onErrorReceived: (listener) => {
        hear.error = listener;
      },
      onWarningReceived: (listener) => {
        hear.warning = listener as Heard;
      },
    },
    dex: { logout },
  });
  // The first store only supplies the default daemon state: the second can then change
  // `appVersion` and keep the other defaults.
  const { daemon } = configureStore({}, createPageHistory()).getState();
  return configureStore({ daemon: { ...daemon, appVersion } }, createPageHistory(path));
};

beforeEach(() => {
  // A reset also drops implementations, so a rejecting `logout` or a throwing `setLastHeight`
  // doesn't reach the next test.
  for (const call of [log, setLastHeight, logout]) call.mockReset();
});

// Versions compare by number, not as text: 1.10.0 is newer than 1.9.0, although it sorts before
// it. The last two tags are no versions and must not be shown to the user.
it.each([
  { tag: "v1.8.0", running: "1.8.0", tells: undefined },
  { tag: "v1.10.0", running: "1.9.0", tells: "v1.10.0" },
  { tag: "v1.8.0", running: "1.10.0", tells: undefined },
  { tag: "nightly", running: "1.8.0", tells: undefined },
  { tag: "v9.9.9 is at evil.example", running: "1.8.0", tells: undefined },
])("with release $tag and $running running, shows $tells", async ({ tag, running, tells }) => {
  const complaint = vi.spyOn(console, "error").mockReturnValue();
  // If the second release were read instead of the first, the row that expects v1.10.0 would show
  // nothing.
  vi.stubGlobal("fetch", async () => new Response(JSON.stringify([{ tag_name: tag }, { tag_name: "v0.0.1" }])));
  const store = start(running);
  store.dispatch(quelmontInit());
  const outcome = () => [store.getState().daemon.updateAvailable, log.mock.lastCall, complaint.mock.lastCall];
  // `updateAvailable` is undefined before the answer too, so waiting for that alone would prove
  // nothing. The check ends in one of three ways: a version in the state, a line in the log or a
  // complaint on the console.
  await eventually(() => expect(outcome().filter(Boolean)).toHaveLength(1));
  expect(store.getState().daemon.updateAvailable).toBe(tells);
  vi.unstubAllGlobals();
});

it("shows the daemons' errors and warnings", () => {
  const { dispatch, getState } = start();
  dispatch(registerForErrors());
  // The flag false means the wallet's daemon, so the text lands in `walletError` and `daemonError`
  // stays undefined.
  hear.error({}, false, new Error("no wallet"));
  hear.warning({}, true, "upgrading");
  expect(getState().daemon).toMatchObject({
    walletError: "Error: no wallet",
    daemonError: undefined,
    daemonWarning: "upgrading",
  });
});

it.each([
  { path: "/transactions/history", leadsTo: "/walletError" },
  { path: "/transactions/history", isFullNode: true, leadsTo: "/transactions/history" },
  { path: "/getstarted/initial", leadsTo: "/getstarted/initial" },
  // the wallet is loaded, but its page is not shown yet
  { path: "/getstarted/initial", isLoaded: true, leadsTo: "/walletError" },
  { path: "/shutdown", isLoaded: true, leadsTo: "/shutdown" },
])("handles the exit of a daemon: %o", ({ path, isFullNode = false, isLoaded, leadsTo }) => {
  const { dispatch, getState } = start("1.8.0", path);
  // One account is enough: below /getstarted, a wallet counts as loaded once the list of balances
  // is not empty.
  if (isLoaded) dispatch({ type: "GETBALANCE_SUCCESS", balances: [testAccount(0, "default")] });
  dispatch(registerForErrors());
  hear.error({}, isFullNode, "killed");
  expect(getState().router.location.pathname).toBe(leadsTo);
});

it.each([
  { answer: "cannot log out with active orders", path: "/home" },
  { answer: "connection lost", path: "/shutdown" },
])("when the exchange answers '$answer' to the logout, the shutdown reaches $path", async ({ answer, path }) => {
  logout.mockRejectedValue(new Error(answer));
  const { dispatch, getState } = start();
  dispatch({ type: "DEX_LOGIN_SUCCESS" });
  dispatch({ type: "GETBESTBLOCK_SUCCESS", height: 7 });
  await dispatch(shutdownApp());
  expect(getState().router.location.pathname).toBe(path);
  // A refused logout ends `shutdownApp` before `finalShutdown`, so no height may be written.
  // Otherwise 7 is written exactly once.
  expect(setLastHeight.mock.calls).toEqual(path === "/shutdown" ? [[7]] : []);
});

it("shuts down even when the settings can't be written", async () => {
  setLastHeight.mockImplementation(() => {
    throw new Error("ENOSPC: no space left on device, write");
  });
  const { dispatch, getState } = start();
  // Without a height, `finalShutdown` skips `setLastHeight`, and the error would never be thrown.
  dispatch({ type: "GETBESTBLOCK_SUCCESS", height: 7 });
  await dispatch(shutdownApp());
  expect(getState().router.location.pathname).toBe("/shutdown");
});
