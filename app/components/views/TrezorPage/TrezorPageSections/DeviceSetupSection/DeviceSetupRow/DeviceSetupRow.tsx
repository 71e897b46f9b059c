/*
 * Lays out one device action as a row with icon, title, explanation and button. It has no state;
 * the caller supplies the action and the busy flag.
 */
import type { ReactNode } from "react";
import { KeyBlueButton } from "#app/components/buttons/index.ts";
import { Documentation } from "#app/components/shared/index.ts";
import { classNames } from "#app/du-do/index.ts";
import styles from "./DeviceSetupRow.module.css";

/**
 * Each documentName needs a class of the same name in the CSS module, because the icon is looked
 * up with it.
 */
type Props = {
  /** Also determines the row's icon. */
  documentName: "TrezorWipeDevice" | "TrezorRecoverDevice" | "TrezorInitDevice" | "TrezorBackupDevice";
  title: ReactNode;
  buttonLabel: ReactNode;
  /**
   * Disables the button and shows it as loading, so a row cannot start its action while another
   * one is running.
   */
  isBusy: boolean;
  onClick: () => void;
};

export const DeviceSetupRow = ({ documentName, title, buttonLabel, isBusy, onClick }: Props) => (
  <div className={styles.deviceSetupRow}>
    <div className={classNames(styles.icon, styles[documentName])} />
    <div>
      <h3 className={styles.title}>{title}</h3>
      <Documentation name={documentName} className={styles.documentation} />
    </div>
    <KeyBlueButton className={styles.button} disabled={isBusy} loading={isBusy} onClick={onClick}>
      {buttonLabel}
    </KeyBlueButton>
  </div>
);
