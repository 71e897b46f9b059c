/*
 * Passes two series to `DailyBars` and adds a line at zero. The values keep their sign: a day with
 * `sent` -2 and `received` 5 has a bar on either side of that line, so neither bar sits on the
 * other and both are rounded at all corners.
 */
import { ReferenceLine } from "recharts";
import { type BarSeries, DailyBars } from "./DailyBars.tsx";
import { radiusFull, summedFills } from "./Styles.ts";

/** `sent` is 0 or negative. */
type Point = { time?: Date; sent: number; received: number };

const series: BarSeries<Point>[] = [
  { id: "charts.keys.sent", m: "Sent", value: ({ sent }) => sent, fill: summedFills.sent, radius: radiusFull },
  {
    id: "charts.keys.received",
    m: "Received",
    value: ({ received }) => received,
    fill: summedFills.received,
    radius: radiusFull,
  },
];

/** The coins sent and received on each day. */
export const TransactionChart = ({ data }: { data: readonly Point[] }) => (
  <DailyBars data={data} series={series}>
    <ReferenceLine y={0} stroke="var(--grey-2)" />
  </DailyBars>
);
