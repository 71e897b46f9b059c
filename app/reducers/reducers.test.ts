/*
 * Checks the reducers through the whole store: each test dispatches plain actions to a new store
 * and compares the state that results, so that the slices are tested together and not one by one.
 * The first tests play a wallet's full session and then close it, to show which fields go with the
 * wallet and which stay with the node. The next group covers how pages, filters and fee statuses
 * change the lists of transactions. A table of short cases follows, and the last tests compare
 * records by identity, since an unchanged state has to stay the same object.
 */
import { describe, expect, it } from "vitest";
import type { AccountBalance, StreamedResponse } from "#app/constants/records.ts";
import { type Action, configureStore, createPageHistory, type State } from "#app/store/index.ts";
import type { NormalizedRegularTransaction, NormalizedStakeTransaction } from "./grpc/normalizedTransactions.ts";
import type { VSPFeeStatusLists } from "./vsp.ts";

/**
 * Builds a new store at each call, so no test sees the actions of another. Without actions it
 * gives the initial state, which the tests use as the measure of a fresh start.
 */
const stateAfter = (...actions: Action[]): State => {
  const store = configureStore({}, createPageHistory());
  for (const action of actions) store.dispatch(action);
  return store.getState();
};

/**
 * Stands in for every kind of stream in these tests. The cast is needed because only `cancel` is
 * there, and `never` as the content lets the one object fit fields whose streams carry different
 * records.
 */
const stream = { cancel: () => {} } as StreamedResponse<never>;
/**
 * The timestamp equals the height, so sorting by time and sorting by height give the same order.
 * `more` is spread last and can override either: `regular("old", 50, { rawTx: "new" })` keeps
 * height and timestamp 50 and gains the raw transaction.
 */
const regular = (txHash: string, height = 10, more = {}) =>
  ({ txHash, height, timestamp: height, ...more }) as NormalizedRegularTransaction;
/**
 * Has no `feeStatus` unless `more` brings one; the test of changed fee statuses relies on that to
 * tell an updated ticket from an untouched one.
 */
const ticket = (txHash: string, more = {}) =>
  ({ txHash, height: 10, isStake: true, ...more }) as NormalizedStakeTransaction;
/**
 * The paging position once everything is loaded. The tests use it to see whether an action keeps
 * this position or starts the loading over.
 */
const atTheEnd = { noMoreTransactions: true, lastTransaction: null };

/** The actions of a wallet's whole session, from its start on. */
const lifeOfAWallet: Action[] = [
  { type: "WALLETREADY", port: "19121", walletName: "first", hiddenAccounts: [3], lastCivaraAccessTime: 5 },
  { type: "WALLET_SETTINGS", currencyDisplay: "atoms", gapLimit: 50 },
  { type: "SET_REMEMBERED_VSP_HOST", rememberedVspHost: { host: "https://vsp.example" } },
  { type: "SET_SHOW_STAKING_WARNING", showStakingWarning: false },
  {
    type: "WALLET_LOADER_SETTINGS",
    discoverAccountsComplete: true,
    enablePrivacy: true,
    sendFromUnmixed: true,
    mixedAccount: 2,
    changeAccount: 1,
    enableDex: true,
    dexReady: true,
    rpcCreds: { rpcUser: "user" },
    lacksRpc: true,
    confirmDexSeed: true,
    needsBallotdProcessManaged: false,
  },
  { type: "OPENWALLET_SUCCESS", isWatchingOnly: true },
  { type: "LOADER_SUCCESS", loader: "loader" },
  { type: "SYNC_ATTEMPT" },
  { type: "SYNC_UPDATE", syncCall: stream },
  { type: "STARTRPC_RETRY", rpcRetryAttempts: 4 },
  { type: "SYNC_PEER_CONNECTED", peerCount: 8 },
  { type: "SYNC_FETCHED_HEADERS_FINISHED" },
  { type: "STARTWALLETSERVICE_ATTEMPT" },
  { type: "GETWALLETSERVICE_SUCCESS", walletService: "wallet" },
  { type: "GETACCOUNTMIXERSERVICE_SUCCESS", accountMixerService: "mixer" },
  { type: "GETBALANCE_SUCCESS", balances: [{ accountNumber: 0, total: 5 } as AccountBalance] },
  { type: "GETVOTECHOICES_SUCCESS", voteChoicesConfig: [] },
  { type: "GETTREASURY_POLICIES_SUCCESS", treasuryPoliciesResponse: [{ key: "k", policy: "yes" }] },
  { type: "GETTRANSACTIONS_COMPLETE", regularTransactions: [regular("a")], getRegularTxsAux: atTheEnd },
  { type: "CHANGE_TICKETS_FILTER", ticketsFilter: { listDirection: "asc", status: "live", vspFeeStatus: 2 } },
  { type: "GETTRANSACTIONS_CANCEL", stakeTransactionsCancel: true },
  { type: "RUNACCOUNTMIXER_SUCCESS", mixerStreamer: stream },
  { type: "SIGNMESSAGE_SUCCESS", getSignMessageSignature: "signature" },
  { type: "GETNEXTADDRESS_SUCCESS", getNextAddressResponse: { address: "Ds", publicKey: "", accountNumber: 0 } },
  { type: "RESCAN_ATTEMPT", request: { beginHeight: 0 } },
  { type: "UNLOCKANDEXECFN_ATTEMPT" },
  { type: "TRANSACTIONNTFNS_START", transactionNtfns: stream },
  { type: "HASVSPTICKETSERRORED", hasVSPTicketsError: true },
  { type: "SET_NUM_TICKETS_TO_BUY", numVSPicketsToBuy: 7 },
  { type: "GETSTARTUPSTATS_ATTEMPT" },
  { type: "GETVOTES_INVENTORY_FAILED", error: "offline" },
  { type: "LNWALLET_STARTUP_SUCCESS" },
  { type: "DEX_LOGIN_SUCCESS" },
  { type: "DEX_LOGOUT_FAILED", error: "cannot log out with active orders", openOrder: true },
  { type: "WALLET_ERROR", error: "lost" },
  { type: "SIGNTX_ATTEMPT" },
];

