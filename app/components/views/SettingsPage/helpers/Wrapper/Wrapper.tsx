import type { ReactNode } from "react";
import { classNames } from "#app/du-do/index.ts";
import styles from "./Wrapper.module.css";

/** The container of a tab's groups, in columns if there is enough space. */
export const Wrapper = ({ className, children }: { className?: string; children?: ReactNode }) => (
  <div className={classNames(styles.wrapper, className)}>{children}</div>
);
