import type { ReactNode } from "react";
import styles from "./InlineField.module.css";

export const InlineField = ({ label, children }: { label: ReactNode; children?: ReactNode }) => (
  // biome-ignore lint/a11y/noLabelWithoutControl: the field is passed as a child
  <label className={styles.inlineField}>
    {label}
    <div className={styles.field}>{children}</div>
  </label>
);
