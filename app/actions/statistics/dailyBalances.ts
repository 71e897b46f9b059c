/** The wallet's balances day by day: of its whole history, or of the last days, which the overview shows. */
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

/** One point a day on which something happened. A wallet without a history has one, on the first day of all. */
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
              // backwards, the day's last balance came first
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

/** The end of the day that was so many days ago, in the chosen time zone. */
export const endOfDayBefore = (state: State, days: number): Date => {
  const date = tsDate(state)(Date.now() / 1000);
  date.setDate(date.getDate() - days);
  return endOfDay(date);
};

/** What the overview shows: the last days, also those on which nothing happened. Does nothing while it runs. */
export const getStartupStats = (): Command => async (dispatch, getState) => {
  if (getState().statistics.getStartupStatsAttempt) return;
  dispatch({ type: "GETSTARTUPSTATS_ATTEMPT" });
  const start = performance.now();
  try {
    const endDate = endOfDayBefore(getState(), STARTUP_DAYS + 1);
    const { data } = await dispatch(generateStat({ calcFunction: dailyBalancesStats, backwards: true, endDate }));
    const dailyBalances = Array.from({ length: STARTUP_DAYS }, (_, i): DailyBalancePoint => {
      const time = endOfDayBefore(getState(), STARTUP_DAYS - 1 - i);
      // the newest come first
      const last = data.find((point) => point.time && point.time <= time);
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
