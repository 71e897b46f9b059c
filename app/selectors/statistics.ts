/** The data of the charts, with amounts in the display unit, and the sums beside them. */
import type { DailyBalancePoint } from "#app/reducers/statistics.ts";
import type { State } from "#app/store/index.ts";
import { createSelector } from "./createSelector.ts";
import { field } from "./field.ts";
import { createSelectorEager } from "./fp.ts";
import { unitDivisor } from "./settings.ts";

/**
 * Must be ordered from oldest to newest: totalValueOfLiveTickets takes the last entry as the
 * current one.
 */
export const dailyBalancesStats = field("statistics", "dailyBalances");
/**
 * Separate from dailyBalances and read here only for the rewards, which take its last entries as
 * the newest.
 */
export const fullDailyBalancesStats = field("statistics", "fullDailyBalances");
export const ticketDataHeatmap = field("statistics", "ticketDataHeatmap");
export const voteTimeStats = field("statistics", "voteTime");
export const getMyTicketsStatsRequest = field("statistics", "getMyTicketsStatsRequest");
export const exportingData = field("control", "exportingData");

type Series = DailyBalancePoint["series"];

/** One chart point per day. */
const chart = <Point extends object>(
  days: (state: State) => DailyBalancePoint[],
  point: (series: Series, inUnit: (atoms: number) => number) => Point,
) =>
  createSelector([days, unitDivisor], (all, divisor) =>
    all.map(({ time, series }) => ({ time, ...point(series, (atoms) => atoms / divisor) })),
  );

/**
 * Adds up in atoms before dividing, so one division is made per sum.
 */
export const spendableAndLockedBalance = chart(dailyBalancesStats, (day, inUnit) => ({
  available: inUnit(day.spendable),
  locked: inUnit(day.locked + day.immature + day.immatureNonWallet),
}));
export const sentAndReceivedTransactions = chart(dailyBalancesStats, (day, inUnit) => ({
  sent: inUnit(day.sent),
  received: inUnit(day.received),
}));
/**
 * The locked amount already contains the immature one, so stacking or adding the two would count
 * immature tickets twice.
 */
export const ticketDataChart = chart(dailyBalancesStats, (day, inUnit) => ({
  voted: inUnit(day.voted),
  revoked: inUnit(day.revoked),
  ticket: inUnit(day.ticket),
  locked: inUnit(day.locked + day.immature),
  immature: inUnit(day.immature),
}));

const REWARD_DAYS = 15;
/**
 * Cuts the list before the chart is built, so older days are not converted. With fewer than
 * fifteen days, slice returns them all.
 */
const rewardDays = createSelector([fullDailyBalancesStats], (days) => days.slice(-REWARD_DAYS));
/**
 * The two Perc values are fractions, not percentages: 1 coin of rewards on a stake of 20 gives
 * 0.05. They divide atoms by atoms and so do not depend on the display unit. A total of 0 is
 * replaced by 1 to avoid dividing by zero.
 */
export const stakeRewardsStats = chart(rewardDays, ({ stakeRewards, stakeFees, totalStake }, inUnit) => ({
  stakeRewards: inUnit(stakeRewards),
  stakeFees: inUnit(stakeFees),
  totalStake: inUnit(totalStake),
  stakeRewardPerc: stakeRewards / (totalStake || 1),
  stakeFeesPerc: stakeFees / (totalStake || 1),
}));

// in atoms
const sum = (amount: "sent" | "received") =>
  createSelectorEager([dailyBalancesStats], (days) => days.reduce((total, { series }) => total + series[amount], 0));
export const balanceSent = sum("sent");
export const balanceReceived = sum("received");
/**
 * Reads the newest day only, in atoms, and without the immature amount that the charts add to
 * locked. An empty list gives 0.
 */
export const totalValueOfLiveTickets = (state: State) => dailyBalancesStats(state).at(-1)?.series.locked ?? 0;

/** The number of tickets that voted after each number of days, which is the list's index. */
const voteCounts = createSelector([voteTimeStats], (stats) => stats?.data.map(({ series }) => series.count) ?? []);
/**
 * Zero when no statistics are loaded or nobody has voted; averageVoteTime tests for that before it
 * divides.
 */
const votes = createSelectorEager([voteCounts], (counts) => counts.reduce((total, count) => total + count, 0));

// in days
export const averageVoteTime = createSelectorEager([voteCounts, votes], (counts, all) =>
  all ? counts.reduce((total, count, days) => total + count * days, 0) / all : 0,
);

/** The number of days after which this share of the votes was cast. */
const votedWithin = (percent: number) =>
  createSelectorEager([voteCounts, votes], (counts, all) => {
    let days = 0;
    // The body advances the day first, then the update adds that day's count, so cast covers day 0
    // up to and including days. Comparing cast * 100 with percent * all keeps to whole numbers.
    // The loop ends because percent is at most 100 and cast finally reaches all; without votes, 0
    // < 0 stops it at day 0.
    for (let cast = counts[0] ?? 0; cast * 100 < percent * all; cast += counts[days] ?? 0) days++;
    return days;
  });
/**
 * Takes the lower of two middle votes and never averages them: counts 1, 1 give day 0, not 0.5.
 */
export const medianVoteTime = votedWithin(50);
export const ninetyFifthPercentileVoteTime = votedWithin(95);
