import type { ReactNode } from "react";
import styles from "../StatisticsTab.module.css";

/** The figures beside a chart: each row has its label and its value. */
export const Indicators = ({ title, rows }: { title: ReactNode; rows: readonly [ReactNode, ReactNode][] }) => (
  <div className={styles.myTicketsStatsIndicators}>
    <h3 className={styles.myTicketsStatsIndicatorsTitle}>{title}</h3>
    <dl>
      {rows.map(([label, value], row) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a figure is its row
        <div key={row} className={styles.myTicketsStatsIndicatorsRow}>
          <dt className={styles.myTicketsStatsIndicatorsLabel}>{label}</dt>
          <dd className={styles.myTicketsStatsIndicatorsValue}>{value}</dd>
        </div>
      ))}
    </dl>
  </div>
);
