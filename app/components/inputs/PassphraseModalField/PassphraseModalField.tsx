import type { ReactNode } from "react";
import styles from "./PassphraseModalField.module.css";

/** A row of a dialog: a label and its field. */
export const PassphraseModalField = ({ label, children }: { label: ReactNode; children?: ReactNode }) => (
  <div className={styles.passphraseModalField}>
    <span className={styles.labelSpan}>{label}:</span>
    <div className={styles.field}>{children}</div>
  </div>
);
