import type { ReactNode } from "react";
import { classNames, Tooltip } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./TxHistory.module.css";

export type RowProps = {
  /** The transaction is unconfirmed. */
  pending: boolean;
  /** The compact layout. */
  overview?: boolean;
  /** The transaction that was opened last. */
  active?: boolean;
  onClick: () => void;
  children: ReactNode;
};

/** The common part of all rows, which open the transaction on a click. */
export const Row = ({ pending, overview, active, onClick, children }: RowProps) => (
  <div
    className={
      overview
        ? classNames(styles.overviewRow, pending && styles.overviewPending)
        : classNames(styles.historyRow, active && styles.activeRow)
    }
  >
    {/* biome-ignore lint/a11y/useSemanticElements: it has no address that a browser could follow */}
    <button type="button" role="link" className={styles.txInfo} onClick={onClick}>
      {children}
      {pending && (
        <span className={styles.pending}>
          {overview && (
            <span className={styles.pendingLabel}>
              <T id="txhistory.pending" m="Pending" />
            </span>
          )}
          <Tooltip content={<T id="txHistory.Pending" m="Pending" />}>
            <span className={styles.pendingOverviewDetails} />
          </Tooltip>
        </span>
      )}
    </button>
  </div>
);
