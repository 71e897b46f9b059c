/*
 * Drives the mixer commands through a store that is backed by a fake wallet. Each mixer request
 * that reaches the fake daemon leaves a stream in `streams`, and the tests play the daemon by
 * sending data, an end or an error on it. What they check is the `grpc` part of the state,
 * together with `unlocked`, the set of accounts that are open at that moment. The last two tests
 * need no stream: they cover the balance limit and the stored choice about unmixed coins.
 */
import { expect, it, vi } from "vitest";
import { MIN_MIX_DENOMINATION_ATOMS, MIN_RELAY_FEE_ATOMS } from "#app/constants/tavrel.ts";
import { eventually } from "#test/eventually.ts";
import { memoryConfig } from "#test/page/bridge.ts";
import { heldCalls, lockedAccounts, openFakeWallet, StreamSource, testAccount } from "#test/page/fakeWallet.ts";
import { relockAccounts } from "../accounts/accountLocks.ts";
import {
  checkUnmixedAccountBalance,
  runAccountMixer,
  stopAccountMixer,
  toggleAllowSendFromUnmixed,
} from "./accountMixer.ts";

// Vitest hoists this call above the imports, so the mixer's code already loads with the fake
// bridge.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

const [MIXED, UNMIXED] = [1, 2];
const request = { mixedAccount: MIXED, changeAccount: UNMIXED, mixedAccountBranch: 0 };

const openWallet = () => {
  const balances = [testAccount(0, "default"), testAccount(MIXED, "mixed"), testAccount(UNMIXED, "unmixed")];
  const { unlocked, answers } = lockedAccounts(balances);
  const streams: StreamSource[] = [];
  const config = memoryConfig();
  // The state gets the same account numbers as the request, because `stopAccountMixer` finds the
  // account to lock in the state.
  const opened = openFakeWallet(
    {
      ...answers,
      getWalletCfg: () => config,
      runAccountMixerRequest: async () => {
        // A new stream for each request makes the length of `streams` the number of mixers that
        // were really started.
        const source = new StreamSource();
        streams.push(source);
        return source.stream();
      },
    },
    { grpc: { balances, accountMixerService: "mixer" }, walletLoader: request },
  );
  return {
    ...opened,
    unlocked,
    streams,
    config,
    // Reads the state anew at each call, since a stored copy would not show later changes.
    mixer: () => opened.store.getState().grpc,
    // The promise settles only after the first data, the end or a failure of the stream. A test
    // that sends none of these must not await it.
    start: (passphrase = "right") => opened.store.dispatch(runAccountMixer({ passphrase, ...request })),
  };
};

it.each([
  { way: "is stopped", end: ({ store }: ReturnType<typeof openWallet>) => store.dispatch(stopAccountMixer()) },
  { way: "ends by itself", end: ({ streams }: ReturnType<typeof openWallet>) => streams[0]!.send("end") },
  {
    way: "fails",
    end: ({ streams }: ReturnType<typeof openWallet>) => streams[0]!.send("error", new Error("no peers")),
    error: "no peers",
  },
])("when the mixer $way, it counts as stopped and its account is locked again", async ({ end, error }) => {
  const wallet = openWallet();
  void wallet.start();
  await eventually(() => expect(wallet.mixer().accountMixerRunning).toBe(true));
  // Only the unmixed account is opened, and it stays open while the mixer runs.
  expect([...wallet.unlocked]).toEqual([UNMIXED]);
  await end(wallet);
  // When the stream ends or fails, the account is locked in the background, so there is no promise
  // to await here.
  await eventually(() => expect([...wallet.unlocked]).toEqual([]));
  expect(wallet.mixer().accountMixerRunning).toBe(false);
  expect(String(wallet.mixer().mixerStreamerError ?? "")).toContain(error ?? "");
  // Needed besides the line above: every text contains the empty string, so that check alone would
  // accept an unexpected error.
  expect(Boolean(wallet.mixer().mixerStreamerError)).toBe(error !== undefined);
});

