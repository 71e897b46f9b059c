import { useState } from "react";

export type PassphraseModalState = {
  onSubmit: (passPhrase: string | null) => unknown;
  onCancelModal?: () => void;
  /** Whether the caller's own fields are right; it counts only where it is given. */
  parentIsValid?: boolean;
  passphraseNotRequired?: boolean;
};

/** What was typed lives here only, until it is handed over or the dialog is left. */
export const usePassphraseModal = ({
  onSubmit,
  onCancelModal,
  parentIsValid = true,
  passphraseNotRequired,
}: PassphraseModalState) => {
  const [passPhrase, setPassPhrase] = useState<string | null>(null);
  const isValid = parentIsValid && (Boolean(passphraseNotRequired) || Boolean(passPhrase));
  const reset = () => setPassPhrase(null);
  return {
    passPhrase,
    setPassPhrase,
    isValid,
    submit: () => {
      if (!isValid) return;
      try {
        onSubmit(passPhrase);
      } finally {
        reset();
      }
    },
    cancel: () => {
      reset();
      onCancelModal?.();
    },
  };
};
