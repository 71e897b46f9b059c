/** Blocks and transactions carry Unix seconds; screens show them as dates in local fields. */

const SECONDS_PER_DAY = 86_400;

export const dateToLocal = (seconds: number): Date => new Date(seconds * 1000);

/** A date whose local fields are the instant's UTC fields: shown as local time, it reads as UTC. */
export const dateToUTC = (seconds: number): Date => {
  const date = dateToLocal(seconds);
  return new Date(
    date.getUTCFullYear(),
    date.getUTCMonth(),
    date.getUTCDate(),
    date.getUTCHours(),
    date.getUTCMinutes(),
    date.getUTCSeconds(),
  );
};

export const endOfDay = (date: Date): Date => {
  const end = new Date(date);
  end.setHours(23, 59, 59, 999);
  return end;
};

/** The date column of the statistics export. A date made by `dateToUTC` goes with the zone "utc". */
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

/** Whole days, halves up. */
export const diffBetweenTwoTs = (a: number, b: number): number => Math.round(Math.abs(a - b) / SECONDS_PER_DAY);

export const isSameDate = (a?: Date | null, b?: Date | null): boolean =>
  !!a && !!b && a.toDateString() === b.toDateString();

export const shortDatetimeFormatter = new Intl.DateTimeFormat(undefined, {
  year: "numeric",
  month: "short",
  day: "numeric",
  hour: "numeric",
  minute: "numeric",
  hourCycle: "h23",
});
