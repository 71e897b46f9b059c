import type { ComponentType, ReactNode } from "react";
import { classNames } from "./classNames.ts";
import styles from "./StatusBar.module.css";

export type StatusBarPart = { label: ReactNode; amount: number; color: string };

type StatusBarProps = {
  status: readonly StatusBarPart[] | undefined;
  /** The value of a full bar; if the parts add up to more, they share the bar. */
  max?: number;
  /** Text beside the parts' names: the progress, and the total. */
  renderStatusInfoComponent?: ReactNode;
  /** Marks the middle of the bar. */
  showMarker?: boolean;
  /** "balance" shows each part's amount below its name. */
  layout?: "votes" | "balance";
  /** Renders an amount; by default as a plain number. */
  renderAmount?: ComponentType<{ amount: number }>;
  showPercentages?: boolean;
  className?: string;
};

/** A bar of several parts, each as long as its share. */
export const StatusBar = ({
  status = [],
  max = 0,
  renderStatusInfoComponent,
  showMarker = true,
  layout = "votes",
  renderAmount: Amount,
  showPercentages = layout === "votes",
  className,
}: StatusBarProps) => {
  const total = status.reduce((sum, { amount }) => sum + amount, 0);
  const full = Math.max(max, total);
  const share = (amount: number) => (full > 0 ? (100 * amount) / full : 0);
  return (
    <div className={classNames(styles.status, styles[layout], className)}>
      <div className={styles.legend}>
        {status.map(({ label, amount, color }, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: parts have no other identity, and keep their order
          <span key={index} className={styles.part}>
            <span className={styles.dot} style={{ background: color }} />
            <span className={styles.label}>{label}</span>
            <span className={styles.amount}>
              {Amount ? <Amount amount={amount} /> : amount}
              {showPercentages && total > 0 && ` (${Math.round((100 * amount) / total)}%)`}
            </span>
          </span>
        ))}
        {renderStatusInfoComponent && <span className={styles.info}>{renderStatusInfoComponent}</span>}
      </div>
      <div className={classNames(styles.bar, showMarker && styles.marked)}>
        {status.map(({ amount, color }, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: as above
          <span key={index} style={{ width: `${share(amount)}%`, background: color }} />
        ))}
      </div>
    </div>
  );
};
