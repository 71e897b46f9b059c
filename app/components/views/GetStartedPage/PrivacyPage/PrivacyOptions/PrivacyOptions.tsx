import type { ReactNode } from "react";
import { classNames } from "#app/du-do/index.ts";
import styles from "./PrivacyOptions.module.css";

/** The container of the cards. */
export const PrivacyOptions = ({ className, children }: { className?: string; children: ReactNode }) => (
  <div className={classNames(styles.options, className)}>{children}</div>
);
