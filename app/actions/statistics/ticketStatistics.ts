/*
 * Turns the wallet's ticket history into the time that votes took and into a heat map of ticket
 * events by day. The vote times are a calculation that reports points through callbacks, and are
 * collected together with the daily balances for one result. The heat map doesn't use callbacks of
 * that kind: unmined and then mined transactions are added to one shared map of days, from which
 * the last days are read. Both commands announce an attempt and then a success or failure, but
 * pass on the error of a closed wallet without reporting a failure.
 */
import { COINBASE, REGULAR, REVOCATION, TICKET, VOTE, VOTED } from "#app/constants/quelmont.ts";
import type { TransactionRecord } from "#app/constants/records.ts";
import type { ChainParams } from "#app/constants/tavrel.ts";
import { endOfDay } from "#app/helpers/dateFormat.ts";
import type { DailyBalancePoint, TicketHeatmapDay, VoteTimeBucket } from "#app/reducers/statistics.ts";
import { chainParams, tsDate } from "#app/selectors/index.ts";
import { type Command, WalletClosed } from "#app/store/index.ts";
import { eachMinedTicket } from "../staking/minedTickets.ts";
import { eachMinedSince, unminedAsNewest } from "../transactions/minedTransactions.ts";
import { dailyBalancesStats, endOfDayBefore } from "./dailyBalances.ts";
import { calculation, generateStat } from "./statCalculation.ts";

const SECONDS_PER_DAY = 86_400;

/** The number of tickets that voted this many days after their purchase. */
export const voteTimeStats = calculation<object, VoteTimeBucket>(
  ({ startFunction, progressFunction }) =>
    async (dispatch, getState) => {
      startFunction({ series: [{ name: "daysToVote" }, { name: "count" }], noTimestamp: true });
      const { TicketExpiry, TicketMaturity, TargetTimePerBlock } = chainParams(getState());
      // The longest usual wait, rounded up, plus one for day 0. If expiry and maturity were 1000
      // blocks of 300 seconds, 3.47 days would give 5 entries, for days 0 to 4.
      const days = Math.ceil(((TicketExpiry + TicketMaturity) * TargetTimePerBlock) / SECONDS_PER_DAY) + 1;
      const counts = Array<number>(days).fill(0);
      await dispatch(
        eachMinedTicket(({ status, ticket, spender }) => {
          if (status !== VOTED) return;
          // Counts full days: 90,000 seconds are day 1. Block times can run backwards, and a
          // negative difference counts as day 0.
          const day = Math.max(0, Math.floor((spender.timestamp - ticket.timestamp) / SECONDS_PER_DAY));
          // slow blocks can delay a vote beyond the last of these days
          while (counts.length <= day) counts.push(0);
          counts[day] = (counts[day] ?? 0) + 1;
        }),
      );
      // Points follow only after all tickets are counted, and include the days without votes.
      for (const [daysToVote, count] of counts.entries()) progressFunction(undefined, { daysToVote, count });
    },
);

/** For the staking statistics: the waiting times of votes, and the daily balances. */
export const getMyTicketsStats = (): Command => async (dispatch) => {
  dispatch({ type: "GETMYTICKETSSTATS_ATTEMPT" });
  try {
    // Both run at the same time, and if either fails, there is no result at all.
    const [voteTime, dailyBalances] = await Promise.all([
      dispatch(generateStat({ calcFunction: voteTimeStats })),
      dispatch(generateStat({ calcFunction: dailyBalancesStats })),
    ]);
    // The cast holds because `dailyBalancesStats` passes a date with every point, although the
    // general type allows none.
    const days = dailyBalances.data as DailyBalancePoint[];
    dispatch({ type: "GETMYTICKETSSTATS_SUCCESS", voteTime, dailyBalances: { ...dailyBalances, data: days } });
  } catch (error) {
    if (error instanceof WalletClosed) throw error;
    console.error("getMyTicketsStats errored", error);
    dispatch({ type: "GETMYTICKETSSTATS_FAILED", error });
  }
};

export type TicketCounts = Required<Pick<TicketHeatmapDay, "live" | "maturing" | "vote" | "revoke">>;

/**
 * A type listed as undefined is known but not counted, whereas one that is absent here is an
 * error.
 */
const COUNTED: Record<string, keyof TicketCounts | undefined> = {
  [TICKET]: "maturing",
  [VOTE]: "vote",
  [REVOCATION]: "revoke",
  [REGULAR]: undefined,
  [COINBASE]: undefined,
};

/** Keyed by the end of the day in milliseconds. */
type CountedDays = Map<number, TicketCounts>;

/** Adds the transactions to their days. The day on which a ticket became live is calculated from its purchase. */
export const countTicketsBackwards = (
  records: readonly TransactionRecord[],
  { TicketMaturity, TargetTimePerBlock }: ChainParams,
  toDate: (seconds: number) => Date,
  days: CountedDays = new Map(),
): CountedDays => {
  const count = (timestamp: number, kind: keyof TicketCounts) => {
    // The key must be the exact end of the day in the chosen time zone, since the heat map looks
    // its days up by the same value.
    const day = endOfDay(toDate(timestamp)).getTime();
    const counts = days.get(day) ?? { live: 0, maturing: 0, vote: 0, revoke: 0 };
    counts[kind] += 1;
    days.set(day, counts);
  };
  for (const { txType = "", timestamp } of records) {
    if (!(txType in COUNTED)) throw new Error(`Unknown tx type: ${txType}`);
    const kind = COUNTED[txType];
    if (kind) count(timestamp, kind);
    // A purchase counts twice. With a maturity of 16 blocks of 120 seconds, a ticket bought at
    // 23:45 is maturing that day and live the next, at 00:17.
    if (kind === "maturing") count(timestamp + TicketMaturity * TargetTimePerBlock, "live");
  }
  return days;
};

const HEATMAP_DAYS = 182;

/** For the heat map: the ticket events on each of the last days. */
export const getTicketsHeatmapStats = (): Command => async (dispatch, getState) => {
  dispatch({ type: "GETTICKETSHEATMAPSTATS_ATTEMPT" });
  try {
    const [params, toDate] = [chainParams(getState()), tsDate(getState())];
    const counts = countTicketsBackwards(await dispatch(unminedAsNewest()), params, toDate);
    // Passes the map that already holds the unmined transactions, so each batch adds to the same
    // days.
    const count = (mined: TransactionRecord[]) => countTicketsBackwards(mined, params, toDate, counts);
    // Starts at the end of the day before the first one shown, so that the first day is complete.
    await dispatch(eachMinedSince(endOfDayBefore(getState(), HEATMAP_DAYS), count));
    const ticketDataHeatmap = Array.from({ length: HEATMAP_DAYS }, (_, i): TicketHeatmapDay => {
      // Runs from 181 days ago, for the first entry, to today, for the last.
      const date = endOfDayBefore(getState(), HEATMAP_DAYS - 1 - i);
      const day = counts.get(date.getTime());
      // Days without events have no single counts, only a total of 0.
      return day ? { date, ...day, count: day.live + day.maturing + day.vote + day.revoke } : { date, count: 0 };
    });
    dispatch({ type: "GETTICKETSHEATMAPSTATS_SUCCESS", ticketDataHeatmap });
  } catch (error) {
    if (error instanceof WalletClosed) throw error;
    console.error("getTicketsHeatmapStats errored", error);
    dispatch({ type: "GETTICKETSHEATMAPSTATS_FAILED", error });
  }
};
