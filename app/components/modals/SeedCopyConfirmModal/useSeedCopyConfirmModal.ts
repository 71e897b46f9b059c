/*
 * Keeps the phrase to type and the text typed so far, and wraps the parent's two handlers so that
 * either answer also clears the text.
 */
import { useState } from "react";
import type { IntlShape } from "react-intl";

/** `copyConfirmationPhrase` stays as it was when the dialog was made, whatever the language does meanwhile. */
export const useSeedCopyConfirmModal = (
  onSubmit: () => void,
  onCancelModal: () => void,
  formatMessage: IntlShape["formatMessage"],
) => {
  // The initializer runs on mount only, so later renders do not format the phrase again.
  const [copyConfirmationPhrase] = useState(() =>
    formatMessage({
      id: "seedCopyConfirmModal.copyConfirmationPhrase",
      defaultMessage: "I understand the risks",
    }),
  );
  const [typedConfirmationPhrase, onTypedConfirmationPhraseChanged] = useState("");
  // Clears after `act` returns; if it throws, the text stays.
  const andForget = (act: () => void) => () => {
    act();
    onTypedConfirmationPhraseChanged("");
  };
  return {
    copyConfirmationPhrase,
    typedConfirmationPhrase,
    onTypedConfirmationPhraseChanged,
    onSubmitCallback: andForget(onSubmit),
    onCancelModalCallback: andForget(onCancelModal),
  };
};
