import type { ReactNode } from "react";
import { classNames } from "#app/du-do/index.ts";
import styles from "./Frame.module.css";

type Props = { className?: string; children?: ReactNode };

/** The layout of all Lightning screens, in a single column. */
export const Column = ({ className, children }: Props) => (
  <div className={classNames(styles.column, className)}>{children}</div>
);

/** Controls or facts that belong together, one below the other. */
export const Panel = ({ className, children }: Props) => (
  <div className={classNames(styles.panel, className)}>{children}</div>
);

/** The buttons of a panel, aligned to the right. */
export const Actions = ({ children }: { children: ReactNode }) => <div className={styles.actions}>{children}</div>;
