import { useIntl } from "react-intl";

/** A point as a chart draws it: with the label under it, and the one over its tooltip. */
export type DayRow<Point> = Point & { name: string; legendName: string };

/** What a chart shows of its points. The label is a text for people; the value is never looked up by it. */
export type Series<Point> = { id: string; m: string; value: (point: Point) => number };

export const useDays = <Point extends { time?: Date }>(data: readonly Point[]): DayRow<Point>[] => {
  const { formatMessage } = useIntl();
  return data.map((point) => ({
    ...point,
    name: formatMessage(
      { id: "charts.dayMonthDisplay", defaultMessage: "{value, date, day-short-month}" },
      { value: point.time },
    ),
    legendName: formatMessage({ id: "charts.fullDayDisplay", defaultMessage: "{value, date}" }, { value: point.time }),
  }));
};
