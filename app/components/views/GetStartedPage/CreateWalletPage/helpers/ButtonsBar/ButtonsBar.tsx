import type { ReactNode } from "react";
import { InvisibleButton, KeyBlueButton } from "#app/components/buttons/index.ts";
import { classNames } from "#app/du-do/index.ts";
import { BackBtnMsg } from "../../../messages/index.ts";
import styles from "./ButtonsBar.module.css";

type Props = {
  disabled?: boolean;
  onClick: () => void;
  onBackClick: () => void;
  message: ReactNode;
  backMessage?: ReactNode;
  /** For a long form: the bar is sticky at the lower edge while the form scrolls. */
  staysInView?: boolean;
};

/** The buttons for continuing and going back. */
export const ButtonsBar = ({
  disabled,
  onClick,
  onBackClick,
  message,
  backMessage = <BackBtnMsg />,
  staysInView,
}: Props) => (
  <div className={classNames(styles.buttonsBar, staysInView && styles.inView)}>
    <KeyBlueButton className={styles.primaryButton} disabled={disabled} onClick={onClick}>
      {message}
    </KeyBlueButton>
    <InvisibleButton onClick={onBackClick}>{backMessage}</InvisibleButton>
  </div>
);
