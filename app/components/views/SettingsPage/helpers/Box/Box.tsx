import type { ReactNode } from "react";
import { classNames } from "#app/du-do/index.ts";
import styles from "./Box.module.css";

/** The background of a group of settings. */
export const Box = ({ className, children }: { className?: string; children?: ReactNode }) => (
  <div className={classNames(styles.box, className)}>{children}</div>
);
