/*
 * Makes the user type a phrase before the parent's `onSubmit` may copy a seed. The component
 * supplies the texts and styles, `PhraseModal` draws them, and the hook's result is spread into it
 * as the remaining props. Both handlers are handed to the hook rather than to the modal directly.
 */
import { T } from "#app/i18n/T.tsx";
import { PhraseModal } from "../PhraseModal/PhraseModal.tsx";
import { useSeedCopyConfirmModal } from "../PhraseModal/useSeedCopyConfirmModal.ts";
import styles from "./SeedCopyConfirmModal.module.css";

type Props = { show?: boolean; onSubmit: () => void; onCancelModal: () => void };

/**
 * A react-intl message descriptor, not text. It sits outside the component, so each render passes
 * the same object.
 */
const phrase = { id: "seedCopyConfirmModal.copyConfirmationPhrase", defaultMessage: "I understand the risks" };

/**
 * A confirmation before a seed is copied to the clipboard, where every program can read it. The parent component does
 * the copying.
 */
export const SeedCopyConfirmModal = ({ show, onSubmit, onCancelModal }: Props) => (
  <PhraseModal
    show={show}
    className={styles.confirmSeedCopy}
    title={<T id="seedCopyConfirm.titleWarning" m="Seed Clipboard Copy Warning" />}
    document="SeedCopyWarning"
    instruction={(confirmationPhrase) => (
      <T
        id="seedCopyConfirmModal.confirmPhraseInstruction"
        m="Please type {confirmationPhrase} to copy the seed."
        values={{ confirmationPhrase }}
      />
    )}
    cancelLabel={<T id="seedCopyConfirm.btnCancel" m="Cancel" />}
    cancelAriaLabel="Cancel seed copy"
    confirmLabel={<T id="seedCopyConfirm.btnConfirm" m="Confirm Seed Copy" />}
    {...useSeedCopyConfirmModal(onSubmit, onCancelModal, phrase)}
  />
);
