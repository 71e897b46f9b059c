/** Shown at the end of a complete list, or instead of an empty one. */
import type { ReactNode } from "react";
import { T } from "#app/i18n/T.tsx";
import styles from "./NoMoreIndicators.module.css";

/**
 * For a list that has entries above it; `NoTicketsIndicator` is the one for a list without any.
 */
export const NoMoreTicketsIndicator = () => (
  <div className={styles.noMoreTicketsIndicator}>
    <T id="noMoreTickets.description" m="No More Tickets" />
  </div>
);

export const NoMoreTransactionsIndicator = () => (
  <div className={styles.noMoreTransactionsIndicator}>
    <T id="history.noMoreTransactions" m="No more transactions." />
  </div>
);

/**
 * Has its own markup and class, so a change to `NothingFound` does not reach it.
 */
export const NoTicketsIndicator = () => (
  <div className={styles.noTicketsIndicator}>
    <T id="noTickets.description" m="No Tickets Found" />
  </div>
);

/** Replaces any empty list of payments. */
export const NothingFound = ({ children }: { children: ReactNode }) => (
  <div className={styles.noTransactionsIndicator}>
    {children}
    <div className={styles.noTransactionsIndicatorImg} />
  </div>
);

/**
 * Supplies only the message; the class and the picture below the text come from `NothingFound`.
 */
export const NoTransactions = () => (
  <NothingFound>
    <T id="noTransactions.description" m="No Transactions Found" />
  </NothingFound>
);

/**
 * Text only: unlike `NoTransactions` it has no element for a picture.
 */
export const NoProposals = () => (
  <div className={styles.noProposals}>
    <T id="noProposals.description" m="No Proposals Available" />
  </div>
);

/**
 * Built like `NoProposals`, with a separate class so that the two can be styled apart.
 */
export const NoStats = () => (
  <div className={styles.noStatsIndicator}>
    <T id="noStats.description" m="No Statistics Available" />
  </div>
);
