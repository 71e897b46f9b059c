import { useEffect, useState } from "react";
import { useIntl } from "react-intl";

/** Units from the largest to the smallest; months and years have their average length. */
const units = [
  { unit: "year", seconds: 31_556_952 },
  { unit: "month", seconds: 2_629_746 },
  { unit: "week", seconds: 604_800 },
  { unit: "day", seconds: 86_400 },
  { unit: "hour", seconds: 3600 },
  { unit: "minute", seconds: 60 },
] as const;
const second = { unit: "second", seconds: 1 } as const;

const DAY_MS = 86_400_000;
/** Also for days and longer, which pass at once when the computer sleeps. */
const MINUTE_MS = 60_000;

type Props = {
  value: Date;
  /** The interval of updates in milliseconds, for times less than a day away. */
  updateInterval?: number;
};

/** A relative time: how long ago something was, or how soon it will be. */
export const FormattedRelative = ({ value, updateInterval = MINUTE_MS }: Props) => {
  const { formatRelativeTime } = useIntl();
  const [, tick] = useState(0);
  const distanceMs = value.getTime() - Date.now();
  const intervalMs = Math.abs(distanceMs) < DAY_MS ? updateInterval : MINUTE_MS;

  useEffect(() => {
    const timer = setInterval(() => tick((ticks) => ticks + 1), intervalMs);
    return () => clearInterval(timer);
  }, [intervalMs]);

  const distance = distanceMs / 1000;
  const { unit, seconds } = units.find((one) => Math.abs(distance) >= one.seconds) ?? second;
  return formatRelativeTime(Math.trunc(distance / seconds), unit, { numeric: "auto" });
};
