import { useIntl } from "react-intl";
import { T } from "#app/i18n/T.tsx";
import { PassphraseForm } from "./PassphraseForm.tsx";

/** The wallet finds its accounts while it synchronises, and needs its private passphrase for that. */
export const DiscoverAccounts = ({ onSendSetPassphrase }: { onSendSetPassphrase: (passPhrase: string) => void }) => {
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
