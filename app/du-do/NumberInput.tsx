import type { ComponentProps } from "react";
import { classNames } from "./classNames.ts";
import styles from "./NumberInput.module.css";

/** A small box for a number. */
export const NumberInput = ({ className, ...props }: ComponentProps<"input">) => (
  <input type="number" className={classNames(styles.input, className)} {...props} />
);
