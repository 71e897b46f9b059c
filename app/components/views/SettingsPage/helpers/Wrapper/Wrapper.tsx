import type { ReactNode } from "react";
import { classNames } from "#app/du-do/index.ts";
import styles from "./Wrapper.module.css";

/** A tab's groups: beside each other where there is room. */
export const Wrapper = ({ className, children }: { className?: string; children?: ReactNode }) => (
  <div className={classNames(styles.wrapper, className)}>{children}</div>
);
