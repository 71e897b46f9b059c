/*
 * Describes the four bar series of a day's ticket coins and passes them with the data to
 * `DailyBars`. The corner radii suit one column stacked in array order: the first series is
 * rounded at the bottom, the last at the top, and the two between are square. A series that is
 * added or moved needs its radius adapted.
 */
import { type BarSeries, DailyBars } from "./DailyBars.tsx";
import { radiusBottom, radiusMiddle, radiusTop, summedFills } from "./Styles.ts";

type Point = { time?: Date; voted: number; revoked: number; ticket: number; locked: number };

const series: BarSeries<Point>[] = [
  {
    id: "charts.keys.locked",
    m: "Locked",
    value: ({ locked }) => locked,
    fill: summedFills.active,
    radius: radiusBottom,
  },
  {
    id: "charts.keys.revoked",
    m: "Revocations",
    value: ({ revoked }) => revoked,
    fill: "#8e1702",
    radius: radiusMiddle,
  },
  {
    id: "charts.keys.ticket",
    m: "Ticket Purchases",
    value: ({ ticket }) => ticket,
    fill: "#69d5f7",
    radius: radiusMiddle,
  },
  {
    id: "charts.keys.voted",
    m: "Votes",
    value: ({ voted }) => voted,
    fill: summedFills.voted,
    radius: radiusTop,
  },
];

/** The coins spent on tickets on each day, and the coins returned by them. */
export const TicketChart = ({ data }: { data: readonly Point[] }) => <DailyBars data={data} series={series} />;
