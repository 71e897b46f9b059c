import { memo } from "react";
import { InfoDocModalButton } from "#app/components/buttons/index.ts";
import styles from "./SubtitleInfoIcon.module.css";

/** A tooltip that explains the accounts' balances. */
export const SubtitleInfoIcon = memo(() => (
  <div className={styles.titleButtonsArea}>
    <InfoDocModalButton document="BalanceOverviewInfo" modalClassName={styles.infoFields} double draggable />
  </div>
));
