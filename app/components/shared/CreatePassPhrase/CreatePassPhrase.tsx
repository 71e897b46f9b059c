import { type KeyboardEvent, useEffect, useEffectEvent, useState } from "react";
import { PassPhraseInputs } from "./PassPhraseInputs.tsx";

type Props = {
  /** Gets the passphrase once it was repeated, and an empty text as long as it wasn't. */
  onChange: (passPhrase: string) => void;
  onSubmit?: () => void;
};

/** A new private passphrase, typed twice. */
export const CreatePassPhrase = ({ onChange, onSubmit }: Props) => {
  const [passPhrase, setPassPhrase] = useState("");
  const [passPhraseVerification, setPassPhraseVerification] = useState("");
  const [hasFailedAttempt, setHasFailedAttempt] = useState(false);
  const isValid = passPhrase !== "" && passPhrase === passPhraseVerification;
  const report = useEffectEvent(onChange);

  useEffect(() => report(isValid ? passPhrase : ""), [isValid, passPhrase]);

  return (
    <PassPhraseInputs
      passPhrase={passPhrase}
      setPassPhrase={(typed) => {
        setHasFailedAttempt(true);
        setPassPhrase(typed);
      }}
      passPhraseVerification={passPhraseVerification}
      setPassPhraseVerification={setPassPhraseVerification}
      hasFailedAttempt={hasFailedAttempt}
      isValid={isValid}
      onKeyDownSubmit={(event: KeyboardEvent) => {
        event.preventDefault();
        onSubmit?.();
      }}
    />
  );
};
