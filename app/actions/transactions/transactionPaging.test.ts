/**
 * Opens a wallet with a long history that existed before the wallet: tests what is loaded at the start and page by page
 * afterwards.
 */
import { afterAll, beforeAll, expect, it, vi } from "vitest";
import { ASC, DESC, RECENT_TX_COUNT } from "#app/constants/quelmont.ts";
import type { TransactionLists } from "#app/constants/records.ts";
import { eventually } from "#test/eventually.ts";
import { heldCalls, openFakeWallet, testAccount, testTransaction } from "#test/page/fakeWallet.ts";
import { createHome, type Home, type Launched, launch } from "#test/page/launch.ts";
import { shortenPauses } from "#test/page/pauses.ts";
import { newTransactionsReceived } from "../notifications/newTransactions.ts";
import {
  changeTicketsFilter,
  changeTransactionsFilter,
  getTransactions,
  toggleGetTransactions,
} from "./transactionPaging.ts";
import { getStartupTransactions } from "./transactionStart.ts";

vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

/**
 * Fills the history and creates the wallet: both must use the same seed for the new wallet to find
 * these transactions.
 */
const SEED = "6b".repeat(32);

/**
 * Shared by the tests up to the one about stopped loading, which run in order and leave their
 * filters and loaded lists to the next. The first one checks the state just after opening, so it
 * must stay first.
 */
let home: Home;
let page: Launched;
beforeAll(async () => {
  vi.spyOn(console, "error").mockReturnValue();
  shortenPauses();
  home = await createHome();
  await home.control.fill({ seed: SEED, transactions: 700 });
  page = launch(home);
  await page.create("long", SEED);
  await page.openWallet();
});
afterAll(() => home.remove());

/**
 * Reads the state anew at each call, as a dispatch may replace it.
 */
const grpc = () => page.store.getState().grpc;
const heights = (records: Iterable<{ height: number }>) => Array.from(records, ({ height }) => height);
const hashes = (records: Iterable<{ txHash: string | null }>) => Array.from(records, ({ txHash }) => txHash).sort();

/** The daemon's own list of transactions. */
const held = async (isStake: boolean) => {
  // Asks the daemon directly, not through the store, so that the comparison does not rest on the
  // paging under test.
  const { mined, unmined } = await page.wallet.getTransactions(grpc().walletService!, 1, -1);
  return [...mined, ...unmined].filter((record) => record.isStake === isStake);
};

/**
 * Each kind has its own position and end. The loop ends only through `noMoreTransactions`, so it
 * must not be used while loading is stopped.
 */
const loadAll = async (isStake: boolean) => {
  const isAtEnd = () => (isStake ? grpc().getStakeTxsAux : grpc().getRegularTxsAux).noMoreTransactions;
  while (!isAtEnd()) await page.store.dispatch(getTransactions(isStake));
};

it("loads only a limited part at the start, and finds the overview's missing entries in older blocks", async () => {
  expect(grpc().regularTransactions.size).toBeLessThan(300);
  await eventually(() => expect(grpc().recentStakeTransactions.length).toBeGreaterThanOrEqual(RECENT_TX_COUNT));
  const recent = grpc().recentStakeTransactions;
  expect(heights(recent)).toEqual(heights(recent).toSorted((a, b) => b - a));
  const votes = recent.filter(({ txType }) => txType === "vote").map(({ ticketHash }) => ticketHash);
  // A voted ticket is listed only as its vote. A vote whose ticket was not found has its own hash
  // as `ticketHash`, so it would fail here too.
  expect(recent.filter(({ txHash }) => votes.includes(txHash))).toEqual([]);
});

it.each([DESC, ASC] as const)("loads the whole history page by page in the order %s", async (listDirection) => {
  const { dispatch } = page.store;
  dispatch(changeTransactionsFilter({ ...grpc().transactionsFilter, listDirection }));
  dispatch(changeTicketsFilter({ ...grpc().ticketsFilter, listDirection }));
  await loadAll(false);
  await loadAll(true);
  const sign = listDirection === DESC ? -1 : 1;
  for (const isStake of [false, true]) {
    const loaded = isStake ? grpc().stakeTransactions : grpc().regularTransactions;
    // Equal lists of hashes rule out both gaps and duplicates between pages; the order is checked
    // separately by height.
    expect(hashes(loaded)).toEqual(hashes(await held(isStake)));
    expect(heights(loaded)).toEqual(heights(loaded).toSorted((a, b) => sign * (a - b)));
  }
});

// Needs the ticket list that the previous test loaded in full.
it("a vote in the generated history returns more than its ticket spent", () => {
  const rewards = Array.from(grpc().stakeTransactions).flatMap(({ status, ticketReward }) =>
    status === "voted" ? [ticketReward ?? 0] : [],
  );
  // Without this check an empty list would pass, because `Math.min()` of nothing is Infinity.
  expect(rewards.length).toBeGreaterThan(0);
  expect(Math.min(...rewards)).toBeGreaterThan(0);
});