/** Notices belong to the page: one may still report the result of the closing. */
const withoutNotices = ({ snackbar, ...state }: State) => state;

// Both ways out of a session must give the state of a store that has seen no action. A reset is
// proved only for fields that `lifeOfAWallet` has changed, so a new field of the wallet needs an
// action in that list too. `toEqual` treats a field that is undefined like one that is absent.
it.each(["CLOSEWALLET_SUCCESS", "SESSION_OPENED"] as const)("%s leaves nothing of the wallet before", (type) => {
  expect(withoutNotices(stateAfter(...lifeOfAWallet, { type }))).toEqual(withoutNotices(stateAfter()));
});

// A failed closing clears the wallet just as a successful one does, but the reason has to outlive
// the reset so that it can be shown.
it("keeps only the error of a wallet that failed to close", () => {
  // `daemon` is taken out because it is the one slice that may differ from a fresh state; the
  // others are compared whole.
  const { daemon, ...others } = withoutNotices(
    stateAfter(...lifeOfAWallet, { type: "CLOSEWALLET_FAILED", error: "stuck" }),
  );
  // The same split of an untouched state, for comparing slice by slice.
  const { daemon: first, ...fresh } = withoutNotices(stateAfter());
  expect(others).toEqual(fresh);
  // Spreading the fresh slice means that each other field of `daemon` must be back at its start.
  // The session had already reported the error "lost", so this also shows that "stuck" is what
  // remains.
  expect(daemon).toEqual({ ...first, walletError: "stuck" });
});

// The count of 3 has to become the number 0, not undefined.
it("shows no peers after the wallet's daemon has stopped", () => {
  const state = stateAfter({ type: "GETPEERINFO_SUCCESS", peersCount: 3 }, { type: "WALLET_ERROR", error: "lost" });
  expect(state.grpc.peersCount).toBe(0);
});

