import { useIntl } from "react-intl";

/** A data point with the labels of the axis and the tooltip. */
export type DayRow<Point> = Point & { name: string; legendName: string };

/** A series of a chart. The label is only displayed, never used to find the value. */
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
