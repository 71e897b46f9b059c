/*
 * Shows a seed's error beside an icon, with the alert role so that screen readers announce it.
 */
import type { ReactNode } from "react";
import { Icon } from "#app/du-do/index.ts";
import styles from "./SeedError.module.css";

export const SeedError = ({ children }: { children?: ReactNode }) => (
  <div className={styles.seedError} role="alert">
    <Icon type="alert" width={18} />
    <span>{children}</span>
  </div>
);
