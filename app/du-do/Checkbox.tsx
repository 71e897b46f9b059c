/*
 * Wraps a native checkbox in its label, so a click on the text or description toggles it too;
 * className styles the label, and the remaining props reach the input.
 */
import type { ComponentProps, ReactNode } from "react";
import styles from "./Choice.module.css";
import { classNames } from "./classNames.ts";

type CheckboxProps = ComponentProps<"input"> & { label?: ReactNode; description?: ReactNode };

export const Checkbox = ({ label, description, className, ...props }: CheckboxProps) => (
  <label className={classNames(styles.choice, className)}>
    <input type="checkbox" className={styles.box} {...props} />
    <span className={styles.label}>{label}</span>
    {description && <span className={styles.description}>{description}</span>}
  </label>
);
