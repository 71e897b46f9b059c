/**
 * How every statistic is calculated: a calculation is a command that calls back with its series first, then with each
 * point, and finally with the end. Any failure, also one thrown by a callback, calls `errorFunction` instead.
 */
import type { StatPoint, StatResult, StatSeries } from "#app/reducers/statistics.ts";
import type { Command } from "#app/store/index.ts";

export type StatCalcCallbacks<Values = Record<string, unknown>> = {
  /** `noTimestamp`: the points have no time */
  startFunction: (info: { series: StatSeries[]; noTimestamp?: boolean }) => void;
  progressFunction: (time: Date | undefined, values: Values) => void;
  endFunction: () => void;
  errorFunction: (error: unknown) => void;
};

export type Calculation<Options = object, Values = Record<string, unknown>> = (
  options: Options & StatCalcCallbacks<Values>,
) => Command;

type Listener<Values> = Pick<StatCalcCallbacks<Values>, "startFunction" | "progressFunction">;

export const calculation =
  <Options = object, Values = Record<string, unknown>>(
    work: (options: Options & Listener<Values>) => Command,
  ): Calculation<Options, Values> =>
  (options) =>
  async (dispatch) => {
    try {
      await dispatch(work(options));
      options.endFunction();
    } catch (error) {
      options.errorFunction(error);
    }
  };

export const amounts = (...names: string[]): StatSeries[] =>
  names.map((name) => ({ name, type: "VALUE_TYPE_ATOMAMOUNT" }));

/** Runs a calculation and returns all its points. */
export const generateStat =
  <Options, Values>({
    calcFunction,
    ...options
  }: Options & { calcFunction: Calculation<Options, Values> }): Command<StatResult<Values>> =>
  (dispatch) =>
    new Promise((resolve, reject) => {
      const data: StatPoint<Values>[] = [];
      let series: StatSeries[] = [];
      const calculating = dispatch(
        calcFunction({
          ...(options as Options),
          startFunction: (info) => {
            series = info.series;
          },
          progressFunction: (time, values) => data.push({ time, series: values }),
          endFunction: () => resolve({ series, data }),
          errorFunction: reject,
        }),
      );
      calculating.catch(reject);
    });
