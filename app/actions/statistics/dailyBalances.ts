/** The wallet's daily balances: of its whole history, or of the last days for the overview. */
import { endOfDay, isSameDate } from "#app/helpers/dateFormat.ts";
import type { DailyBalancePoint } from "#app/reducers/statistics.ts";
import { tsDate } from "#app/selectors/index.ts";
import { type Command, type State, WalletClosed } from "#app/store/index.ts";
import { ZERO_BALANCES } from "./balanceDeltas.ts";
import { BALANCE_SERIES, balanceHistory, type HistoryOptions } from "./balanceHistory.ts";
import { amounts, calculation, generateStat } from "./statCalculation.ts";

type Series = DailyBalancePoint["series"];

const NO_ACTIVITY = { sent: 0, received: 0, voted: 0, revoked: 0, ticket: 0 };
const ZERO_DAY: Series = { ...ZERO_BALANCES, ...NO_ACTIVITY };

/** One point for each day with a transaction. A wallet without a history has one point, in 1970. */
export const dailyBalancesStats = calculation<HistoryOptions, Series>(
  ({ startFunction, progressFunction, ...options }) =>
    async (dispatch, getState) => {
      startFunction({ series: [...BALANCE_SERIES, ...amounts("sent", "received", "voted", "revoked", "ticket")] });
      let day: Date | undefined;
      let series = ZERO_DAY;
      const finish = (date: Date) => progressFunction(endOfDay(date), series);
      await dispatch(
        balanceHistory(options, (time, state) => {
          const { sent, received, voted, revoked, ticket } = state.delta;
          if (isSameDate(time, day)) {
            series = {
              // when calculating backwards, the day's last balance comes first
              ...(options.backwards ? series : state),
              sent: series.sent + sent,
              received: series.received + received,
              voted: series.voted + voted,
              revoked: series.revoked + revoked,
              ticket: series.ticket + ticket,
            };
            return;
          }
          if (day) finish(day);
          series = { ...state, sent, received, voted, revoked, ticket };
          day = time;
        }),
      );
      finish(day ?? tsDate(getState())(0));
    },
);

const STARTUP_DAYS = 15;

/** Returns the end of the day `n` days ago, in the chosen time zone. */
export const endOfDayBefore = (state: State, days: number): Date => {
  const date = tsDate(state)(Date.now() / 1000);
  date.setDate(date.getDate() - days);
  return endOfDay(date);
};

/**
 * Calculates the last days for the overview, including days without transactions. Does nothing while a calculation
 * runs.
 */
export const getStartupStats = (): Command => async (dispatch, getState) => {
  if (getState().statistics.getStartupStatsAttempt) return;
  dispatch({ type: "GETSTARTUPSTATS_ATTEMPT" });
  const start = performance.now();
  try {
    const endDate = endOfDayBefore(getState(), STARTUP_DAYS + 1);
    const { data } = await dispatch(generateStat({ calcFunction: dailyBalancesStats, backwards: true, endDate }));
    const dailyBalances = Array.from({ length: STARTUP_DAYS }, (_, i): DailyBalancePoint => {
      const time = endOfDayBefore(getState(), STARTUP_DAYS - 1 - i);
      // a block's time may lie after the system's, but its coins are in the wallet today
      const isToday = i === STARTUP_DAYS - 1;
      // the newest days come first
      const last = data.find((point) => point.time && (isToday || point.time <= time));
      if (!last?.time) return { time, series: ZERO_DAY };
      const isThatDay = last.time.getTime() === time.getTime();
      return { time, series: isThatDay ? last.series : { ...last.series, ...NO_ACTIVITY } };
    });
    dispatch({
      type: "GETSTARTUPSTATS_SUCCESS",
      dailyBalances,
      startupStatsCalcSeconds: (performance.now() - start) / 1000,
      startupStatsEndCalcTime: new Date(),
    });
  } catch (error) {
    if (error instanceof WalletClosed) throw error;
    console.error("getStartupStats errored", error);
    dispatch({ type: "GETSTARTUPSTATS_FAILED", error });
  }
};

/** Calculates the days anew if the last one is not today, in the current time zone. */
export const refreshDays = (): Command => async (dispatch, getState) => {
  const { dailyBalances, getStartupStatsAttempt } = getState().statistics;
  const last = dailyBalances.at(-1);
  if (!last || getStartupStatsAttempt || last.time.getTime() === endOfDayBefore(getState(), 0).getTime()) return;
  dispatch({ type: "DAYS_CHANGED" });
  await dispatch(getStartupStats());
};
