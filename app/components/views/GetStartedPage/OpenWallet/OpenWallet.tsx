/*
 * Turns the outcome of an attempt to open the wallet into the next step of the start.
 * PassphraseForm calls open with the typed text; success continues, a request for the private
 * passphrase leads to account discovery, and other failures are reported through onSendError.
 * Because open catches a rejection of onOpenWallet, the form's own await goes on normally and the
 * form can be used again.
 */
import { useIntl } from "react-intl";
import { OPENWALLET_FAILED_INPUT, OPENWALLET_INPUTPRIVPASS } from "#app/actions/WalletLoaderActions.ts";
import { T } from "#app/i18n/T.tsx";
import { WalletClosed } from "#app/store/index.ts";
import { PassphraseForm } from "./PassphraseForm.tsx";

type Props = {
  onOpenWallet: (publicPassphrase: string, isRetry: boolean) => Promise<unknown>;
  onSendContinue: () => void;
  onSendError: (error?: unknown) => void;
  onSendDiscoverAccountsPassInput: () => void;
};

/** Asks for the public passphrase of an encrypted wallet, and opens it. */
export const OpenWallet = ({ onOpenWallet, onSendContinue, onSendError, onSendDiscoverAccountsPassInput }: Props) => {
  const { formatMessage } = useIntl();
  const open = async (publicPassphrase: string) => {
    try {
      // Every attempt from this form passes isRetry as true, even the first one.
      await onOpenWallet(publicPassphrase, true);
      // clears the error of an earlier attempt
      onSendError();
      onSendContinue();
    } catch (error) {
      // the command that closed the wallet navigates
      if (error instanceof WalletClosed) return;
      // Both constants are compared by identity, so the rejection must carry them as they are and
      // not wrapped in an Error.
      if (error === OPENWALLET_INPUTPRIVPASS) {
        // Needing the private passphrase isn't reported as an error, so an earlier message is
        // removed before the switch.
        onSendError();
        onSendDiscoverAccountsPassInput();
      } else if (error === OPENWALLET_FAILED_INPUT) {
        onSendError(<T id="getStarted.decrypt.error" m="Wrong public passphrase inserted." />);
      } else onSendError(error);
    }
  };
  return (
    <PassphraseForm
      id="publicPassPhraseInput"
      info={
        <T
          id="getStarted.decrypt.info"
          m="This wallet is encrypted, please enter the public passphrase to decrypt it."
        />
      }
      label={<T id="getStarted.decrypt.label" m="Decrypt Wallet" />}
      placeholder={formatMessage({
        id: "getStarted.decrypt.publicPassphrasePlaceholder",
        defaultMessage: "Public Passphrase",
      })}
      button={<T id="decryptWalletForm.openBtn" m="Open Wallet" />}
      onSubmit={open}
    />
  );
};
