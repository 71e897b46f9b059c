/*
 * Checks the selectors for tickets, for the transaction being sent, for message signing and for
 * rescans. Each test puts only the fields it needs into a state made by testState and reads the
 * results through the index module. The ticket tests fill a real TransactionIndex, so the search
 * by pages runs as it does in the application.
 */
import { expect, it } from "vitest";
import type { TicketStatus } from "#app/constants/records.ts";
import { TransactionIndex } from "#app/reducers/core/TransactionIndex.ts";
import type { NormalizedStakeTransaction } from "#app/reducers/grpc/normalizedTransactions.ts";
import { testState } from "#test/page/testState.ts";
import * as selectors from "./index.ts";

/**
 * The cast allows a ticket with only the fields these tests need; a selector that reads another
 * one would find undefined.
 */
const ticket = (txHash: string, status: TicketStatus, leaveTimestamp: number | null, height = 1) =>
  ({ txHash, status, leaveTimestamp, height, enterTimestamp: 0 }) as NormalizedStakeTransaction;

it("finds the last ticket that voted, and the later one of two at the same time", () => {
  const empty = TransactionIndex.empty<NormalizedStakeTransaction>("asc");
  const of = (stakeTransactions: typeof empty) => testState({ grpc: { stakeTransactions } });
  expect([selectors.hasTickets(of(empty)), selectors.lastVotedTicket(of(empty))]).toEqual([false, undefined]);

  // Tickets b and c left at the same time, 300, so the later one in the list has to win.
  const voted = [ticket("a", "voted", 100), ticket("b", "voted", 300), ticket("c", "voted", 300)];
  // The live ticket has the latest time, 500, and must still be passed over because of its status.
  const some = of(empty.with([...voted, ticket("d", "live", 500)]));
  expect(selectors.hasTickets(some)).toBe(true);
  expect(selectors.lastVotedTicket(some)?.txHash).toBe("c");

  // Odd entries voted and times rise with the index, so the last voted ticket is 999.
  const many = Array.from({ length: 1000 }, (_, at) => ticket(`${at}`, at % 2 ? "voted" : "live", at, at + 1));
  expect(selectors.lastVotedTicket(of(empty.with(many)))?.txHash).toBe("999");
});

it("adds the fee to the amount sent, and returns nothing without a transaction", () => {
  const constructed = testState({
    control: {
      constructTxResponse: {
        unsignedTransaction: "00",
        totalPreviousOutputAmount: 1_000_000,
        totalOutputAmount: 990_000,
        totalAmount: 500_000,
        estimatedSignedSize: 250,
        changeIndex: 1,
      },
    },
  });
  // The amount spent is 1,000,000 - 990,000 + 500,000 = 510,000, where the difference of inputs
  // and outputs is the fee, 10,000. The estimated fee comes from the size of 250 instead, so the
  // two figures need not agree.
  expect([selectors.totalSpent(constructed), selectors.estimatedFee(constructed)]).toEqual([510_000, 2_500]);
  const none = testState();
  expect([selectors.totalSpent(none), selectors.estimatedFee(none), selectors.unsignedTransaction(none)]).toEqual([
    0,
    0,
    undefined,
  ]);
});

it.each([
  { isWatchingOnly: true, enabled: true, isDisabled: false },
  { isWatchingOnly: true, enabled: false, isDisabled: true },
  { isWatchingOnly: false, enabled: false, isDisabled: false },
])(
  "whether messages can be signed: watching only $isWatchingOnly, Trezor $enabled",
  ({ isWatchingOnly, enabled, isDisabled }) => {
    const state = testState({ walletLoader: { isWatchingOnly }, trezor: { enabled } });
    expect(selectors.isSignMessageDisabled(state)).toBe(isDisabled);
    // True only in the last row, since either a watching-only wallet or a Trezor turns it off.
    expect(selectors.lnEnabled(state)).toBe(!isWatchingOnly && !enabled);
  },
);

// 1000 of 3000 is rounded to 33.33 and 2000 of 3000 to 66.67. The result is text with two
// decimals, and a height of 0 must give 0.00, although 0 / 0 is NaN.
it.each([
  { rescannedThrough: undefined, height: 3000, percent: "0.00" },
  { rescannedThrough: 1000, height: 3000, percent: "33.33" },
  { rescannedThrough: 2000, height: 3000, percent: "66.67" },
  { rescannedThrough: 3000, height: 3000, percent: "100.00" },
  { rescannedThrough: undefined, height: 0, percent: "0.00" },
])("a rescan up to block $rescannedThrough of $height is at $percent", ({ rescannedThrough, height, percent }) => {
  // Without a rescannedThrough the whole response is undefined, which counts as block 0.
  const state = testState({
    control: { rescanResponse: rescannedThrough === undefined ? undefined : { rescannedThrough } },
    grpc: { currentBlockHeight: height },
  });
  expect(selectors.rescanPercentFinished(state)).toBe(percent);
});
