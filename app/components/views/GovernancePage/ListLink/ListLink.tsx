import type { ReactNode } from "react";
import styles from "./ListLink.module.css";

/** A tab's label with the number of new items, if there are any. */
export const ListLink = ({ count, children }: { count?: number; children: ReactNode }) => (
  <span className={styles.listLink}>
    {children}
    {Boolean(count) && <span className={styles.linkCount}>{count}</span>}
  </span>
);
