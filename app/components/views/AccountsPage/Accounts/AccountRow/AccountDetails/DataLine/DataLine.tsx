import type { ReactNode } from "react";
import styles from "./DataLine.module.css";

/** A label and its value. */
export const DataLine = ({ children: [name, value] }: { children: [name: ReactNode, value: ReactNode] }) => (
  <div className={styles.spec}>
    <dt className={styles.specName}>{name}</dt>
    <dd className={styles.specValue}>{value}</dd>
  </div>
);
