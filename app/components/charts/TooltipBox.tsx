/*
 * Renders an optional heading above one line per entry, each line with a dot in the entry's
 * colour. The `name` is not displayed; it is the React key, so names must differ within one
 * tooltip.
 */
import type { ReactNode } from "react";
import styles from "./Charts.module.css";

type Props = { heading?: ReactNode; lines?: { name: string; color?: string; text: ReactNode }[] };

/** The tooltip with the values of the hovered day. */
export const TooltipBox = ({ heading, lines = [] }: Props) => (
  <div className={styles.chartTooltip}>
    {heading && <div className={styles.rowLegend}>{heading}</div>}
    {lines.map(({ name, color, text }) => (
      <div key={name} className={styles.tooltipLine}>
        <span className={styles.circleTooltip} style={{ background: color }} />
        {text}
      </div>
    ))}
  </div>
);
