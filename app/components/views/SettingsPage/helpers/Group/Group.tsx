/*
 * Wraps its children in a div with the group's style and the caller's optional class.
 */
import type { ReactNode } from "react";
import { classNames } from "#app/du-do/index.ts";
import styles from "./Group.module.css";

export const Group = ({ className, children }: { className?: string; children?: ReactNode }) => (
  <div className={classNames(styles.group, className)}>{children}</div>
);
