/*
 * Draws one bar per number of days between purchase and vote, and a tooltip that puts the hovered
 * bar into a sentence. The chart flattens the nested input into rows, and the tooltip reads the
 * same rows back, so both depend on the shape of `Row`. The bars keep the order of the input.
 */
import { useIntl } from "react-intl";
import { Bar, BarChart, Tooltip, type TooltipContentProps } from "recharts";
import { T } from "#app/i18n/T.tsx";
import { Axes } from "./Axes.tsx";
import { atMost, BAR_WIDTH, hoverFill, myTicketsChartSize, myTicketsChartSizeSmall, radiusFull } from "./Styles.ts";
import { TooltipBox } from "./TooltipBox.tsx";
import { useChart } from "./useChart.ts";

/** The number of tickets that voted this many days after their purchase, sorted by days. */
type VoteTimes = { data: readonly { series: { daysToVote: number; count: number } }[] };
type Row = { name: number; count: number };

/**
 * Exported apart from the chart, so that its sentences can be tested without hovering over a bar.
 */
export const VoteTimeTooltip = ({ payload }: Pick<TooltipContentProps, "payload">) => {
  // Recharts puts the hovered row into the `payload` of each entry. The list is empty while
  // nothing is hovered, hence the optional access.
  const row: Row | undefined = payload[0]?.payload;
  if (!row) {
    return <TooltipBox heading={<T id="charts.voteTime.noVotesDay" m="No tickets voted in this range" />} />;
  }
  return (
    <TooltipBox
      heading={
        <T
          id="charts.voteTime.daysToVoteCount"
          m="{count, plural, =0 {zero tickets} one {# ticket} other {# tickets} } voted {days, plural, =0 {in the same day} one {within one day} other {within # days} } of purchase"
          values={{ count: row.count, days: row.name }}
        />
      }
    />
  );
};

export const VoteTimeChart = ({ data }: { data?: VoteTimes }) => {
  const { sidebarOnBottom } = useChart();
  const { formatMessage } = useIntl();
  // The days become `name` and stay a number, because the tooltip's plural rules need one.
  const rows = data?.data.map(({ series }): Row => ({ name: series.daysToVote, count: series.count }));
  return (
    <BarChart
      {...atMost(sidebarOnBottom ? myTicketsChartSizeSmall : myTicketsChartSize)}
      data={rows ?? []}
      barSize={BAR_WIDTH}
    >
      <Axes />
      <Tooltip cursor={hoverFill} content={VoteTimeTooltip} isAnimationActive={false} />
      <Bar
        name={formatMessage({ id: "charts.keys.ticketCountByDay", defaultMessage: "Tickets" })}
        dataKey={({ count }: Row) => count}
        fill="#2971ff"
        radius={radiusFull}
        isAnimationActive={false}
      />
    </BarChart>
  );
};