it("drops a page that was requested before the sort order changed", async () => {
  const { dispatch } = page.store;
  const sortBy = (listDirection: typeof ASC | typeof DESC) =>
    dispatch(changeTransactionsFilter({ ...grpc().transactionsFilter, listDirection }));
  sortBy(DESC);
  await dispatch(getTransactions(false));
  const loading = dispatch(getTransactions(false));
  sortBy(ASC);
  await loading;
  const first = heights(grpc().regularTransactions);
  expect(first.length).toBeGreaterThan(0);
  // Oldest first, the list starts at low heights; records left over from the newest-first pages
  // would raise the maximum.
  expect(Math.max(...first)).toBeLessThan(220);

  // restores the order while the next page loads: that page must not be added without the first one
  const again = dispatch(getTransactions(false));
  // The order is the same again when the page arrives, so comparing the directions before and
  // after would not reveal the change.
  sortBy(DESC);
  sortBy(ASC);
  await again;
  expect(heights(grpc().regularTransactions)).toEqual(first);
});

it("finds all transactions when the order was changed and restored while the first page was loading", async () => {
  const { dispatch } = page.store;
  const sortBy = (listDirection: typeof ASC | typeof DESC) =>
    dispatch(changeTransactionsFilter({ ...grpc().transactionsFilter, listDirection }));
  sortBy(DESC);
  await dispatch(getStartupTransactions());
  const newest = heights(grpc().regularTransactions).slice(0, 5);
  // This call continues after what the startup loaded. If its page were kept although the list was
  // restarted, the newest transactions would be missing.
  const loading = dispatch(getTransactions(false));
  sortBy(ASC);
  sortBy(DESC);
  await loading;
  expect(heights(grpc().regularTransactions).slice(0, 5)).toEqual(newest);
});

it("loads no tickets while the loading is stopped", async () => {
  const { dispatch } = page.store;
  // Restarts the list, which an earlier test left oldest first; the last transaction is therefore
  // null below unless something is loaded.
  dispatch(changeTicketsFilter({ ...grpc().ticketsFilter, listDirection: DESC }));
  dispatch(toggleGetTransactions());
  await dispatch(getTransactions(true));
  expect(grpc().getStakeTxsAux.lastTransaction).toBeNull();
  dispatch(toggleGetTransactions());
  await dispatch(getTransactions(true));
  expect(grpc().getStakeTxsAux.lastTransaction).not.toBeNull();
});

it("keeps a transaction in its block when it was mined while a page was loading", async () => {
  // Held calls stay open until the test answers them, which fixes the order: the list is read with
  // `a` unmined, then `a` arrives as mined, and only then can the page finish.
  const { call, asked } = heldCalls<unknown[], TransactionLists>();
  const streams = heldCalls<unknown[], void>();
  const { store } = openFakeWallet({
    getTransactions: call,
    streamTransactionMessages: streams.call,
    getServiceEndpoints: () => ({}) as never,
    getBalance: async () => testAccount(0, ""),
    getVSPTicketsByFeeStatus: async () => ({ ticketHashes: [] }),
  });
  const loading = store.dispatch(getTransactions(false));
  asked[0]!.answer({ mined: [], unmined: [testTransaction("a"), testTransaction("b")] });
  await eventually(() => expect(streams.asked).toHaveLength(1));
  await store.dispatch(newTransactionsReceived([testTransaction("a", 101)], []));
  streams.asked[0]!.answer();
  await loading;
  // The page was read with the older, unmined `a`; the result must have it once, at 101, beside
  // the unmined `b`.
  expect(heights(store.getState().grpc.regularTransactions)).toEqual([-1, 101]);
});

it("keeps the fee status of tickets when all transactions are reloaded, as after a rescan", async () => {
  const ticket = testTransaction("ticket", 50, { txType: "ticket", isStake: true, type: 1 });
  const { store } = openFakeWallet(
    {
      // Only a request that starts at block 100 finds the ticket; other ranges of the history are
      // empty.
      getTransactions: async (_service, start) => ({ mined: start === 100 ? [ticket] : [], unmined: [] }),
      getTicket: async () => ({ ticket, status: "live" }) as never,
      getServiceEndpoints: () => ({}) as never,
    },
    { vsp: { vspTickets: { 0: ["ticket"] } } },
  );
  await store.dispatch(getStartupTransactions());
  const { stakeTransactions, recentStakeTransactions } = store.getState().grpc;
  // The status 0 comes from the key in `vspTickets`, not from the daemon's record. It is falsy, so
  // a mere check for truth would lose it. Both lists must show it.
  expect([stakeTransactions.get("ticket")?.feeStatus, recentStakeTransactions[0]?.feeStatus]).toEqual([0, 0]);
});

it("knows that no live ticket follows once the ticket list was read so far, not the history", async () => {
  // Both lists start from the same place, 99,900 blocks below the current height, so only the kind
  // that is read can make the difference.
  const position = { noMoreTransactions: false, lastTransaction: { txHash: "deep", height: 100 } };
  const { store } = openFakeWallet(
    {
      getTransactions: async () => ({ mined: [], unmined: [] }),
      streamTransactionMessages: async () => {},
      getServiceEndpoints: () => ({}) as never,
    },
    { grpc: { currentBlockHeight: 100_000, getRegularTxsAux: position, getStakeTxsAux: position } },
  );
  const isSaid = () => store.getState().grpc.noMoreLiveTickets;
  await store.dispatch(getTransactions(false));
  expect(isSaid()).toBeUndefined();
  await store.dispatch(getTransactions(true));
  expect(isSaid()).toBe(true);
  // Oldest first, live tickets may still follow towards the end, so the earlier finding no longer
  // holds.
  store.dispatch(changeTicketsFilter({ ...store.getState().grpc.ticketsFilter, listDirection: ASC }));
  expect(isSaid()).toBeUndefined();
});
