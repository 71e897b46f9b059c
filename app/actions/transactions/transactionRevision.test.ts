/*
 * Runs the revision commands against a fake wallet whose best block is 99, and checks which
 * records are left in the store. Each test seeds the lists under `grpc`, adjusts the daemon's
 * answers where needed, dispatches one command and reads the state back. A record is kept,
 * reloaded or dropped by comparing its height and block hash with what the fake daemon returns, so
 * the seeded heights decide each outcome.
 */
import { expect, it, vi } from "vitest";
import { TransactionIndex } from "#app/reducers/core/TransactionIndex.ts";
import type {
  NormalizedRegularTransaction,
  NormalizedStakeTransaction,
} from "#app/reducers/grpc/normalizedTransactions.ts";
import { eventually } from "#test/eventually.ts";
import { openFakeWallet, testTransaction } from "#test/page/fakeWallet.ts";
import { reviseMaturedTickets, reviseTransactions } from "./transactionRevision.ts";

vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

const regular = (txHash: string, height: number) => ({ txHash, height }) as NormalizedRegularTransaction;

/**
 * Opens a wallet after block 100 was removed from the chain. `unmined` are the block's transactions that are
 * unconfirmed again; the others are gone.
 */
const openWallet = (state: object, unmined = [testTransaction("unmined")]) =>
  openFakeWallet(
    {
      getServiceEndpoints: () => ({}) as never,
      // `revise` asks twice: with a start of -1 for the unconfirmed transactions, then from the
      // given height for the mined ones. The second answer is empty, so no block replaces the
      // removed one.
      getTransactions: async (_service, start) => (start === -1 ? { mined: [], unmined } : { mined: [], unmined: [] }),
      // The best block lies below the revised height 100, so the second request covers 100 to
      // max(100, 99), which is 100.
      bestBlock: async () => ({ height: 99, hash: "" }),
      getTicket: async () => ({ ticket: {}, status: "live" }) as never,
      getStakeInfo: async () => ({ live: 1, voted: 0, totalSubsidy: 0 }) as never,
    },
    { grpc: state },
  );

// "gone" is in neither answer and is dropped. "moved" is now unconfirmed, so its height differs
// from 100 and it is reloaded. "old" isn't in the answers either, but at 99 it is below the
// revised height and is left alone.
it("updates every transaction of a removed block: to its new block, to unconfirmed, or to gone", async () => {
  const all = [regular("gone", 100), regular("moved", 100), regular("old", 99)];
  const { store } = openWallet(
    { regularTransactions: TransactionIndex.empty().with(all), recentRegularTransactions: [...all] },
    [testTransaction("moved")],
  );
  await store.dispatch(reviseTransactions(100));
  const { regularTransactions, recentRegularTransactions, unminedTransactions } = store.getState().grpc;
  for (const list of [regularTransactions, recentRegularTransactions]) {
    expect(Array.from(list, ({ txHash, height }) => `${txHash} ${height}`)).toEqual(["moved -1", "old 99"]);
  }
  expect(unminedTransactions.map(({ txHash }) => txHash)).toEqual(["moved"]);
});

// Height 99 is the same before and after, so only the block hash, "0a" against "0b", shows that
// the record must be reloaded.
it("links to the block that replaced the removed one at the same height", async () => {
  const known = { ...regular("again", 99), blockHash: "0a" };
  const { store, answers } = openWallet({ regularTransactions: TransactionIndex.empty().with([known]) });
  const again = testTransaction("again", 99, { blockHash: Uint8Array.of(0x0b) });
  answers.getTransactions = async (_service, start) => ({ mined: start === -1 ? [] : [again], unmined: [] });
  await store.dispatch(reviseTransactions(99));
  expect(store.getState().grpc.regularTransactions.get("again")).toMatchObject({ height: 99, blockHash: "0b" });
});

// The ticket at 50 is below the revised height and is not compared itself. It is found because its
// `spenderHash` names the vote that is gone, and is then rebuilt from `ticketTx` and its own block
// hash, which is why "0a" stays.
it("shows a ticket as live again, without a reward, when its vote is gone", async () => {
  const ticketTx = testTransaction("ticket", 50, { txType: "ticket", isStake: true, type: 1 });
  const both = [ticketTx, testTransaction("vote", 100)].map(
    ({ txHash, height }) =>
      ({
        txHash,
        height,
        blockHash: "0a",
        ticketTx,
        spenderHash: "vote",
        status: "voted",
      }) as unknown as NormalizedStakeTransaction,
  );
  const { store } = openWallet({
    stakeTransactions: TransactionIndex.empty().with(both),
    getStakeInfoResponse: { live: 0, voted: 1, totalSubsidy: 120 },
  });
  await store.dispatch(reviseTransactions(100));
  const shown = Array.from(store.getState().grpc.stakeTransactions, ({ txHash, height, blockHash, status }) =>
    [txHash, height, blockHash, status].join(" "),
  );
  expect(shown).toEqual(["ticket 50 0a live"]);
  // The stake info is requested in the background, so it may arrive after the command has
  // resolved.
  await eventually(() =>
    expect(store.getState().grpc.getStakeInfoResponse).toMatchObject({ voted: 0, totalSubsidy: 0 }),
  );
});

// At height 400, a ticket is reloaded if its height is at most 400 minus `TicketMaturity`. The
// expected result holds for a maturity above 100 and up to 350 blocks: 50 qualifies, 300 does not.
it("shows a ticket as live once it has enough confirmations", async () => {
  const immature = [50, 300].map((height) => {
    const ticketTx = testTransaction(`from ${height}`, height, { txType: "ticket", isStake: true, type: 1 });
    return { txHash: ticketTx.txHash, height, ticketTx, status: "immature" } as unknown as NormalizedStakeTransaction;
  });
  const { store } = openWallet({
    currentBlockHeight: 400,
    stakeTransactions: TransactionIndex.empty().with(immature),
  });
  await store.dispatch(reviseMaturedTickets());
  const shown = Array.from(store.getState().grpc.stakeTransactions, ({ txHash, status }) => `${txHash} ${status}`);
  expect(shown).toEqual(["from 300 immature", "from 50 live"]);
});
