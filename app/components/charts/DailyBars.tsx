/*
 * Draws stacked columns for whatever series the caller describes. `useDays` turns the points into
 * rows, each series reads its number from a row, and `ChartLegend` shows those numbers for the
 * hovered day.
 */
import type { ReactNode } from "react";
import { useIntl } from "react-intl";
import { Bar, BarChart, Tooltip } from "recharts";
import { Axes } from "./Axes.tsx";
import { ChartLegend } from "./ChartLegend.tsx";
import { type DayRow, type Series, useDays } from "./days.ts";
import { atMost, BAR_WIDTH, homeChartSize, homeChartSizeSmall, hoverFill } from "./Styles.ts";
import { useChart } from "./useChart.ts";

/**
 * The `id` names the translation and is also the React key, so it must be unique within a chart.
 */
export type BarSeries<Point> = Series<Point> & {
  fill: string;
  stroke?: string;
  radius: [number, number, number, number];
};

type Props<Point> = {
  data: readonly Point[];
  /** In order from the bottom of the column. */
  series: readonly BarSeries<Point>[];
  /** Lines behind the bars. */
  children?: ReactNode;
};

/** One stacked column per day: positive values above the zero line, negative ones below. */
export const DailyBars = <Point extends { time?: Date }>({ data, series, children }: Props<Point>) => {
  const { sidebarOnBottom } = useChart();
  const { formatMessage, formatList } = useIntl();
  // In the order of `series`, because each bar finds its name by position. Together the names also
  // label the chart.
  const names = series.map(({ id, m }) => formatMessage({ id, defaultMessage: m }));
  // With the "sign" offset, values of 3 and -2 reach from -2 to 3 instead of adding up to 1.
  return (
    <BarChart
      aria-label={formatList(names, { type: "unit" })}
      {...atMost(sidebarOnBottom ? homeChartSizeSmall : homeChartSize)}
      data={useDays(data)}
      stackOffset="sign"
      barSize={BAR_WIDTH}
    >
      <Axes />
      <Tooltip cursor={hoverFill} content={ChartLegend} isAnimationActive={false} />
      {children}
      {series.map(({ id, value, fill, stroke, radius }, at) => (
        <Bar
          key={id}
          name={names[at]}
          dataKey={(row: DayRow<Point>) => value(row)}
          stackId="day"
          fill={fill}
          stroke={stroke}
          radius={radius}
          isAnimationActive={false}
        />
      ))}
    </BarChart>
  );
};
