import type { ReactNode } from "react";
import { classNames } from "#app/du-do/index.ts";
import styles from "./gallery.module.css";

type SampleProps = {
  title: string;
  /** Uses the whole row. */
  wide?: boolean;
  /** Without the card around it, for components with their own background. */
  bare?: boolean;
  /** Places the states below each other. */
  stacked?: boolean;
  /** Aligns the states by their upper edges. */
  top?: boolean;
  children: ReactNode;
};

/** One component, with its states beside each other. */
export const Sample = ({ title, wide, bare, stacked, top, children }: SampleProps) => (
  <figure className={classNames(styles.sample, wide && styles.wide, bare && styles.bare)}>
    <figcaption className={styles.caption}>{title}</figcaption>
    <div className={classNames(styles.states, stacked && styles.stacked, top && styles.top)}>{children}</div>
  </figure>
);
