/** Statistics of the wallet's history: daily balances, vote times and the heat map of tickets. */
import {
  type Bare,
  type Failure,
  none,
  type Requests,
  type Rules,
  request,
  type StateOf,
  slice,
} from "./core/slice.ts";

/** The fields of a statistic and their formats: amounts in atoms, dates, or plain values without a type. */
export type StatSeries = { name: string; type?: "VALUE_TYPE_ATOMAMOUNT" | "VALUE_TYPE_DATETIME" };
export type StatPoint<Values = Record<string, unknown>> = { time?: Date; series: Values };
export type StatResult<Values = Record<string, unknown>> = { series: StatSeries[]; data: StatPoint<Values>[] };

export type BalanceSeries = {
  spendable: number;
  immature: number;
  locked: number;
  immatureNonWallet: number;
  lockedNonWallet: number;
  total: number;
  stakeRewards: number;
  stakeFees: number;
  totalStake: number;
};

/** The balances at the end of a day, and the amounts moved during it. */
export type DailyBalancePoint = {
  time: Date;
  series: BalanceSeries & {
    sent: number;
    received: number;
    voted: number;
    revoked: number;
    ticket: number;
    delta?: unknown;
  };
};

/** The number of tickets that voted this many days after their purchase. */
export type VoteTimeBucket = { daysToVote: number; count: number };

/** A day without events has only `date` and `count`. */
export type TicketHeatmapDay = {
  date: Date;
  count: number;
  live?: number;
  maturing?: number;
  vote?: number;
  revoke?: number;
};

const fields = {
  application: {},
  wallet: {
    /** of the last 15 days, oldest first */
    dailyBalances: [] as DailyBalancePoint[],
    getStartupStatsAttempt: false,
    startupStatsEndCalcTime: new Date(0),
    startupStatsCalcSeconds: none<number>(),
    voteTime: none<StatResult<VoteTimeBucket>>(),
    fullDailyBalances: [] as DailyBalancePoint[],
    getMyTicketsStatsRequest: false,
    getTicketHeatmapStatsAttempt: false,
    /** undefined after a failed calculation */
    ticketDataHeatmap: [] as TicketHeatmapDay[] | undefined,
  },
};

export type StatisticsState = StateOf<typeof fields>;

export type StatisticsPayloads = Requests<"GETTICKETSHEATMAPSTATS", { ticketDataHeatmap: TicketHeatmapDay[] }> & {
  /** another day has begun, or the days begin at another time: in another time zone, or after the clock was set */
  DAYS_CHANGED: Bare;
  GETSTARTUPSTATS_ATTEMPT: Bare;
  GETSTARTUPSTATS_FAILED: Failure;
  GETSTARTUPSTATS_SUCCESS: {
    dailyBalances: DailyBalancePoint[];
    startupStatsCalcSeconds: number;
    startupStatsEndCalcTime: Date;
  };
  GETMYTICKETSSTATS_ATTEMPT: Bare;
  GETMYTICKETSSTATS_SUCCESS: {
    voteTime: StatResult<VoteTimeBucket>;
    dailyBalances: { series: StatSeries[]; data: DailyBalancePoint[] };
  };
  GETMYTICKETSSTATS_FAILED: Failure;
};

export const statistics = slice(fields, {
  DAYS_CHANGED: { voteTime: undefined, fullDailyBalances: [], ticketDataHeatmap: [] },
  GETSTARTUPSTATS_ATTEMPT: { getStartupStatsAttempt: true },
  GETSTARTUPSTATS_FAILED: { getStartupStatsAttempt: false },
  GETSTARTUPSTATS_SUCCESS: ({ dailyBalances, startupStatsCalcSeconds, startupStatsEndCalcTime }) => ({
    dailyBalances,
    getStartupStatsAttempt: false,
    startupStatsCalcSeconds,
    startupStatsEndCalcTime,
  }),
  ...request("GETTICKETSHEATMAPSTATS", "getTicketHeatmapStatsAttempt", { answer: "ticketDataHeatmap" }),
  GETTICKETSHEATMAPSTATS_FAILED: { getTicketHeatmapStatsAttempt: false, ticketDataHeatmap: undefined },
  GETMYTICKETSSTATS_ATTEMPT: { getMyTicketsStatsRequest: true },
  GETMYTICKETSSTATS_SUCCESS: ({ voteTime, dailyBalances }) => ({
    getMyTicketsStatsRequest: false,
    voteTime,
    fullDailyBalances: dailyBalances.data,
  }),
  GETMYTICKETSSTATS_FAILED: { getMyTicketsStatsRequest: false },
} satisfies Rules<StatisticsState, StatisticsPayloads>);
