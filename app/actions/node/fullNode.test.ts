import { afterEach, beforeEach, expect, it, vi } from "vitest";
import type { WalletBridge } from "#app/bridge.ts";
import { DIFF_CONNECTION_ERROR } from "#app/constants/messages.ts";
import { configureStore, createPageHistory } from "#app/store/index.ts";
import { putBridge } from "#test/page/bridge.ts";
import {
  checkNetworkMatch,
  closeDaemonRequest,
  connectDaemon,
  deleteDaemonData,
  NodeClosed,
  startDaemon,
  syncDaemon,
} from "./fullNode.ts";

vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

// The faked clock covers Date.now as well as the timers, so timeouts and estimates follow the
// advanced time.
beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

/**
 * Supplies only the bridge functions that a test names. The store is new each time, so no started
 * or closed node is carried over.
 */
const start = (wallet: Partial<WalletBridge>) => {
  putBridge({ wallet });
  return configureStore({}, createPageHistory());
};

const credentials = { rpc_user: "u", rpc_pass: "p", rpc_cert: "c", rpc_host: "h", rpc_port: "1" };

it("starts one node, resolves for every caller, and can start again after a failure", async () => {
  const launch = vi.fn().mockRejectedValueOnce(new Error("no space"));
  launch.mockResolvedValue({ ...credentials, vavaAppdata: "/node" });
  const { dispatch, getState } = start({ startDaemon: launch });
  await expect(dispatch(startDaemon())).rejects.toThrow("no space");
  // the error page shows this text
  expect(String(getState().daemon.daemonError)).toContain("no space");
  // Both are dispatched before the launch has answered, so application.once lets them share it.
  const both = Promise.all([dispatch(startDaemon()), dispatch(startDaemon())]);
  expect(await both).toEqual(Array(2).fill({ credentials, appdata: "/node" }));
  // One call is the failed start, the other is shared by both callers.
  expect(launch).toHaveBeenCalledTimes(2);
  expect(await dispatch(startDaemon())).toBeUndefined();
});

it("keeps waiting for a node that reports progress, but not for one that only fails", async () => {
  const failure = { connected: false, error: "refused" };
  const connect = vi.fn().mockRejectedValue(failure);
  const store = start({ connectDaemon: connect });
  // Without a warning from the node, the first refusal ends the attempt, and the caller gets the
  // bridge's own object. The state keeps only the error inside it.
  await expect(store.dispatch(connectDaemon())).rejects.toBe(failure);
  expect(store.getState().daemon.daemonError).toBe("refused");

  store.dispatch({ type: "DAEMON_WARNING", warning: "upgrading the database" });
  const connected = store.dispatch(connectDaemon(credentials, true));
  // This exceeds the limit of 15 seconds, which does not apply while a warning is set. Attempts
  // are made at 0, 3 and so on up to 18 seconds; the next, at 21, finds the node ready.
  await vi.advanceTimersByTimeAsync(20_000);
  connect.mockResolvedValue({ connected: true });
  await vi.advanceTimersByTimeAsync(3000);
  await connected;
  expect(connect).toHaveBeenLastCalledWith({ rpcCreds: credentials, testnet: false });
  expect(store.getState().daemon).toMatchObject({ daemonConnected: true, daemonRemote: true });
});

it("gives up on a node that doesn't answer once it reports no more progress", async () => {
  const store = start({ connectDaemon: vi.fn().mockRejectedValue({ connected: false, error: "refused" }) });
  store.dispatch({ type: "DAEMON_WARNING", warning: "upgrading the database" });
  const connecting = expect(store.dispatch(connectDaemon())).rejects.toBe("timeout exceed");
  // The fifth attempt fails at 12 seconds and is followed by a pause until 15. The warning is
  // withdrawn at 14, so the check at 15 seconds finds none and the limit reached.
  await vi.advanceTimersByTimeAsync(14_000);
  store.dispatch({ type: "DAEMON_WARNING" });
  await vi.advanceTimersByTimeAsync(3000);
  await connecting;
});

