import type { ReactNode } from "react";
import styles from "../StatisticsTab.module.css";

/** The numbers beside a chart, each with its label. */
export const Indicators = ({ title, rows }: { title: ReactNode; rows: readonly [ReactNode, ReactNode][] }) => (
  <div className={styles.myTicketsStatsIndicators}>
    <h3 className={styles.myTicketsStatsIndicatorsTitle}>{title}</h3>
    <dl>
      {rows.map(([label, value], row) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: rows are never reordered
        <div key={row} className={styles.myTicketsStatsIndicatorsRow}>
          <dt className={styles.myTicketsStatsIndicatorsLabel}>{label}</dt>
          <dd className={styles.myTicketsStatsIndicatorsValue}>{value}</dd>
        </div>
      ))}
    </dl>
  </div>
);