// The counterpart of the tests above: the node goes on running when a wallet closes, so what it
// has told of the chain remains valid.
it("keeps the fields of the chain and the node when a wallet closes", () => {
  // DAEMONSYNCED comes in two forms here: first with the progress, as `blockCount` and
  // `syncHeight`, then with the height reached, as `currentBlockHeight`.
  const state = stateAfter(
    { type: "DAEMONSTART_ATTEMPT" },
    { type: "DAEMONSYNCED", blockCount: 90, syncHeight: 90 },
    { type: "DAEMONSYNCED", currentBlockHeight: 90 },
    { type: "GETTREASURY_BALANCE_SUCCESS", treasuryBalance: 1000 },
    { type: "CLOSEWALLET_SUCCESS" },
  );
  // These fields outlive the wallet but not the node: a case in the table below expects
  // CLOSEDAEMON_SUCCESS to drop both.
  expect(state.grpc).toMatchObject({ currentBlockHeight: 90, treasuryBalance: 1000 });
  // The node stays marked as started and synced, while the block count of its progress is gone.
  expect(state.daemon).toMatchObject({ daemonStarting: true, daemonSynced: true, currentBlockCount: undefined });
});

describe("the transactions", () => {
  // One loaded page. `more` adds the fields that only some tests need, such as the paging position
  // or `startRequestHeight`.
  const page = (regularTransactions: NormalizedRegularTransaction[], more = {}): Action => ({
    type: "GETTRANSACTIONS_COMPLETE",
    regularTransactions,
    ...more,
  });
  // Iterating the stored collection gives the transactions themselves, not pairs of key and value,
  // though it can also be read by hash with `get`. The order of the hashes is therefore the order
  // of the list.
  const hashes = ({ grpc }: State) => [...grpc.regularTransactions].map(({ txHash }) => txHash);

  it("are loaded page by page; a page keeps transactions that arrived meanwhile and replaces only its own", () => {
    // The second page overlaps the first at "old". Its copy replaces the stored one instead of
    // standing beside it, "tip" stays although the page lacks it, and "older" is added: heights
    // 100, 50, 40.
    const state = stateAfter(
      page([regular("tip", 100), regular("old", 50)], { startRequestHeight: 100 }),
      page([regular("old", 50, { rawTx: "new" }), regular("older", 40)], { startRequestHeight: 0 }),
    );
    // Newest first, which is the order of the filter at the start.
    expect(hashes(state)).toEqual(["tip", "old", "older"]);
    expect(state.grpc.regularTransactions.get("old")?.rawTx).toBe("new");
    // The 0 of the second page must not replace the 100 of the first.
    expect(state.grpc.startRequestHeight).toBe(100);
  });

  // A page is loaded from one end of the history. Turning the order round makes the loaded part
  // useless as a beginning, while a search can go on using it.
  it("are cleared when the sort order changes, and only then", () => {
    // The initial filter is the base, so that each changed filter differs from it in just the
    // named field.
    const { transactionsFilter } = stateAfter().grpc;
    const filtered = (changes: object): Action => ({
      type: "CHANGE_TRANSACTIONS_FILTER",
      transactionsFilter: { ...transactionsFilter, ...changes },
    });
    // Two transactions, newest first, with the paging position already at the end.
    const loaded = page([regular("b", 2), regular("a", 1)], { getRegularTxsAux: atTheEnd });
    const searched = stateAfter(loaded, filtered({ search: "x" }));
    // A search leaves both the list and the paging position as they were.
    expect([hashes(searched), searched.grpc.getRegularTxsAux]).toEqual([["b", "a"], atTheEnd]);
    // The position has to be reset along with the list: if `noMoreTransactions` stayed true, the
    // emptied list would count as fully loaded.
    const turned = stateAfter(loaded, filtered({ listDirection: "asc" }));
    expect([hashes(turned), turned.grpc.getRegularTxsAux.noMoreTransactions]).toEqual([[], false]);
    // The same page, given as b, a, is stored as a, b when the filter is already ascending: the
    // filter decides the order, not the order of arrival.
    expect(hashes(stateAfter(filtered({ listDirection: "asc" }), loaded))).toEqual(["a", "b"]);
  });

  // Puts the same two tickets into the full collection and into the recent list, so that the next
  // tests can see whether a change reaches both.
  const twoTickets: Action = {
    type: "GETSTARTUPTRANSACTIONS_SUCCESS",
    maturingBlockHeights: {},
    recentRegularTxs: [],
    recentStakeTxs: [ticket("t"), ticket("u")],
    regularTransactions: [],
    stakeTransactions: [ticket("t"), ticket("u")],
  };

  // The action carries only a hash and does not say which kind of transaction it was, so the
  // tickets have to be searched as well.
  it("remove an abandoned ticket too", () => {
    const { grpc } = stateAfter(twoTickets, { type: "ABANDONTRANSACTION_SUCCESS", txHash: "t" });
    // One collection is keyed by hash and the other is an array; `Array.from` reads both alike.
    for (const list of [grpc.stakeTransactions, grpc.recentStakeTransactions]) {
      expect(Array.from(list, ({ txHash }) => txHash)).toEqual(["u"]);
    }
  });

  it("update a changed fee status in both lists of tickets", () => {
    // Only "t" comes with a status; "u" is absent from the update and must stay as it was, in its
    // place.
    const { grpc } = stateAfter(twoTickets, {
      type: "GETVSPTICKETSTATUS_SUCCESS",
      vspTickets: { 0: ["t"] },
      stakeTransactions: [ticket("t", { feeStatus: 0 })],
      recentStakeTransactions: [ticket("t", { feeStatus: 0 })],
    });
    // A status of 0 is a real value although it is falsy, so it must be told apart from the
    // undefined of "u".
    expect(grpc.recentStakeTransactions.map(({ feeStatus }) => feeStatus)).toEqual([0, undefined]);
    expect(grpc.stakeTransactions.get("t")?.feeStatus).toBe(0);
  });

  // The lists are keyed by fee status, and a ticket has one status at a time: adding it under a
  // new key means taking it out of the old one.
  it("list a ticket under its newest fee status only", () => {
    // The two lists of tickets are empty, since these steps are about `vspTickets` alone.
    const read = (vspTickets: VSPFeeStatusLists): Action => ({
      type: "GETVSPTICKETSTATUS_SUCCESS",
      vspTickets,
      stakeTransactions: [],
      recentStakeTransactions: [],
    });
    // The first read puts "t" and "u" under 1, the second names only "t", now under 3. So "t"
    // leaves 1, and "u" stays there because the second read says nothing of it.
    const { vsp } = stateAfter(read({ 1: ["t", "u"] }), read({ 3: ["t"] }));
    expect(vsp.vspTickets).toEqual({ 1: ["u"], 3: ["t"] });
  });
});

