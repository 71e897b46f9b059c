import type { ReactNode } from "react";
import { InvisibleButton, KeyBlueButton } from "#app/components/buttons/index.ts";
import { BackBtnMsg } from "../../../messages/index.ts";
import styles from "./ButtonsBar.module.css";

type Props = {
  disabled?: boolean;
  onClick: () => void;
  onBackClick: () => void;
  message: ReactNode;
  backMessage?: ReactNode;
};

/** On, and back. */
export const ButtonsBar = ({ disabled, onClick, onBackClick, message, backMessage = <BackBtnMsg /> }: Props) => (
  <div className={styles.buttonsBar}>
    <KeyBlueButton className={styles.primaryButton} disabled={disabled} onClick={onClick}>
      {message}
    </KeyBlueButton>
    <InvisibleButton className={styles.backButton} onClick={onBackClick}>
      {backMessage}
    </InvisibleButton>
  </div>
);
