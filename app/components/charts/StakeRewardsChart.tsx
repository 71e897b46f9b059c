/*
 * Draws two lines, rewards and fees, from shares that are turned into percent. `useDays` prepares
 * the rows, each series computes its value from a row, and the tooltip turns the values back into
 * shares to format them. The `series` array serves both the lines and the tooltip, so its order
 * matters.
 */
import { useIntl } from "react-intl";
import { Line, LineChart, Tooltip, type TooltipContentProps } from "recharts";
import { T } from "#app/i18n/T.tsx";
import { Axes } from "./Axes.tsx";
import { type DayRow, type Series, useDays } from "./days.ts";
import { atMost, hoverLine, myTicketsChartSize, myTicketsChartSizeSmall } from "./Styles.ts";
import { TooltipBox } from "./TooltipBox.tsx";
import { useChart } from "./useChart.ts";

/** Shares of the total stake. */
type Point = { time?: Date; stakeRewardPerc: number; stakeFeesPerc: number };

/** The colour of the marks and of their line. */
type Colors = { color: string; line: string };

/**
 * The tooltip looks up colours here by position, so the lines must be drawn in this same order.
 */
const series: (Series<Point> & Colors)[] = [
  {
    id: "charts.keys.stakeRewards",
    m: "Stake Rewards",
    // The axis shows plain numbers, so the share is scaled here: 0.05 becomes 5.
    value: ({ stakeRewardPerc }) => 100 * stakeRewardPerc,
    color: "#0c1e3e",
    line: "var(--main-dark-blue)",
  },
  {
    id: "charts.keys.stakeFees",
    m: "Stake Fees",
    value: ({ stakeFeesPerc }) => 100 * stakeFeesPerc,
    color: "#69d5f7",
    line: "#69d5f7",
  },
];

const StakeRewardsTooltip = ({ payload }: Pick<TooltipContentProps, "payload">) => {
  const heading = payload[0]?.payload.legendName;
  // The payload is empty while no day is hovered.
  if (!heading) return null;
  // Dividing by 100 undoes the scaling in `series`, as a percent format expects a share: 5 becomes
  // 0.05 again.
  const lines = payload.map(({ name, value }, at) => ({
    name: String(name),
    color: series[at]?.color,
    text: (
      <T
        id="charts.tooltip.value"
        m="{key}: {value, number, precise-percent}"
        values={{ key: name, value: Number(value) / 100 }}
      />
    ),
  }));
  return <TooltipBox heading={heading} lines={lines} />;
};

/** The rewards and fees of staking on each day, in percent of the total stake. */
export const StakeRewardsChart = ({ data }: { data: readonly Point[] }) => {
  const { sidebarOnBottom } = useChart();
  const { formatMessage } = useIntl();
  return (
    <LineChart {...atMost(sidebarOnBottom ? myTicketsChartSizeSmall : myTicketsChartSize)} data={useDays(data)}>
      <Axes />
      <Tooltip cursor={hoverLine} content={StakeRewardsTooltip} isAnimationActive={false} />
      {series.map(({ id, m, value, color, line }) => (
        <Line
          key={id}
          name={formatMessage({ id, defaultMessage: m })}
          dataKey={(row: DayRow<Point>) => value(row)}
          stroke={line}
          dot={{ fill: color, r: 3 }}
          isAnimationActive={false}
        />
      ))}
    </LineChart>
  );
};