/**
 * Every slice and every field is optional, so a case names just what it is about, while the names
 * and value types are still checked against the real state.
 */
type Expected = { [Slice in keyof State]?: Partial<State[Slice]> };

// Each row has a title, the actions to dispatch in order, and the part of the state to expect.
// Every row begins from a new store. In the row on accounts in use, for example, two attempts
// count up to 2 and one failure brings the count to 1, so the accounts are still in use.
it.each<[string, Action[], Expected]>([
  [
    "a new block drops the heights that it reached",
    [
      { type: "MATURINGHEIGHTS_CHANGED", maturingBlockHeights: { 999: [0], 1000: [0], 1001: [1] } },
      { type: "NEWBLOCKCONNECTED", currentBlockHeight: 1000, currentBlockTimestamp: 5 },
    ],
    { grpc: { maturingBlockHeights: { 1001: [1] }, recentBlockTimestamp: 5 } },
  ],
  [
    "what is known of one network goes with its node",
    [
      { type: "DISCOVERAVAILABLEVSPS_SUCCESS", availableVSPs: [] },
      { type: "GETBESTBLOCK_SUCCESS", height: 900_000 },
      { type: "GETALLAGENDAS_SUCCESS", allAgendas: [{ name: "a", status: "finished" }] },
      { type: "GETTREASURY_BALANCE_SUCCESS", treasuryBalance: 1000 },
      { type: "CLOSEDAEMON_SUCCESS" },
    ],
    {
      grpc: { currentBlockHeight: 0, allAgendas: [], treasuryBalance: undefined },
      vsp: { availableVSPs: undefined },
    },
  ],
  [
    "a wrong version can be told of when its daemon is gone",
    [{ type: "VERSION_NOT_VALID", error: "too old" }, { type: "CLOSEWALLET_SUCCESS" }],
    { version: { versionInvalid: true, versionInvalidError: "too old" } },
  ],
  [
    "a wrong version says nothing of the next wallet's",
    [{ type: "VERSION_NOT_VALID", error: "too old" }, { type: "SESSION_OPENED" }],
    { version: { versionInvalid: false, versionInvalidError: undefined } },
  ],
  [
    "a node that failed to start can be started again",
    [{ type: "DAEMONSTART_ATTEMPT" }, { type: "DAEMONSTART_FAILURE", err: "no space" }],
    { daemon: { daemonStarting: false } },
  ],
  [
    "the retries of a sync count anew after a success",
    [{ type: "STARTRPC_RETRY", rpcRetryAttempts: 5 }, { type: "SYNC_SYNCED" }],
    { walletLoader: { rpcRetryAttempts: 0, synced: true } },
  ],
  [
    "a saved edit asks for no further restart",
    [
      { type: "SETTINGS_CHANGED", tempSettings: stateAfter().settings.currentSettings, needNetworkReset: true },
      { type: "SETTINGS_SAVE", settings: stateAfter().settings.currentSettings },
    ],
    { settings: { ...stateAfter().settings, needNetworkReset: false, settingsChanged: false } },
  ],
  [
    "a failed rescan no longer runs",
    [
      { type: "RESCAN_ATTEMPT", request: { beginHeight: 0 }, rescanCall: stream },
      { type: "RESCAN_FAILED", error: "lost" },
    ],
    { control: { rescanRequest: undefined, rescanCall: undefined } },
  ],
  [
    "a rescan can still be cancelled after the wallet has rescanned by itself",
    [
      { type: "RESCAN_ATTEMPT", request: { beginHeight: 0 }, rescanCall: stream },
      { type: "RESCAN_PROGRESS", rescanResponse: { rescannedThrough: 5 } },
    ],
    { control: { rescanCall: stream } },
  ],
  [
    "accounts stay in use until the last operation on them ends",
    [{ type: "UNLOCKANDEXECFN_ATTEMPT" }, { type: "UNLOCKANDEXECFN_ATTEMPT" }, { type: "UNLOCKANDEXECFN_FAILED" }],
    { control: { unlockAndExecFnRunning: 1 } },
  ],
  [
    "a stopped exchange client is not active",
    [{ type: "DEX_STARTUP_SUCCESS", serverAddress: "127.0.0.1:1" }, { type: "DEX_STOPPED" }],
    { dex: { active: false } },
  ],
  [
    "switching the passphrase on a device lasts until the user has seen it",
    [
      { type: "TRZ_TOGGLEPASSPHRASEPROTECTION_ATTEMPT" },
      { type: "TRZ_TOGGLEPASSPHRASEPROTECTION_SUCCESS", enablePassphraseProtection: true },
    ],
    { trezor: { performingOperation: true, confirmingTogglePassphrase: true, enablePassphraseProtection: true } },
  ],
])("%s", (_, actions, expected) => {
  // Compares only the fields that the row names; others may have changed through the same actions.
  // The tests of a closed wallet compare whole slices instead.
  expect(stateAfter(...actions)).toMatchObject(expected);
});

