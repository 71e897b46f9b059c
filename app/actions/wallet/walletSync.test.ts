/*
 * Drives the synchronisation commands against a fake daemon, to pin down when a lost stream is
 * opened again, when the caller's promise settles and what the store shows meanwhile. `open`
 * serves both kinds of synchronisation and files the handlers of each stream in `streams`; a test
 * then plays the daemon by calling them. Timers are fake, so a test must advance them, if only by
 * 0 ms, before a new stream has its handlers. The bridge and `streams` are renewed before each
 * test, but `config` is shared by all of them.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import type { SyncNotification } from "#app/constants/records.ts";
import { configureStore, createPageHistory, WalletClosed } from "#app/store/index.ts";
import { memoryConfig, putBridge } from "#test/page/bridge.ts";
import { spvSyncAttempt, startRpcRequestFunc, syncCancel } from "./walletSync.ts";

vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));
// Replaces the start of the services with a command that resolves at once, so the fake bridge
// needs none of the calls that the real one makes.
vi.mock("./walletServices.ts", () => ({ startWalletServices: () => async () => {} }));

type Handlers = {
  data: (notification: Partial<SyncNotification>) => void;
  error: (error: string) => void;
  end: () => void;
};

/** The opened streams, oldest first, from the daemon's side. */
let streams: Handlers[];
const open = vi.fn(async (..._args: unknown[]) => {
  const handlers = {} as Record<string, unknown>;
  // Filed before the caller receives the stream, so the record stays empty until the caller
  // attaches its handlers with `on`.
  streams.push(handlers as Handlers);
  return {
    on: (event: string, handler: unknown) => {
      handlers[event] = handler;
    },
    // Cancelling arrives as an error on the same stream, so it must not pass for a lost
    // connection.
    cancel: () => (handlers as Handlers).error("1 CANCELLED: Cancelled on client"),
  };
});
const config = memoryConfig();

beforeEach(() => {
  vi.useFakeTimers();
  streams = [];
  // Forgets earlier calls but keeps the implementation; otherwise `toHaveBeenCalledWith` could
  // match a call from a previous test.
  open.mockClear();
  putBridge({
    wallet: {
      rpcSync: open as never,
      spvSync: open as never,
      getVavaRpcCredentials: () => ({}),
      bestBlock: async () => ({ height: 7, hash: "" }),
      getWalletCfg: () => config,
      getWalletPath: () => "/wallets/mine",
    },
  });
});
afterEach(() => {
  vi.useRealTimers();
});

const start = ({ discoverAccountsComplete = false } = {}) => {
  const store = configureStore({}, createPageHistory());
  store.dispatch({ type: "SESSION_OPENED" });
  const ready = { walletName: "mine", port: "1", hiddenAccounts: [] as number[] };
  store.dispatch({ type: "WALLETREADY", lastCivaraAccessTime: 0, lastCivaraAccessBlock: 0, ...ready });
  store.dispatch({ type: "LOADER_SUCCESS", loader: "loader" });
  store.dispatch({ type: "GETWALLETSERVICE_SUCCESS", walletService: "wallet" });
  store.dispatch({ type: "UPDATEDISCOVERACCOUNTS", complete: discoverAccountsComplete });
  // `loader` is a function, so that each check reads the current state and not a copy from before
  // the last action.
  return { ...store, loader: () => store.getState().walletLoader };
};

const lost = "14 UNAVAILABLE: Stream removed";

it("reopens an interrupted stream: once immediately, then five times with a delay, and then gives up", async () => {
  const { dispatch, loader } = start();
  // Caught at once, so that a rejection while the timers advance isn't reported as unhandled.
  const syncing = dispatch(startRpcRequestFunc("secret")).catch((reason) => reason);
  await vi.advanceTimersByTimeAsync(500);
  streams[0]!.error(lost);
  expect(loader().syncAttemptRequest).toBe(true);
  await vi.advanceTimersByTimeAsync(500);
  // The second stream is already open here. Each of the five passes fails the newest stream and
  // waits for the next, which makes 1 + 1 + 5 = 7 streams.
  for (let opened = 2; opened <= 6; opened++) {
    expect(streams).toHaveLength(opened);
    streams.at(-1)!.error("13 INTERNAL: no node");
    await vi.advanceTimersByTimeAsync(5500);
  }
  streams.at(-1)!.error("13 INTERNAL: no node");
  expect(await syncing).toBe("13 INTERNAL: no node.  You may need to edit /wallets/mine and try again");
  expect(loader().syncAttemptRequest).toBe(false);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(streams).toHaveLength(7);
});

it("resolves for the first caller when a retry synchronises, and then resets the retry count", async () => {
  const { dispatch, loader } = start();
  const syncing = dispatch(startRpcRequestFunc());
  await vi.advanceTimersByTimeAsync(500);
  streams[0]!.error(lost);
  await vi.advanceTimersByTimeAsync(500);
  streams[1]!.error(lost);
  // Two streams are lost but the count is 1, since the immediate reopening isn't counted.
  expect(loader().rpcRetryAttempts).toBe(1);
  await vi.advanceTimersByTimeAsync(5500);
  streams[2]!.data({ notificationType: 0 });
  await vi.advanceTimersByTimeAsync(0);
  await syncing;
  expect(loader()).toMatchObject({ synced: true, rpcRetryAttempts: 0 });
});

