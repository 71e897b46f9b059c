import { useState } from "react";

export type PassphraseModalState = {
  onSubmit: (passPhrase: string | null) => unknown;
  onCancelModal?: () => void;
  /** Whether the caller's own fields are valid; ignored if missing. */
  parentIsValid?: boolean;
  passphraseNotRequired?: boolean;
};

/** The typed text is stored only here, until it is passed on or the dialog closes. */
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
