import { classNames } from "#app/du-do/index.ts";
import styles from "./SimpleLoading.module.css";

/** A loading indicator with three dots, small enough for a button. */
export const SimpleLoading = ({ disabled }: { disabled?: boolean }) => (
  <span className={classNames(styles.spinner, disabled && styles.disabled)}>
    <span className={styles.bounce1} />
    <span className={styles.bounce2} />
    <span className={styles.bounce3} />
  </span>
);
