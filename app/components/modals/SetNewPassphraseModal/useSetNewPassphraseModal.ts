import { useState } from "react";

type Handlers = { onSubmit: (passphrase: string) => unknown; onCancelModal?: () => void };

/** What was typed lives here only, until it is handed over or the dialog is left. */
export const useSetNewPassphraseModal = ({ onSubmit, onCancelModal }: Handlers) => {
  const [passphrase, setPassphrase] = useState<string | null>(null);
  const [confirmPrivPass, setConfirmPrivPass] = useState<string | null>(null);
  const isValid = Boolean(passphrase) && passphrase === confirmPrivPass;
  const reset = () => {
    setPassphrase(null);
    setConfirmPrivPass(null);
  };
  return {
    passphrase,
    confirmPrivPass,
    setPassphrase,
    setConfirmPrivPass,
    isValid,
    onSubmitCallback: () => {
      if (!passphrase || !isValid) return;
      try {
        onSubmit(passphrase);
      } finally {
        reset();
      }
    },
    onCancelModalCallback: () => {
      reset();
      onCancelModal?.();
    },
  };
};
