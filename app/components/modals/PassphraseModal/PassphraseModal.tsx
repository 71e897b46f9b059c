import { PassphraseModalContent, type PassphraseModalContentProps } from "./PassphraseModalContent.tsx";
import { type PassphraseModalState, usePassphraseModal } from "./usePassphraseModal.ts";

type Shown = Omit<
  PassphraseModalContentProps,
  "passPhrase" | "setPassPhrase" | "isValid" | "onSubmit" | "onCancelModal"
>;
export type PassphraseModalProps = PassphraseModalState & Shown;

const OpenPassphraseModal = ({ onSubmit, onCancelModal, parentIsValid, ...props }: PassphraseModalProps) => {
  const { passphraseNotRequired } = props;
  const { submit, cancel, ...state } = usePassphraseModal({
    onSubmit,
    onCancelModal,
    parentIsValid,
    passphraseNotRequired,
  });
  return <PassphraseModalContent {...props} {...state} onSubmit={submit} onCancelModal={cancel} />;
};

/** Asks for the wallet's private passphrase, passes it to the caller and forgets it. */
export const PassphraseModal = ({ show = true, ...props }: PassphraseModalProps) =>
  // however the dialog closes, the typed text is cleared
  show ? <OpenPassphraseModal {...props} /> : null;
