import { T } from "#app/i18n/T.tsx";
import styles from "./MissingScreen.module.css";

/** Stands where a feature's screen will come. */
export const MissingScreen = () => (
  <p className={styles.text}>
    <T id="page.notInThisVersion" m="This page is not part of this version yet." />
  </p>
);
