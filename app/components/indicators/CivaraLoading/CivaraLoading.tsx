import styles from "./CivaraLoading.module.css";

/** For proposals on their way. */
export const CivaraLoading = () => (
  <div className={styles.civaraLoading} role="progressbar" aria-label="Loading proposals" />
);
