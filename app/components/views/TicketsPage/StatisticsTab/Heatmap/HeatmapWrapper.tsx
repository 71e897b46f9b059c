/*
 * Draws ticket activity as a grid of squares with month labels and a legend, each placed by pixel
 * offsets. The wrapper grades the days, derives the sizes from the layout and passes them to
 * `drawInfo` and `drawLegend`. A day's place follows from its index alone, so the data must be in
 * date order, one entry per day, for the columns and month labels to be right.
 */
import { type KeyboardEvent, type ReactNode, useMemo, useState } from "react";
import { useIntl } from "react-intl";
import { Tooltip } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import type { TicketHeatmapDay } from "#app/reducers/statistics.ts";
import { useStatistics } from "../hooks/useStatistics.ts";
import styles from "../StatisticsTab.module.css";
import { addIntensityInfo, type GradedDay } from "./grades.ts";
import { TooltipInfo } from "./TooltipInfo.tsx";
import { colorOf, type Grade } from "./themes.ts";

// in pixels
const boxMargin = 3;
/**
 * Adds space below the header and to the legend's right end.
 */
const canvasMargin = 20;
/**
 * Lifts the month labels above the grid and the legend's texts above its boxes.
 */
const monthLabelSize = 5;
const legendMargin = 10;
const headerHeight = 50;

/** Days in a column. */
const rowNumber = 7;

type Place = { offsetX: number; offsetY: number; boxWidth: number };

const Placed = ({ left, top, children }: { left: number; top: number; children: ReactNode }) => (
  <div className={styles.placed} style={{ left, top }}>
    {children}
  </div>
);

/** The number of days by which each key moves the focus. */
const steps: Record<string, number | undefined> = {
  ArrowUp: -1,
  ArrowDown: 1,
  ArrowLeft: -rowNumber,
  ArrowRight: rowNumber,
};

/** The Tab key focuses only one of the days; the arrow keys move between them. */
const Days = ({ offsetX, offsetY, boxWidth, days }: Place & { days: readonly GradedDay[] }) => {
  const { formatDate } = useIntl();
  // The Tab key first reaches the last day in the list.
  const [current, setCurrent] = useState(days.length - 1);
  const step = boxWidth + boxMargin;
  const go = (event: KeyboardEvent<HTMLDivElement>) => {
    // Other keys move by 0 and are left alone. From index 10, ArrowRight leads to 17; from 7,
    // ArrowUp leads to 6, the bottom of the previous column. Beyond either end there is no day, so
    // the focus stays.
    const next = current + (steps[event.key] ?? 0);
    if (next === current || !days[next]) return;
    // Stands after the check, so an arrow key that moves nothing can still scroll the page.
    event.preventDefault();
    setCurrent(next);
    // Finds the button by its position, so each day must render exactly one button and the group
    // must hold no others.
    event.currentTarget.querySelectorAll("button")[next]?.focus();
  };
  // Index 17 is in column 2, row 3. With boxes of 10 and a step of 13, it is 26 to the right of
  // the grid's corner and 39 below it.
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset would have a border
    <div role="group" className={styles.days} aria-label="Ticket Activity" onKeyDown={go}>
      {days.map((day, index) => (
        <Placed
          key={day.date.getTime()}
          left={offsetX + Math.floor(index / rowNumber) * step}
          top={offsetY + (index % rowNumber) * step}
        >
          <Tooltip content={<TooltipInfo {...day} />}>
            <button
              type="button"
              className={styles.day}
              tabIndex={index === current ? 0 : -1}
              aria-label={formatDate(day.date, { dateStyle: "medium" })}
              style={{ width: boxWidth, height: boxWidth, background: colorOf(day.grade) }}
              onFocus={() => setCurrent(index)}
            />
          </Tooltip>
        </Placed>
      ))}
    </div>
  );
};

/** The column in which each month begins, except the first month, which may have begun earlier. */
const monthStarts = (days: readonly TicketHeatmapDay[]) =>
  days.flatMap(({ date }, index) => {
    const before = days[index - 1];
    // A month that begins at index 31 is labelled at column 4, the one that holds its first day,
    // even if that day is not at the top.
    return before && before.date.getMonth() !== date.getMonth()
      ? [{ date, column: Math.floor(index / rowNumber) }]
      : [];
  });

export const drawInfo = ({ graphEntries, ...place }: Place & { graphEntries: readonly GradedDay[] }) => (
  <>
    <Days {...place} days={graphEntries} />
    {monthStarts(graphEntries).map(({ date, column }) => (
      <Placed
        key={date.getTime()}
        left={place.offsetX + column * (place.boxWidth + boxMargin)}
        top={place.offsetY - boxMargin - place.boxWidth - monthLabelSize}
      >
        <T id="heatmap.month" m="{date, date, short-month}" values={{ date }} />
      </Placed>
    ))}
  </>
);

/**
 * Must run from 0 without gaps, as each grade is also its box's position in the legend.
 */
const grades: readonly Grade[] = [0, 1, 2, 3, 4];
const LESS_WIDTH = 25;
/**
 * Covers both texts: 25 for "Less" and the remaining 15 for "More".
 */
const LEGEND_TEXTS_WIDTH = 40;

/** `offsetX` is the legend's right end. */
export const drawLegend = ({ offsetX, offsetY, boxWidth }: Place) => {
  const step = boxWidth + boxMargin;
  // Works back from the right end. With `offsetX` 696 and a step of 13, `start` is 696 - (40 + 65)
  // - 10 = 581, the boxes begin at 606 and "More" stands at 671.
  const start = offsetX - (LEGEND_TEXTS_WIDTH + grades.length * step) - legendMargin;
  const boxes = start + LESS_WIDTH;
  return (
    <>
      <Placed left={start} top={offsetY - monthLabelSize}>
        Less
      </Placed>
      {grades.map((grade) => (
        <Placed key={grade} left={boxes + grade * step} top={offsetY}>
          <div style={{ width: boxWidth, height: boxWidth, background: colorOf(grade) }} />
        </Placed>
      ))}
      <Placed left={boxes + grades.length * step} top={offsetY - monthLabelSize}>
        More
      </Placed>
    </>
  );
};

/** A square for each day, coloured by the activity of the wallet's tickets, in columns of seven days. */
export const HeatmapWrapper = ({ data }: { data: readonly TicketHeatmapDay[] }) => {
  const { sidebarOnBottom } = useStatistics();
  // Grades again only when the data changes, not when the sidebar moves.
  const graphEntries = useMemo(() => addIntensityInfo(data), [data]);
  const boxWidth = sidebarOnBottom ? 9 : 10;
  const step = boxWidth + boxMargin;
  // Gives 70, which leaves room for the heading and the month labels. With a step of 13, the
  // legend follows at 70 + 91 + 5 + 10 = 176.
  const offsetY = headerHeight + canvasMargin;
  // Both helpers are plain calls within this render, so a hook added to them would belong to this
  // component.
  return (
    <div className={styles.heatmapWrapper}>
      <h3 className={styles.ticketActivityWrapper}>Ticket Activity</h3>
      {drawInfo({ offsetX: 0, offsetY, boxWidth, graphEntries })}
      {drawLegend({
        offsetX: canvasMargin + Math.ceil(data.length / rowNumber) * step,
        offsetY: offsetY + rowNumber * step + monthLabelSize + legendMargin,
        boxWidth,
      })}
    </div>
  );
};
