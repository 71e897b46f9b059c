/*
 * Keeps the state of a dialog that is confirmed by typing a translated phrase. Both returned
 * callbacks run the caller's action and then clear the typed text, so a dialog that stays mounted
 * starts empty next time.
 */
import { useState } from "react";
import { useIntl } from "react-intl";

type Phrase = { id: string; defaultMessage: string };

/** `copyConfirmationPhrase` keeps the language in which the dialog was created. */
export const useSeedCopyConfirmModal = (onSubmit: () => void, onCancelModal: () => void, phrase: Phrase) => {
  const { formatMessage } = useIntl();
  // The initializer runs on the first render only, so a different phrase passed later is ignored.
  const [copyConfirmationPhrase] = useState(() => formatMessage(phrase));
  const [typedConfirmationPhrase, onTypedConfirmationPhraseChanged] = useState("");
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
