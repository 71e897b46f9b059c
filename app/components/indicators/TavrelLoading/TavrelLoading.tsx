import { classNames } from "#app/du-do/index.ts";
import styles from "./TavrelLoading.module.css";

/** Stands where a screen's content is going to be. */
export const TavrelLoading = ({ hidden, className }: { hidden?: boolean; className?: string }) => (
  <div
    className={classNames(styles.tavrelLoading, className, hidden && styles.hidden)}
    role="progressbar"
    aria-label="Loading"
  />
);
