/*
 * Asks for the name of a new account by adding a name field to the passphrase dialog. The name
 * lives in an inner component that is mounted only while the dialog is shown, so closing the
 * dialog discards it.
 */
import { useState } from "react";
import { useIntl } from "react-intl";
import { TextInput } from "#app/components/inputs/Input/Input.tsx";
import { T } from "#app/i18n/T.tsx";
import { PassphraseModal, type PassphraseModalProps } from "../PassphraseModal/PassphraseModal.tsx";

export type AddAccountModalProps = Omit<PassphraseModalProps, "onSubmit" | "parentIsValid" | "children"> & {
  onSubmit: (passphrase: string | null, name: string) => unknown;
};

const useAddAccountModal = () => {
  const [name, setName] = useState("");
  const [hasFailedAttempt, setFailedAttempt] = useState(false);
  return {
    name,
    isValid: name !== "",
    hasFailedAttempt,
    // The error needs a name that was typed and then deleted: an untouched field is invalid but
    // shows none. Once set, the flag stays until the reset.
    onChangeName: (typed: string) => {
      setName(typed);
      if (!typed) setFailedAttempt(true);
    },
    reset: () => {
      setName("");
      setFailedAttempt(false);
    },
  };
};

const OpenAddAccountModal = ({ onSubmit, ...props }: AddAccountModalProps) => {
  const { formatMessage } = useIntl();
  const { name, isValid, hasFailedAttempt, onChangeName, reset } = useAddAccountModal();
  return (
    <PassphraseModal
      {...props}
      parentIsValid={isValid}
      onSubmit={(passphrase) => {
        // The form is cleared even when onSubmit throws. A promise that it returns isn't awaited,
        // so the reset doesn't wait for its result.
        try {
          onSubmit(passphrase, name);
        } finally {
          reset();
        }
      }}
    >
      <TextInput
        id="name"
        type="text"
        newBiggerFontStyle
        required
        label={<T id="addAccountModal.label" m="New Account Name" />}
        placeholder={formatMessage({ id: "addAccountModal.placeholder", defaultMessage: "Write the new Account Name" })}
        value={name}
        onChange={({ target }) => onChangeName(target.value)}
        showErrors={hasFailedAttempt}
      />
    </PassphraseModal>
  );
};

export const AddAccountModal = ({ show = true, ...props }: AddAccountModalProps) =>
  show ? <OpenAddAccountModal {...props} /> : null;
