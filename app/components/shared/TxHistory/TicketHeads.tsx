import type { ReactNode } from "react";
import { classNames } from "#app/du-do/index.ts";
import styles from "./TxHistory.module.css";

/** The column headings of a list of tickets. The compact layout has none. */
export const TicketHeads = ({ heads }: { heads: readonly ReactNode[] }) => (
  <div className={classNames(styles.myTickets, styles.columns, styles.tableHeader)}>
    {heads.map((head, column) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: columns are never reordered
      <span key={column}>{head}</span>
    ))}
  </div>
);
