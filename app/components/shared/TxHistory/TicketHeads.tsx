import type { ReactNode } from "react";
import { classNames } from "#app/du-do/index.ts";
import styles from "./TxHistory.module.css";

/** The heads of a list of tickets, one for each column. The compact form has none. */
export const TicketHeads = ({ heads }: { heads: readonly ReactNode[] }) => (
  <div className={classNames(styles.myTickets, styles.columns, styles.tableHeader)}>
    {heads.map((head, column) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: a head is its column
      <span key={column}>{head}</span>
    ))}
  </div>
);
