/** Blocks and transactions contain Unix seconds; screens show them as dates with local fields. */
import { memoize } from "es-toolkit";

const SECONDS_PER_DAY = 86_400;

export const dateToLocal = (seconds: number): Date => new Date(seconds * 1000);

/**
 * A date whose local getters return its UTC fields. A plain `Date`, shifted by the offset, could not show an hour that
 * the machine's own time zone skips when its summer time begins.
 */
class UtcDate extends Date {
  override getFullYear = this.getUTCFullYear;
  override getMonth = this.getUTCMonth;
  override getDate = this.getUTCDate;
  override getDay = this.getUTCDay;
  override getHours = this.getUTCHours;
  override getMinutes = this.getUTCMinutes;
  override getSeconds = this.getUTCSeconds;
  override setDate = this.setUTCDate;
  override setHours = this.setUTCHours;
  override getTimezoneOffset = () => 0;
}

/** For the time zone "utc": all formatting functions here and in the page's texts show this date as UTC. */
export const dateToUTC = (seconds: number): Date => new UtcDate(Math.floor(seconds) * 1000);

export const endOfDay = (date: Date): Date => {
  const end = date instanceof UtcDate ? new UtcDate(date) : new Date(date);
  end.setHours(23, 59, 59, 999);
  return end;
};

/** Formats the date column of the statistics export. For a date made by `dateToUTC`, pass the zone "utc". */
export const formatLocalISODate = (date: Date, zone: string): string => {
  const day = [date.getFullYear(), padded(date.getMonth() + 1), padded(date.getDate())].join("-");
  const time = [date.getHours(), date.getMinutes(), date.getSeconds()].map((field) => padded(field)).join(":");
  return `${day}T${time}.${padded(date.getMilliseconds(), 3)}${zone === "utc" ? "Z" : localOffset(date)}`;
};

const localOffset = (date: Date): string => {
  const minutesBehindUTC = date.getTimezoneOffset();
  const size = Math.abs(minutesBehindUTC);
  return `${minutesBehindUTC < 0 ? "+" : "-"}${padded(Math.floor(size / 60))}${padded(size % 60)}`;
};

const padded = (field: number, digits = 2): string => String(field).padStart(digits, "0");

/** The number of whole days, with halves rounded up. */
export const diffBetweenTwoTs = (a: number, b: number): number => Math.round(Math.abs(a - b) / SECONDS_PER_DAY);

export const isSameDate = (a?: Date | null, b?: Date | null): boolean =>
  !!a && !!b && endOfDay(a).getTime() === endOfDay(b).getTime();

const shortDatetime = {
  year: "numeric",
  month: "short",
  day: "numeric",
  hour: "numeric",
  minute: "numeric",
  hourCycle: "h23",
} as const;
const formatterFor = memoize(
  (timeZone: string | undefined) => new Intl.DateTimeFormat(undefined, { ...shortDatetime, timeZone }),
);

export const shortDatetimeFormatter = {
  format: (date: Date, timeZone?: string): string =>
    formatterFor(date instanceof UtcDate ? "UTC" : timeZone).format(date),
};
