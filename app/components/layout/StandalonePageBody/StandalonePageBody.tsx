/*
 * Wraps the content of a standalone page in its styled body.
 */
import type { ReactNode } from "react";
import styles from "./StandalonePageBody.module.css";

export const StandalonePageBody = ({ children }: { children?: ReactNode }) => (
  <div className={styles.body}>{children}</div>
);
