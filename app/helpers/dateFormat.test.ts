/*
 * Checks the date helpers under several machine time zones, which each test sets through the TZ
 * variable and `afterEach` restores. Dates made by `dateToLocal` must follow that zone, while
 * those made by `dateToUTC` must ignore it. The differences between two timestamps are plain
 * arithmetic and need no zone.
 */
import { afterEach, describe, expect, it, vi } from "vitest";
import {
  dateToLocal,
  dateToUTC,
  diffBetweenTwoTs,
  endOfDay,
  formatLocalISODate,
  isSameDate,
  shortDatetimeFormatter,
} from "./dateFormat.ts";

afterEach(() => vi.unstubAllEnvs());

// Kolkata is 330 minutes ahead of UTC, so `getTimezoneOffset` returns -330 and the text is +0530.
// Zero counts as not ahead, hence the minus sign for UTC.
describe.each([
  { zone: "Asia/Kolkata", offset: "+0530", shown: "2024-03-05T12:38:09.000" },
  { zone: "America/St_Johns", offset: "-0330", shown: "2024-03-05T03:38:09.000" },
  { zone: "UTC", offset: "-0000", shown: "2024-03-05T07:08:09.000" },
])("in time zone $zone", ({ zone, offset, shown }) => {
  const seconds = Date.UTC(2024, 2, 5, 7, 8, 9) / 1000;

  it("the export shows local time with its offset, or UTC", () => {
    vi.stubEnv("TZ", zone);
    expect(formatLocalISODate(dateToLocal(seconds), "local")).toBe(shown + offset);
    expect(formatLocalISODate(dateToUTC(seconds), "utc")).toBe("2024-03-05T07:08:09.000Z");
    expect(formatLocalISODate(dateToUTC(0), "utc")).toBe("1970-01-01T00:00:00.000Z");
  });

  it("a day ends one millisecond before the next one begins", () => {
    vi.stubEnv("TZ", zone);
    const morning = new Date(2024, 2, 5);
    const end = endOfDay(morning);
    expect(isSameDate(morning, end)).toBe(true);
    expect(isSameDate(new Date(end.getTime() + 1), end)).toBe(false);
    expect(isSameDate(end, undefined)).toBe(false);
  });
});

// On this day Berlin's clocks jump from 02:00 to 03:00, so no local date there can show 02:30.
it("shows the correct UTC time in an hour that the machine's time zone skips", () => {
  vi.stubEnv("TZ", "Europe/Berlin");
  const seconds = Date.UTC(2024, 2, 31, 2, 30) / 1000;
  expect(formatLocalISODate(dateToUTC(seconds), "utc")).toBe("2024-03-31T02:30:00.000Z");
  expect(shortDatetimeFormatter.format(dateToUTC(seconds))).toMatch(/\b0?2:30/);
  // Month 3 is April: the end is the last millisecond of 31 March in UTC, not in Berlin.
  expect(endOfDay(dateToUTC(seconds)).getTime()).toBe(Date.UTC(2024, 3, 1) - 1);
});

// Half a day is 43200 seconds: 0.5 rounds up to 1 and 1.5 to 2, while one second less than half
// gives 0.
it.each([
  [43199, 0],
  [43200, 1],
  [129600, 2],
])("%i seconds apart are %i days", (seconds, days) => {
  expect(diffBetweenTwoTs(1_000_000, 1_000_000 + seconds)).toBe(days);
  expect(diffBetweenTwoTs(1_000_000 + seconds, 1_000_000)).toBe(days);
});
