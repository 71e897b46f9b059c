/*
 * Renders a dialog with one checkbox and two outcomes. The choice lives in local state and reaches
 * the caller only through Save, which hands the current value to onSubmit. The close mark, the Ask
 * me later button and the modal's own cancelling all call onCancelModal, which carries no value.
 * Whether the dialog is visible is up to the caller, through show.
 */
import { useState } from "react";
import { CvUiButton } from "#app/components/buttons/CvUiButton/CvUiButton.tsx";
import { InvisibleCvUiButton } from "#app/components/buttons/InvisibleCvUiButton/InvisibleCvUiButton.tsx";
import { Checkbox } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import { CloseMark } from "../Modal/CloseMark.tsx";
import { Modal, ModalTitle } from "../Modal/Modal.tsx";
import styles from "./AutoWalletLaunchingModal.module.css";

type Props = { show?: boolean; onSubmit: (autoOpenWallet: boolean) => void; onCancelModal: () => void };

/** Asks whether wallets should open automatically from now on. Both answers also open the current one. */
export const AutoWalletLaunchingModal = ({ show, onSubmit, onCancelModal }: Props) => {
  // Starts ticked, so Save without touching the checkbox submits true, and after one click it
  // submits false. The state belongs to this component, so an unsaved choice lasts as long as it
  // stays mounted.
  const [autoOpenWallet, setAutoOpenWallet] = useState(true);
  return (
    <Modal show={show} className={styles.modal} onCancelModal={onCancelModal}>
      <CloseMark onClick={onCancelModal} />
      <ModalTitle className={styles.title}>
        <T id="autoWalletLaunching.title" m="Automatic Wallet Launching" />
      </ModalTitle>
      <Checkbox
        id="autostart"
        checked={autoOpenWallet}
        onChange={() => setAutoOpenWallet(!autoOpenWallet)}
        label={<T id="autoWalletLaunching.checkboxLabel" m="Launch wallet immediately after loading completes" />}
        description={<T id="autoWalletLaunching.checkboxDesc" m="You’ll be able to change this later in Settings." />}
      />
      <div className={styles.buttons}>
        <InvisibleCvUiButton onClick={onCancelModal}>
          <T id="autoWalletLaunching.askMeLater" m="Ask me later" />
        </InvisibleCvUiButton>
        <CvUiButton onClick={() => onSubmit(autoOpenWallet)}>
          <T id="autoWalletLaunching.save" m="Save" />
        </CvUiButton>
      </div>
    </Modal>
  );
};