// Code that compares states by identity takes a new object for a change, so an action without
// effect must not produce one.
it("returns the same record for an action that changes nothing", () => {
  const store = configureStore({}, createPageHistory());
  const before = store.getState();
  // The store is fresh, so the wallet is not synced yet and this sets nothing new.
  store.dispatch({ type: "SYNC_UNSYNCED" });
  store.dispatch({ type: "GETBESTBLOCK_ATTEMPT" });
  // `toBe` compares identity: the whole state must be the very same object, which an equal copy
  // would not satisfy.
  expect(store.getState()).toBe(before);
});

// Balances are loaded anew each time, so without this reuse every load would look like a change of
// every account.
it("reuses the records of accounts that did not change", () => {
  const store = configureStore({}, createPageHistory());
  // Takes one total for each account, and the position serves as the account number: `load(1, 3)`
  // gives account 0 a total of 1 and account 1 a total of 3. The records are newly made at each
  // call, so any identity between two results comes from the reducer.
  const load = (...totals: number[]) => {
    const balances = totals.map((total, accountNumber) => ({ accountNumber, total }) as AccountBalance);
    store.dispatch({ type: "GETBALANCE_SUCCESS", balances });
    return store.getState().grpc.balances;
  };
  const first = load(1, 2);
  // Equal content gives back the same array, not only the same records in a new one.
  expect(load(1, 2)).toBe(first);
  // Account 1 goes from 2 to 3 while account 0 keeps its total, so the first record has to be the
  // old object and only the second a new one.
  const next = load(1, 3);
  expect([next[0] === first[0], next[1]?.total]).toEqual([true, 3]);
});
