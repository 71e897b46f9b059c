/*
 * Shows the privacy form in a dialog. The form gets no props and reports nothing back here, so the
 * close mark, the button, a click outside and the Escape key all do the same: they call
 * onCancelModal, and the parent then has to clear show.
 */
import { KeyBlueButton } from "#app/components/buttons/KeyBlueButton/KeyBlueButton.tsx";
import { PrivacyForm } from "#app/components/shared/PrivacyForm/index.ts";
import { T } from "#app/i18n/T.tsx";
import { CloseMark } from "../Modal/CloseMark.tsx";
import { Modal, ModalTitle } from "../Modal/Modal.tsx";
import styles from "./MixerSettingsModal.module.css";

type Props = { show?: boolean; onCancelModal?: () => void };

export const MixerSettingsModal = ({ show, onCancelModal }: Props) => (
  <Modal show={show} className={styles.mixerSettings} onCancelModal={onCancelModal}>
    <CloseMark onClick={onCancelModal} />
    <ModalTitle className={styles.title}>
      <T id="mixerSetting.header" m="Mixer Settings" />
    </ModalTitle>
    <PrivacyForm />
    <div className={styles.closeButton}>
      <KeyBlueButton onClick={onCancelModal}>
        <T id="mixerSettings.gotIt" m="Got it" />
      </KeyBlueButton>
    </div>
  </Modal>
);
