/*
 * Gives PassphraseForm the texts for the private passphrase and passes onSendSetPassphrase on as
 * its submit handler. The form awaits whatever that callback returns, so it stays in its waiting
 * state only as long as a returned promise is pending.
 */
import { useIntl } from "react-intl";
import { T } from "#app/i18n/T.tsx";
import { PassphraseForm } from "./PassphraseForm.tsx";

/** Asks for the private passphrase, which the wallet needs to discover its accounts while it synchronises. */
export const DiscoverAccounts = ({ onSendSetPassphrase }: { onSendSetPassphrase: (passPhrase: string) => void }) => {
  // The placeholder has to be a plain string, so it is formatted here, while the other texts can
  // be T elements.
  const { formatMessage } = useIntl();
  return (
    <PassphraseForm
      id="privatePassphraseInput"
      info={
        <T
          id="getStarted.passphrase.info"
          m="The accounts for this wallet haven't been discovered yet. Please enter the wallet's private passphrase to perform account discovery."
        />
      }
      label={<T id="getStarted.discoverAccounts.passphrase" m="Private Passphrase" />}
      placeholder={formatMessage({
        id: "getStarted.decrypt.passphrasePlaceholder",
        defaultMessage: "Private Passphrase",
      })}
      button={<T id="passphraseForm.continueBtn" m="Continue" />}
      onSubmit={onSendSetPassphrase}
    />
  );
};
