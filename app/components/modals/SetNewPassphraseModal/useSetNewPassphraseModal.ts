/*
 * Holds both entries of a new passphrase, judges whether they agree, and clears them on submit or
 * cancel.
 */
import { useState } from "react";

type Handlers = { onSubmit: (passphrase: string) => unknown; onCancelModal?: () => void };

/** The typed text is stored only here, until it is passed on or the dialog closes. */
export const useSetNewPassphraseModal = ({ onSubmit, onCancelModal }: Handlers) => {
  // Null means untouched, unlike an emptied field.
  const [passphrase, setPassphrase] = useState<string | null>(null);
  const [confirmPrivPass, setConfirmPrivPass] = useState<string | null>(null);
  // Two untouched fields are equal as well, hence the first test.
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
      // `finally` clears the entries even when `onSubmit` throws.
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
