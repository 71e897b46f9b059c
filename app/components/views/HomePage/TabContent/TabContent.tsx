import type { ReactNode } from "react";
import { Balance } from "#app/components/shared/index.ts";
import { classNames } from "#app/du-do/index.ts";
import GovernanceNotification from "../GovernanceNotification/index.ts";
import styles from "../HomePage.module.css";

/** The common layout of all tabs: two numbers, and a chart of the last days. */
export const TabContent = ({ chart, children }: { chart: ReactNode; children: ReactNode }) => (
  <div className={styles.overviewContentWrapper}>
    <div className={styles.overviewLeftWrapper}>
      <GovernanceNotification />
      <div className={styles.overviewSpendableLockedWrapper}>{children}</div>
    </div>
    <div className={styles.chart}>{chart}</div>
  </div>
);

type FigureProps = {
  /** The class that shows the chart's colour before the number. */
  marker?: string;
  amount: number;
  label: ReactNode;
};

export const AmountFigure = ({ marker, amount, label }: FigureProps) => (
  <div className={styles.overviewSpendableLockedWrapperArea}>
    <Balance
      amount={amount}
      classNameWrapper={classNames(styles.overviewBalanceSpendableLocked, styles.amount, marker)}
    />
    <div className={styles.overviewBalanceSpendableLockedLabel}>{label}</div>
  </div>
);
