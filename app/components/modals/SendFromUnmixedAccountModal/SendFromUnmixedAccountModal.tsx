/*
 * Asks for a typed phrase before the parent's `onSubmit` enables sending from unmixed accounts.
 * The texts and the document name are set here, while `PhraseModal` does the drawing. The phrase
 * and both handlers go through the hook, whose result fills in the modal's other props.
 */
import { T } from "#app/i18n/T.tsx";
import { PhraseModal } from "../PhraseModal/PhraseModal.tsx";
import { useSeedCopyConfirmModal } from "../PhraseModal/useSeedCopyConfirmModal.ts";
import styles from "./SendFromUnmixedAccountModal.module.css";

type Props = { show?: boolean; onSubmit: () => void; onCancelModal: () => void };

/**
 * The message id belongs to this dialog, so its phrase can be translated separately from the seed
 * copy dialog's, though the default texts are equal.
 */
const phrase = { id: "sendFromUnmixedModal.copyConfirmationPhrase", defaultMessage: "I understand the risks" };

/** A confirmation before unmixed coins can be spent. */
export const SendFromUnmixedAccountModal = ({ show, onSubmit, onCancelModal }: Props) => (
  <PhraseModal
    show={show}
    className={styles.confirmSendFromUnmixed}
    title={<T id="SendFromUnmixed.titleWarning" m="Sending from Unmixed Accounts" />}
    document="SendFromUnmixedInfo"
    instruction={(confirmationPhrase) => (
      <T
        id="SendFromUnmixed.confirmPhraseInstruction"
        m="Please type {confirmationPhrase} to allow sending from unmixed accounts."
        values={{ confirmationPhrase }}
      />
    )}
    cancelLabel={<T id="SendFromUnmixed.btnCancel" m="Cancel" />}
    confirmLabel={<T id="SendFromUnmixed.btnConfirm" m="Enable sending from unmixed accounts" />}
    {...useSeedCopyConfirmModal(onSubmit, onCancelModal, phrase)}
  />
);
