/*
 * Adds a field for the exchange's passphrase to the passphrase dialog and submits both together.
 * The typed value lives in an inner component that exists only while the dialog is shown.
 */
import { useState } from "react";
import { useIntl } from "react-intl";
import { PasswordInput } from "#app/components/inputs/PasswordInput/PasswordInput.tsx";
import { ShowError } from "#app/components/shared/ShowError/ShowError.tsx";
import { T } from "#app/i18n/T.tsx";
import { PassphraseModal, type PassphraseModalProps } from "../PassphraseModal/PassphraseModal.tsx";

export type AppPassAndPassphraseModalProps = Omit<PassphraseModalProps, "onSubmit" | "parentIsValid" | "children"> & {
  onSubmit: (passphrase: string | null, exchange: { appPassphrase: string }) => unknown;
};

const AppPassAndPassphraseModalContent = ({ onSubmit, ...props }: AppPassAndPassphraseModalProps) => {
  const { formatMessage } = useIntl();
  // Null until something is typed. A field that was filled and then emptied is just as invalid,
  // but only that case shows the error.
  const [appPassphrase, setAppPassphrase] = useState<string | null>(null);
  const isEmptied = appPassphrase === "";
  return (
    <PassphraseModal
      {...props}
      parentIsValid={Boolean(appPassphrase)}
      onSubmit={(passphrase) => {
        // Nothing is submitted without the second passphrase; the check also narrows the type from
        // null for the call below.
        if (!appPassphrase) return;
        try {
          onSubmit(passphrase, { appPassphrase });
        } finally {
          // Runs even when onSubmit throws, so the passphrase doesn't stay in the state. Null
          // marks the field as untouched again, so clearing it raises no error.
          setAppPassphrase(null);
        }
      }}
    >
      <PasswordInput
        id="appPassphrase"
        newBiggerFontStyle
        required
        label={<T id="appPassphrase.newPassphrase" m="DEX Passphrase" />}
        placeholder={formatMessage({
          id: "appPassphrase.newPassphrasePlaceholder",
          defaultMessage: "Write your DEX Passphrase",
        })}
        value={appPassphrase}
        onChange={({ target }) => setAppPassphrase(target.value)}
        // only the first field submits
        onKeyDownSubmit={(event) => event.preventDefault()}
        showErrors={isEmptied}
      />
      <ShowError error={isEmptied && <T id="error.empty.fields.app.pass" m="Fill all fields." />} />
    </PassphraseModal>
  );
};

/** Asks for the wallet's private passphrase and the exchange's password. */
export const AppPassAndPassphraseModal = ({ show = true, ...props }: AppPassAndPassphraseModalProps) =>
  show ? <AppPassAndPassphraseModalContent {...props} /> : null;
