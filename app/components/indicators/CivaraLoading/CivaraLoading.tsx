import { useIntl } from "react-intl";
import styles from "./CivaraLoading.module.css";

/** Shown while proposals are loading. */
export const CivaraLoading = () => (
  <div
    className={styles.civaraLoading}
    role="progressbar"
    aria-label={useIntl().formatMessage({ id: "loading.proposals", defaultMessage: "Loading proposals" })}
  />
);