it("resets the retries when the wallet closes", async () => {
  const { dispatch } = start();
  const syncing = dispatch(startRpcRequestFunc("secret"));
  await vi.advanceTimersByTimeAsync(500);
  streams[0]!.error(lost);
  dispatch({ type: "SESSION_ENDED" });
  await expect(syncing).rejects.toThrow(WalletClosed);
  // A retry that outlived the old session would show up in this new one as a second stream.
  dispatch({ type: "SESSION_OPENED" });
  await vi.advanceTimersByTimeAsync(60_000);
  expect(streams).toHaveLength(1);
});

it.each([
  { complete: false, passphrase: "secret", sent: [true, "secret"] },
  { complete: false, passphrase: "", sent: [false, undefined] },
  { complete: true, passphrase: "secret", sent: [false, undefined] },
])("sends the passphrase only to discover accounts: $sent", async ({ complete, passphrase, sent }) => {
  const { dispatch, loader } = start({ discoverAccountsComplete: complete });
  void dispatch(spvSyncAttempt(passphrase));
  await vi.advanceTimersByTimeAsync(0);
  expect(open).toHaveBeenCalledWith("loader", [], ...sent);
  streams[0]!.data({ notificationType: 11 });
  await vi.advanceTimersByTimeAsync(0);
  expect(loader().discoverAccountsComplete).toBe(true);
  // The setting is written only when discovery was still incomplete at the start.
  expect(config.values).toEqual(complete ? {} : { discoveraccounts: true });
  // `config` outlives the test: a value left by the first two cases would fail the third, which
  // expects an empty record.
  delete config.values.discoveraccounts;
});

it.each([
  { error: "2 UNKNOWN: wallet.Unlock: invalid passphrase", reason: "OPENWALLET_INPUTPRIVPASS" },
  { error: lost, reason: lost },
])("in SPV mode, fails with $reason", async ({ error, reason }) => {
  const { dispatch, loader } = start();
  // Both calls are made before the stream opens, so they must share one stream and fail with the
  // same reason.
  const both = [dispatch(spvSyncAttempt()), dispatch(spvSyncAttempt())].map((syncing) => syncing.catch((e) => e));
  await vi.advanceTimersByTimeAsync(0);
  streams[0]!.error(error);
  expect(await Promise.all(both)).toEqual([reason, reason]);
  expect(streams).toHaveLength(1);
  expect(loader().syncCall).toBeUndefined();
});

it("reopens an interrupted stream for as long as the synchronised wallet is open", async () => {
  const { dispatch, loader } = start();
  const syncing = dispatch(spvSyncAttempt());
  await vi.advanceTimersByTimeAsync(0);
  streams[0]!.data({ notificationType: 0 });
  await vi.advanceTimersByTimeAsync(0);
  await syncing;
  // Fails the first two streams in turn. The second never synchronised, yet a third is opened,
  // since the wallet had synchronised before.
  for (const [index, error] of [lost, "14 UNAVAILABLE: no connection"].entries()) {
    streams[index]!.error(error);
    expect(loader().synced).toBe(false);
    await vi.advanceTimersByTimeAsync(5000);
  }
  streams[2]!.data({ notificationType: 0 });
  await vi.advanceTimersByTimeAsync(0);
  expect(loader().synced).toBe(true);
  streams[2]!.error(lost);
  // Closes the wallet while a reopening is pending; the count must stay at 3.
  dispatch({ type: "SESSION_ENDED" });
  await vi.advanceTimersByTimeAsync(60_000);
  expect(streams).toHaveLength(3);
});

it("keeps retrying the full node for a synchronised wallet, and shows a notice when it stays unreachable", async () => {
  const { dispatch, loader, getState } = start();
  const syncing = dispatch(startRpcRequestFunc());
  await vi.advanceTimersByTimeAsync(500);
  streams[0]!.data({ notificationType: 0 });
  await vi.advanceTimersByTimeAsync(0);
  await syncing;
  const notices = () => getState().snackbar.messages.map(({ message }) => "id" in message && message.id);
  for (let loss = 1; loss <= 12; loss++) {
    expect(streams).toHaveLength(loss);
    // Checked before this pass loses its stream: in pass 6 five losses have happened and the
    // notice is there. Later losses must not add another.
    expect(notices()).toEqual(loss <= 5 ? [] : ["walletSync.lost"]);
    // the stream can also end without an error
    if (loss % 2) streams.at(-1)!.end();
    else streams.at(-1)!.error("13 INTERNAL: no node");
    await vi.advanceTimersByTimeAsync(5500);
  }
  streams.at(-1)!.data({ notificationType: 0 });
  await vi.advanceTimersByTimeAsync(0);
  expect(loader().synced).toBe(true);
});

it("rejects when a stream ends before the wallet has synchronised", async () => {
  const { dispatch } = start();
  const syncing = dispatch(spvSyncAttempt()).catch((error) => error);
  await vi.advanceTimersByTimeAsync(0);
  // `end` carries no text, so the expected reason can't come from the fake stream.
  streams[0]!.end();
  expect(await syncing).toBe("Stream removed");
});

it("resolves or rejects every caller when it is cancelled", async () => {
  const { dispatch, loader } = start();
  const syncing = dispatch(spvSyncAttempt());
  await vi.advanceTimersByTimeAsync(0);
  dispatch(syncCancel());
  // The caller gets `WalletClosed`, not the text that the fake's `cancel` passes to the error
  // handler.
  await expect(syncing).rejects.toThrow(WalletClosed);
  expect(loader().syncAttemptRequest).toBe(false);
});
