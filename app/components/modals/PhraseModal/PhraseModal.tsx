/*
 * Draws a warning that can be confirmed only once the typed text matches a phrase. The phrase, the
 * typed text and both callbacks come from useSeedCopyConfirmModal, while the caller adds the
 * texts. Each change in the field goes back to that hook's state, and the next render compares the
 * new text with the phrase.
 */
import type { ReactNode } from "react";
import { DangerButton } from "#app/components/buttons/DangerButton/DangerButton.tsx";
import { InvisibleButton } from "#app/components/buttons/InvisibleButton/InvisibleButton.tsx";
import { TextInput } from "#app/components/inputs/Input/Input.tsx";
import Documentation from "#app/components/shared/Documentation/index.ts";
import { classNames } from "#app/du-do/index.ts";
import { Modal, ModalTitle } from "../Modal/Modal.tsx";
import styles from "./PhraseModal.module.css";
import type { useSeedCopyConfirmModal } from "./useSeedCopyConfirmModal.ts";

/**
 * Built on the hook's return type, so a value added to the hook's result becomes a prop here as
 * well.
 */
type Props = ReturnType<typeof useSeedCopyConfirmModal> & {
  show?: boolean;
  className?: string;
  title: ReactNode;
  /** The in-app document with the warning. */
  document: string;
  /** The instruction that contains the phrase. */
  instruction: (phrase: ReactNode) => ReactNode;
  cancelLabel: ReactNode;
  cancelAriaLabel?: string;
  confirmLabel: ReactNode;
};

/** A warning that the user confirms by typing a phrase. */
export const PhraseModal = ({
  show,
  className,
  title,
  document,
  instruction,
  cancelLabel,
  cancelAriaLabel,
  confirmLabel,
  copyConfirmationPhrase,
  typedConfirmationPhrase,
  onTypedConfirmationPhraseChanged,
  onSubmitCallback,
  onCancelModalCallback,
}: Props) => {
  const isConfirmed = typedConfirmationPhrase.toLowerCase() === copyConfirmationPhrase.toLowerCase();
  // Without onCancelModal the Escape key does nothing either, so the user answers with the two
  // buttons, or with Enter once the phrase matches.
  return (
    // a click outside must not count as an answer
    <Modal show={show} className={classNames(styles.box, className)}>
      <ModalTitle className={styles.title}>{title}</ModalTitle>
      <Documentation name={document} className={styles.warningText} />
      <div className={styles.contentInput}>
        <label htmlFor="confirmInput">
          {instruction(<span className={classNames(styles.phrase, "mono")}>&apos;{copyConfirmationPhrase}&apos;</span>)}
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
        <InvisibleButton ariaLabel={cancelAriaLabel} onClick={onCancelModalCallback}>
          {cancelLabel}
        </InvisibleButton>
        <DangerButton disabled={!isConfirmed} onClick={onSubmitCallback}>
          {confirmLabel}
        </DangerButton>
      </div>
    </Modal>
  );
};