it.each([
  { wait: "its start", work: () => startDaemon(), call: "startDaemon" },
  { wait: "its connection while it reports progress", work: () => connectDaemon(), call: "connectDaemon" },
  { wait: "its synchronisation", work: () => syncDaemon(), call: "getBlockCount" },
] as const)("the wait for $wait ends when the node is closed, without an error", async ({ work, call }) => {
  // Each answer keeps its wait going: a bare string as the refusal, or a node that has 1 block of
  // 2.
  const ask = vi.fn(async () => {
    if (call === "connectDaemon") throw "refused";
    return { blockCount: 1, syncHeight: 2 } as never;
  });
  const store = start({ [call]: ask, dropVava: async () => {}, stopDaemon: async () => true });
  store.dispatch({ type: "DAEMON_WARNING", warning: "upgrading the database" });
  const waiting = expect(store.dispatch(work())).rejects.toThrow(NodeClosed);
  // A start has no pause to advance through: moving the clock would let the launch finish before
  // the node is closed.
  if (call !== "startDaemon") await vi.advanceTimersByTimeAsync(5000);
  await store.dispatch(closeDaemonRequest());
  // Counted after the closing, so that a single further request within the next minute would show
  // that a loop is still running.
  const asked = ask.mock.calls.length;
  await vi.advanceTimersByTimeAsync(60_000);
  await waiting;
  expect(ask).toHaveBeenCalledTimes(asked);
  expect(store.getState().daemon).toMatchObject({ daemonError: undefined, daemonWarning: undefined });
});

it("follows the node until it is synchronised, and shows the remaining time", async () => {
  // One answer is used per second. The zeros are ignored, the second sets the starting point, the
  // third brings no new block and so no estimate, and the last ends the wait.
  const answers = [
    { blockCount: 0, syncHeight: 0 },
    { blockCount: 1000, syncHeight: 3000 },
    { blockCount: 1000, syncHeight: 3000 },
    { blockCount: 1500, syncHeight: 3000 },
    { blockCount: 3000, syncHeight: 3000 },
  ];
  const setHeightSynced = vi.fn(async () => {});
  const store = start({ getBlockCount: async () => answers.shift()!, setHeightSynced });
  const estimates: unknown[] = [];
  // Every estimate is recorded as it appears, because the progress is cleared at the end.
  store.subscribe(() => estimates.push(store.getState().daemon.timeLeftEstimate));
  const synced = store.dispatch(syncDaemon());
  await vi.advanceTimersByTimeAsync(4000);
  await synced;
  // 500 blocks took 2 seconds, and 1500 are left
  expect(estimates.filter(Boolean)).toContain(6);
  expect(setHeightSynced).toHaveBeenCalledOnce();
  expect(store.getState().grpc.currentBlockHeight).toBe(3000);
  // the progress is cleared
  expect(store.getState().daemon).toMatchObject({ daemonSynced: true, currentBlockCount: undefined });
  // Returns at once, as the node is already synchronised. The answers are used up, so another poll
  // would fail.
  await store.dispatch(syncDaemon());
});

it.each([
  { isTestnet: true, error: DIFF_CONNECTION_ERROR },
  { isTestnet: false, error: undefined },
  { isTestnet: null, error: undefined },
])("on the main network, a node with testnet = $isTestnet gives $error", async ({ isTestnet, error }) => {
  const store = start({ getDaemonInfo: async () => ({ isTestnet }) });
  // The rejection becomes a plain value, so one comparison serves both outcomes: success gives
  // undefined.
  const failure = await store.dispatch(checkNetworkMatch()).catch((reason) => reason);
  expect(failure).toBe(error);
});

it.each([true, false])("closes the application only when the chain data are deleted: %s", async (isDeleted) => {
  // An answer of false counts as a failure, so the application has to stay open on the page where
  // it was.
  const store = start({ deleteDaemonData: async () => isDeleted, onDaemonStopped: () => {} });
  await store.dispatch(deleteDaemonData());
  expect(store.getState().daemon.shutdownRequested).toBe(isDeleted);
  expect(store.getState().router.location.pathname).toBe(isDeleted ? "/shutdown" : "/");
});

it("keeps the application open without an error when the user doesn't want to delete the chain data", async () => {
  // This message has to be recognised as the user's refusal; otherwise the command would report a
  // failed deletion.
  const store = start({ deleteDaemonData: vi.fn().mockRejectedValue(new Error("User rejected confirmation")) });
  await store.dispatch(deleteDaemonData());
  expect(store.getState().daemon.shutdownRequested).toBe(false);
  expect(store.getState().snackbar.messages).toEqual([]);
});
