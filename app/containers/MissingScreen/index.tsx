import { T } from "#app/i18n/T.tsx";
import styles from "./MissingScreen.module.css";

/** Replaces a feature's screen that does not exist yet. */
export const MissingScreen = () => (
  <p className={styles.text}>
    <T id="page.notInThisVersion" m="This page is not part of this version yet." />
  </p>
);
