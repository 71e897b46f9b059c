/*
 * Draws the seed copy confirmation from the state and callbacks of `useSeedCopyConfirmModal`. The
 * typed text goes up through `onTypedConfirmationPhraseChanged` and comes back as a prop, and each
 * render compares it with the wanted phrase. The result guards both ways to confirm, the button
 * and the Enter key.
 */
import { DangerButton } from "#app/components/buttons/DangerButton/DangerButton.tsx";
import { InvisibleButton } from "#app/components/buttons/InvisibleButton/InvisibleButton.tsx";
import { TextInput } from "#app/components/inputs/Input/Input.tsx";
import Documentation from "#app/components/shared/Documentation/index.ts";
import { classNames } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import { Modal, ModalTitle } from "../Modal/Modal.tsx";
import styles from "./SeedCopyConfirmModalContent.module.css";
import type { useSeedCopyConfirmModal } from "./useSeedCopyConfirmModal.ts";

/**
 * Taken from the hook's return type, so a field renamed there fails type checking here.
 */
type Props = ReturnType<typeof useSeedCopyConfirmModal> & { show?: boolean };

export const SeedCopyConfirmModalContent = ({
  show,
  copyConfirmationPhrase,
  typedConfirmationPhrase,
  onTypedConfirmationPhraseChanged,
  onSubmitCallback,
  onCancelModalCallback,
}: Props) => {
  // Letter case is ignored but spaces count: "i understand the risks" passes, while the same words
  // with a trailing space do not.
  const isConfirmed = typedConfirmationPhrase.toLowerCase() === copyConfirmationPhrase.toLowerCase();
  // The Enter handler needs its own `isConfirmed` test, because disabling the button does not stop
  // the key. Cancelling goes through the toolbar button, as `Modal` gets no cancel handler.
  return (
    // a careless click outside must not be taken for an answer
    <Modal show={show} className={styles.confirmSeedCopy}>
      <ModalTitle className={styles.titleWarningCopyModal}>
        <T id="seedCopyConfirm.titleWarning" m="Seed Clipboard Copy Warning" />
      </ModalTitle>
      <Documentation name="SeedCopyWarning" className={styles.warningText} />
      <div className={styles.contentInput}>
        <label htmlFor="confirmInput">
          <T
            id="seedCopyConfirmModal.confirmPhraseInstruction"
            m="Please type {confirmationPhrase} to copy the seed."
            values={{
              confirmationPhrase: (
                <span className={classNames(styles.phrase, "mono")}>&apos;{copyConfirmationPhrase}&apos;</span>
              ),
            }}
          />
        </label>
        <TextInput
          id="confirmInput"
          autoFocus
          value={typedConfirmationPhrase}
          onChange={({ target }) => onTypedConfirmationPhraseChanged(target.value)}
          onKeyDownSubmit={() => isConfirmed && onSubmitCallback()}
        />
      </div>
      <div className={styles.toolbar}>
        <InvisibleButton className={styles.closeButton} ariaLabel="Cancel seed copy" onClick={onCancelModalCallback}>
          <T id="seedCopyConfirm.btnCancel" m="Cancel" />
        </InvisibleButton>
        <DangerButton className={styles.confirmButton} disabled={!isConfirmed} onClick={onSubmitCallback}>
          <T id="seedCopyConfirm.btnConfirm" m="Confirm Seed Copy" />
        </DangerButton>
      </div>
    </Modal>
  );
};
