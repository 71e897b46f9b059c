/*
 * Keeps the typed passphrase in component state and hands it to onSubmit. The button and the
 * input's submit key both go through submit, so one guard covers them. The texts and the id come
 * from the caller, which lets the same form ask for the public and for the private passphrase.
 */
import { type ReactNode, useState } from "react";
import { KeyBlueButton } from "#app/components/buttons/index.ts";
import { PasswordInput } from "#app/components/inputs/index.ts";
import { ButtonsBar, FormContainer, Input, Label, Row } from "../helpers/index.ts";
import styles from "./PassphraseForm.module.css";

type Props = {
  id: string;
  info: ReactNode;
  label: ReactNode;
  placeholder: string;
  button: ReactNode;
  /** Called with a text that is not empty. The form is disabled until its promise settles, and then cleared. */
  onSubmit: (passPhrase: string) => unknown;
};

/** Asks for a passphrase, without storing it. */
export const PassphraseForm = ({ id, info, label, placeholder, button, onSubmit }: Props) => {
  const [passPhrase, setPassPhrase] = useState("");
  const [isWaiting, setWaiting] = useState(false);
  const submit = async () => {
    // The submit key can arrive when the button is disabled, so both conditions are checked here:
    // an empty text, or a second press while the first call is still pending, does nothing.
    if (!passPhrase || isWaiting) return;
    setWaiting(true);
    await onSubmit(passPhrase);
    // This also runs after a failure that the caller has handled, so a wrong passphrase has to be
    // typed again from the start.
    setPassPhrase("");
    setWaiting(false);
  };
  return (
    <FormContainer>
      <p className={styles.info}>{info}</p>
      <Row>
        <Label>
          <label htmlFor={id}>{label}</label>
        </Label>
        <Input>
          <PasswordInput
            id={id}
            autoFocus
            placeholder={placeholder}
            value={passPhrase}
            onChange={({ target }) => setPassPhrase(target.value)}
            onKeyDownSubmit={(event) => {
              event.preventDefault();
              void submit();
            }}
          />
        </Input>
      </Row>
      <ButtonsBar>
        <KeyBlueButton disabled={!passPhrase} loading={isWaiting} onClick={submit}>
          {button}
        </KeyBlueButton>
      </ButtonsBar>
    </FormContainer>
  );
};
