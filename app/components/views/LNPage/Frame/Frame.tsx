import type { ReactNode } from "react";
import { classNames } from "#app/du-do/index.ts";
import styles from "./Frame.module.css";

type Props = { className?: string; children?: ReactNode };

/** The one column that every Lightning screen is. */
export const Column = ({ className, children }: Props) => (
  <div className={classNames(styles.column, className)}>{children}</div>
);

/** Controls that belong together. */
export const Panel = ({ className, children }: Props) => (
  <div className={classNames(styles.panel, className)}>{children}</div>
);
