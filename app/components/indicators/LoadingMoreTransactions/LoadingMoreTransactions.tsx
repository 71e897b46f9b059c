import { T } from "#app/i18n/T.tsx";
import { PebbitBounceXs } from "../PebbitBounce/PebbitBounce.tsx";
import styles from "./LoadingMoreTransactions.module.css";

/** Shown at the end of a history while more is loading. */
export const LoadingMoreTransactionsIndicator = ({ onClick }: { onClick?: () => void }) => (
  <button type="button" className={styles.loadingMoreTransactionsIndicator} onClick={() => onClick?.()}>
    <PebbitBounceXs />
    <T id="history.loadingMoreTransactions" m="Loading more transactions..." />
  </button>
);
