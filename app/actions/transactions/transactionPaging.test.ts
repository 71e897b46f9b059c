/** A wallet with a long history, filled before it was created: what is loaded at its start, and page by page afterwards. */
import { afterAll, beforeAll, expect, it, vi } from "vitest";
import { ASC, DESC, RECENT_TX_COUNT } from "#app/constants/quelmont.ts";
import type { TransactionLists } from "#app/constants/records.ts";
import { eventually } from "#test/eventually.ts";
import { createHome, type Home, type Launched, launch } from "#test/page/application.ts";
import { heldCalls, openFakeWallet, testAccount, testTransaction } from "#test/page/fakeWallet.ts";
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

const SEED = "6b".repeat(32);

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

const grpc = () => page.store.getState().grpc;
const heights = (records: Iterable<{ height: number }>) => Array.from(records, ({ height }) => height);
const hashes = (records: Iterable<{ txHash: string | null }>) => Array.from(records, ({ txHash }) => txHash).sort();

/** The daemon's own list. */
const held = async (isStake: boolean) => {
  const { mined, unmined } = await page.wallet.getTransactions(grpc().walletService!, 1, -1);
  return [...mined, ...unmined].filter((record) => record.isStake === isStake);
};

const loadAll = async (isStake: boolean) => {
  const isAtEnd = () => (isStake ? grpc().getStakeTxsAux : grpc().getRegularTxsAux).noMoreTransactions;
  while (!isAtEnd()) await page.store.dispatch(getTransactions(isStake));
};

it("reads only so far at the start, and finds what the overview lacks behind it", async () => {
  expect(grpc().regularTransactions.size).toBeLessThan(300);
  await eventually(() => expect(grpc().recentStakeTransactions.length).toBeGreaterThanOrEqual(RECENT_TX_COUNT));
  const recent = grpc().recentStakeTransactions;
  expect(heights(recent)).toEqual(heights(recent).toSorted((a, b) => b - a));
  const votes = recent.filter(({ txType }) => txType === "vote").map(({ ticketHash }) => ticketHash);
  expect(recent.filter(({ txHash }) => votes.includes(txHash))).toEqual([]);
});

it.each([DESC, ASC] as const)("pages through the whole history in the order %s", async (listDirection) => {
  const { dispatch } = page.store;
  dispatch(changeTransactionsFilter({ ...grpc().transactionsFilter, listDirection }));
  dispatch(changeTicketsFilter({ ...grpc().ticketsFilter, listDirection }));
  await loadAll(false);
  await loadAll(true);
  const sign = listDirection === DESC ? -1 : 1;
  for (const isStake of [false, true]) {
    const loaded = isStake ? grpc().stakeTransactions : grpc().regularTransactions;
    expect(hashes(loaded)).toEqual(hashes(await held(isStake)));
    expect(heights(loaded)).toEqual(heights(loaded).toSorted((a, b) => sign * (a - b)));
  }
});

it("a vote in the invented history brings more than its ticket took", () => {
  const rewards = Array.from(grpc().stakeTransactions).flatMap(({ status, ticketReward }) =>
    status === "voted" ? [ticketReward ?? 0] : [],
  );
  expect(rewards.length).toBeGreaterThan(0);
  expect(Math.min(...rewards)).toBeGreaterThan(0);
});

it("drops a page that was asked for in the order that the list had before", async () => {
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
  expect(Math.max(...first)).toBeLessThan(220);

  // back again while the next one loads: the page behind the first must not come without it
  const again = dispatch(getTransactions(false));
  sortBy(DESC);
  sortBy(ASC);
  await again;
  expect(heights(grpc().regularTransactions)).toEqual(first);
});

it("finds all transactions when the order was changed there and back while the first page was read", async () => {
  const { dispatch } = page.store;
  const sortBy = (listDirection: typeof ASC | typeof DESC) =>
    dispatch(changeTransactionsFilter({ ...grpc().transactionsFilter, listDirection }));
  sortBy(DESC);
  await dispatch(getStartupTransactions());
  const newest = heights(grpc().regularTransactions).slice(0, 5);
  const loading = dispatch(getTransactions(false));
  sortBy(ASC);
  sortBy(DESC);
  await loading;
  expect(heights(grpc().regularTransactions).slice(0, 5)).toEqual(newest);
});

it("loads no tickets while their loading is stopped", async () => {
  const { dispatch } = page.store;
  dispatch(changeTicketsFilter({ ...grpc().ticketsFilter, listDirection: DESC }));
  dispatch(toggleGetTransactions());
  await dispatch(getTransactions(true));
  expect(grpc().getStakeTxsAux.lastTransaction).toBeNull();
  dispatch(toggleGetTransactions());
  await dispatch(getTransactions(true));
  expect(grpc().getStakeTxsAux.lastTransaction).not.toBeNull();
});

it("does not take a transaction out of its block that got into one while a page was read", async () => {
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
  expect(heights(store.getState().grpc.regularTransactions)).toEqual([-1, 101]);
});

it("still knows the fees of tickets when everything is loaded anew, as after a rescan", async () => {
  const ticket = testTransaction("ticket", 50, { txType: "ticket", isStake: true, type: 1 });
  const { store } = openFakeWallet(
    {
      getTransactions: async (_service, start) => ({ mined: start === 100 ? [ticket] : [], unmined: [] }),
      getTicket: async () => ({ ticket, status: "live" }) as never,
      getServiceEndpoints: () => ({}) as never,
    },
    { vsp: { vspTickets: { 0: ["ticket"] } } },
  );
  await store.dispatch(getStartupTransactions());
  const { stakeTransactions, recentStakeTransactions } = store.getState().grpc;
  expect([stakeTransactions.get("ticket")?.feeStatus, recentStakeTransactions[0]?.feeStatus]).toEqual([0, 0]);
});
