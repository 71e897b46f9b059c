/*
 * Splits each day's balance into a locked and an available part and lets `DailyBars` stack them.
 * Locked comes first and so lies at the bottom; a change of order must move the corner radii
 * along.
 */
import { type BarSeries, DailyBars } from "./DailyBars.tsx";
import { edgeOfDark, radiusBottom, radiusTop, summedFills } from "./Styles.ts";

type Point = { time?: Date; available: number; locked: number };

const series: BarSeries<Point>[] = [
  {
    id: "charts.keys.locked",
    m: "Locked",
    value: ({ locked }) => locked,
    fill: summedFills.locked,
    stroke: edgeOfDark,
    radius: radiusBottom,
  },
  {
    id: "charts.keys.available",
    m: "Available",
    value: ({ available }) => available,
    fill: summedFills.available,
    radius: radiusTop,
  },
];

/** The wallet's balances at the end of each day. */
export const BalanceChart = ({ data }: { data: readonly Point[] }) => <DailyBars data={data} series={series} />;
