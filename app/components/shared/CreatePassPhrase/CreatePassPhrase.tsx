/*
 * Keeps both entries in local state and tells the owner the passphrase through onChange whenever
 * the result changes. PassPhraseInputs draws the fields and gets the values, the setters and the
 * validity from here.
 */
import { type KeyboardEvent, useEffect, useEffectEvent, useState } from "react";
import { PassPhraseInputs } from "./PassPhraseInputs.tsx";

type Props = {
  /** Called with the passphrase once both entries match, and otherwise with an empty text. */
  onChange: (passPhrase: string) => void;
  /**
   * Receives no passphrase and is called even if the entries differ, so the owner has to go by the
   * last value from onChange.
   */
  onSubmit?: () => void;
};

/** Asks for a new private passphrase twice. */
export const CreatePassPhrase = ({ onChange, onSubmit }: Props) => {
  const [passPhrase, setPassPhrase] = useState("");
  const [passPhraseVerification, setPassPhraseVerification] = useState("");
  const [hasFailedAttempt, setHasFailedAttempt] = useState(false);
  const isValid = passPhrase !== "" && passPhrase === passPhraseVerification;
  // Gives the effect the latest onChange without making it a dependency, so a handler that is new
  // in each render does not cause another report.
  const report = useEffectEvent(onChange);

  // Also runs after the first render and then reports an empty text. When a later edit breaks the
  // match, the empty text replaces the passphrase reported before.
  useEffect(() => report(isValid ? passPhrase : ""), [isValid, passPhrase]);

  return (
    <PassPhraseInputs
      passPhrase={passPhrase}
      setPassPhrase={(typed) => {
        // Set by the first edit and not reset, so an untouched field shows no error.
        setHasFailedAttempt(true);
        setPassPhrase(typed);
      }}
      passPhraseVerification={passPhraseVerification}
      setPassPhraseVerification={setPassPhraseVerification}
      hasFailedAttempt={hasFailedAttempt}
      isValid={isValid}
      onKeyDownSubmit={(event: KeyboardEvent) => {
        // Each field is in a form, which the browser would otherwise submit on the enter key.
        event.preventDefault();
        onSubmit?.();
      }}
    />
  );
};