it("reports once that the unmixed account can't be locked because the daemon is gone", async () => {
  const wallet = openWallet();
  void wallet.start();
  await eventually(() => expect(wallet.mixer().accountMixerRunning).toBe(true));
  const gone = () => Promise.reject(new Error("14 UNAVAILABLE"));
  const lockAccount = vi.fn(gone);
  // Replaced only now, because the start itself needs a daemon that answers.
  Object.assign(wallet.answers, { getAccounts: gone, lockAccount });
  wallet.streams[0]!.send("error", new Error("14 UNAVAILABLE"));
  wallet.streams[0]!.send("end");
  // this call waits for the earlier ones
  await expect(wallet.store.dispatch(relockAccounts([UNMIXED]))).rejects.toThrow("14 UNAVAILABLE");
  // One call comes from the failed stream and one from the dispatch above. A third would mean that
  // the end after the error was handled as another stop.
  expect(lockAccount).toHaveBeenCalledTimes(2);
});

it("a wrong passphrase does not start the mixer, and the next attempt works", async () => {
  const wallet = openWallet();
  await wallet.start("wrong");
  // The request is sent only after the unlock, so a refused passphrase leaves no stream behind.
  expect(wallet.streams).toHaveLength(0);
  expect([...wallet.unlocked]).toEqual([]);
  expect(wallet.mixer().mixerStreamerError).toContain("invalid passphrase");
  void wallet.start();
  await eventually(() => expect(wallet.mixer()).toMatchObject({ accountMixerRunning: true }));
  expect(wallet.mixer().mixerStreamerError).toBeUndefined();
});

it("never runs twice: only one of the two could be stopped", async () => {
  const wallet = openWallet();
  // Holds the unlock open, so that the second start arrives while the state does not yet say that
  // a mixer runs.
  const { call, asked } = heldCalls<unknown[], true>();
  // Taken out before it is replaced; otherwise the replacement would call itself.
  const { unlockAccount } = wallet.answers;
  wallet.answers.unlockAccount = async (...args) => {
    await call();
    return unlockAccount!(...args);
  };
  const starts = [wallet.start(), wallet.start()];
  await eventually(() => expect(asked).toHaveLength(1));
  asked[0]!.answer(true);
  await eventually(() => expect(wallet.mixer().accountMixerRunning).toBe(true));
  // The first data settles both starts. Without it the next line would wait forever.
  wallet.streams[0]!.send("data", {});
  await Promise.all(starts);
  // A start after the mixer runs is refused by another check, the one on the state, so it is tried
  // separately.
  await wallet.start();
  expect(wallet.streams).toHaveLength(1);
});

/**
 * Added up from the constants instead of importing `MIXING_THRESHOLD`, so a mistake in that sum
 * can't hide itself.
 */
const THRESHOLD = MIN_MIX_DENOMINATION_ATOMS + MIN_RELAY_FEE_ATOMS;

// The limit itself is enough, and one atom less is not.
it.each([
  { spendable: THRESHOLD, isMixerDisabled: false },
  { spendable: THRESHOLD - 1, isMixerDisabled: true },
])("with $spendable atoms the mixer is disabled: $isMixerDisabled", async ({ spendable, isMixerDisabled }) => {
  const wallet = openWallet();
  wallet.answers.getBalance = async () => ({ ...testAccount(UNMIXED, "unmixed"), spendable });
  await wallet.store.dispatch(checkUnmixedAccountBalance(UNMIXED));
  expect(wallet.mixer().isMixerDisabled).toBe(isMixerDisabled);
});

it("stores in the wallet's file whether unmixed coins may be spent", () => {
  const { store, config } = openWallet();
  // Nothing is stored at first, which counts as not allowed, so the first toggle gives true and
  // the second false.
  for (const allow of [true, false]) {
    store.dispatch(toggleAllowSendFromUnmixed());
    expect([store.getState().walletLoader.allowSendFromUnmixed, config.values.send_from_unmixed]).toEqual([
      allow,
      allow,
    ]);
  }
});
