/*
 * Checks the statistics selectors against small hand-made states. Each test builds a state with
 * testState, calls the selectors through the index module as the application would, and compares
 * the results with figures that can be worked out by hand. Charts are expected in the display unit
 * and sums in atoms, so the amounts are chosen to tell the two apart.
 */
import { expect, it } from "vitest";
import { ATOMS } from "#app/constants/quelmont.ts";
import { slices } from "#app/reducers/index.ts";
import type { DailyBalancePoint } from "#app/reducers/statistics.ts";
import { testState } from "#test/page/testState.ts";
import * as selectors from "./index.ts";

const amounts = {
  spendable: 0,
  immature: 0,
  locked: 0,
  immatureNonWallet: 0,
  lockedNonWallet: 0,
  total: 0,
  stakeRewards: 0,
  stakeFees: 0,
  totalStake: 0,
  sent: 0,
  received: 0,
  voted: 0,
  revoked: 0,
  ticket: 0,
};
const day = (date: number, series: Partial<typeof amounts>): DailyBalancePoint => ({
  time: new Date(2026, 0, date),
  series: { ...amounts, ...series },
});
const coins = 100_000_000;

it("shows balances in the display unit and sums them in atoms", () => {
  const dailyBalances = [
    day(1, { spendable: 3 * coins, locked: coins, immature: coins, immatureNonWallet: coins, sent: 5, received: 7 }),
    day(2, { locked: 2 * coins, received: 1 }),
  ];
  const inCoins = testState({ statistics: { dailyBalances } });
  // Day 1 has one coin each of locked, immature and immatureNonWallet, which add up to the 3
  // locked coins.
  expect(selectors.spendableAndLockedBalance(inCoins)[0]).toEqual({
    time: dailyBalances[0]!.time,
    available: 3,
    locked: 3,
  });
  // Here immatureNonWallet is left out, so the same day gives 1 + 1 = 2 locked coins.
  expect(selectors.ticketDataChart(inCoins)[0]).toMatchObject({ locked: 2, immature: 1 });
  expect([selectors.balanceSent(inCoins), selectors.balanceReceived(inCoins)]).toEqual([5, 8]);
  // Taken from day 2 alone, the last in the list, and not divided by the unit.
  expect(selectors.totalValueOfLiveTickets(inCoins)).toBe(2 * coins);

  const currentSettings = { ...slices.settings.initial.currentSettings, currencyDisplay: ATOMS } as const;
  const inAtoms = testState({ statistics: { dailyBalances }, settings: { currentSettings } });
  expect(selectors.sentAndReceivedTransactions(inAtoms)[0]).toMatchObject({ sent: 5, received: 7 });

  const none = testState();
  expect([selectors.ticketDataChart(none), selectors.totalValueOfLiveTickets(none)]).toEqual([[], 0]);
});

// For counts 0, 2, 1, 1 there are 4 votes: the mean is (2 * 1 + 1 * 2 + 1 * 3) / 4 = 1.75. Two
// votes, half of them, are in by day 1, but 95% is reached only with the fourth, on day 3.
it.each([
  { counts: [0, 2, 1, 1], mean: 1.75, median: 1, most: 3 },
  { counts: [4], mean: 0, median: 0, most: 0 },
  { counts: [0, 0], mean: 0, median: 0, most: 0 },
  { counts: undefined, mean: 0, median: 0, most: 0 },
])(
  "calculates the mean, median and 95th percentile of the days until a vote: $counts",
  ({ counts, mean, median, most }) => {
    const voteTime = counts && {
      series: [],
      data: counts.map((count, daysToVote) => ({ series: { daysToVote, count } })),
    };
    const state = testState({ statistics: { voteTime } });
    expect([
      selectors.averageVoteTime(state),
      selectors.medianVoteTime(state),
      selectors.ninetyFifthPercentileVoteTime(state),
    ]).toEqual([mean, median, most]);
  },
);

it("shows the rewards of the newest fifteen days, also without any tickets", () => {
  // The entry at index 19 is 20 January; the other days keep a totalStake of 0, which must give a
  // share of 0 and not NaN.
  const fullDailyBalances = Array.from({ length: 20 }, (_, at) =>
    day(at + 1, at === 19 ? { stakeRewards: coins, stakeFees: coins / 2, totalStake: 20 * coins } : {}),
  );
  const rewards = selectors.stakeRewardsStats(testState({ statistics: { fullDailyBalances } }));
  expect(rewards).toHaveLength(15);
  // Of 20 days the last fifteen start at index 5, which is 6 January.
  expect(rewards[0]).toMatchObject({ time: new Date(2026, 0, 6), stakeRewardPerc: 0 });
  expect(rewards[14]).toMatchObject({ stakeRewards: 1, totalStake: 20, stakeRewardPerc: 0.05, stakeFeesPerc: 0.025 });
});
