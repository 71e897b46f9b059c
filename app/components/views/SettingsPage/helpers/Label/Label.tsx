import type { ReactNode } from "react";
import styles from "./Label.module.css";

/** The label of a control, which refers to its id. */
export const Label = ({ id, children }: { id: string; children?: ReactNode }) => (
  <div id={id} className={styles.label}>
    {children}
  </div>
);
