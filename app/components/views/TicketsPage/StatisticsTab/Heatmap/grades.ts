/*
 * Grades each day's count from 0 to 4 against the busiest day in the same list.
 */
import type { TicketHeatmapDay } from "#app/reducers/statistics.ts";
import type { Grade } from "./themes.ts";

export type GradedDay = TicketHeatmapDay & { grade: Grade };

export const getBiggestCount = (days: readonly TicketHeatmapDay[]): number =>
  days.reduce((biggest, { count }) => Math.max(biggest, count), 0);

export const getIntensity = (count: number, biggest: number): Grade => {
  if (count === 0) return 0;
  // With a biggest count of 100, 24 gives 1 and 25 gives 2; 100 would give 5 without the cap.
  return Math.min(4, 1 + Math.floor((4 * count) / biggest)) as Grade;
};

export const addIntensityInfo = (days: readonly TicketHeatmapDay[]): GradedDay[] => {
  const biggest = getBiggestCount(days);
  return days.map((day) => ({ ...day, grade: getIntensity(day.count, biggest) }));
};
