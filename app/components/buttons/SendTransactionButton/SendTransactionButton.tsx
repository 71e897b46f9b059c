import type { ReactNode } from "react";
import { T } from "#app/i18n/T.tsx";
import type { AccountOption } from "#app/selectors/accounts.ts";
import { KeyBlueButton } from "../KeyBlueButton/KeyBlueButton.tsx";
import { PassphraseModalButton } from "../ModalButton/modalButtons.ts";
import styles from "./SendTransactionButton.module.css";
import { useSendTransactionButton } from "./useSendTransactionButton.ts";

type Props = {
  /** There is no transaction, or it doesn't match the form. */
  disabled?: boolean;
  /** The account to send from. */
  account?: AccountOption;
  buttonLabel?: ReactNode;
  /** Called once a device was asked to sign; the result is reported later. */
  onSubmit?: () => void;
  /** The description in the passphrase dialog. */
  children?: ReactNode;
};

/**
 * Signs and publishes the built transaction: with the passphrase, or on the device that holds the keys. One that is
 * signed already is only published.
 */
export const SendTransactionButton = ({
  disabled,
  account,
  buttonLabel = <T id="send.sendBtn" m="Send" />,
  onSubmit,
  children,
}: Props) => {
  const { unsignedTransaction, signedTransaction, isSendingTransaction, isOnDevice, ...commands } =
    useSendTransactionButton();
  const state = { disabled: disabled || isSendingTransaction, loading: isSendingTransaction };

  if (signedTransaction) {
    return (
      <KeyBlueButton {...state} onClick={() => commands.onPublish(signedTransaction)}>
        {buttonLabel}
      </KeyBlueButton>
    );
  }
  if (isOnDevice) {
    const sign = () => {
      commands.onAttemptSignOnDevice();
      onSubmit?.();
    };
    return (
      <KeyBlueButton {...state} onClick={sign}>
        {buttonLabel}
      </KeyBlueButton>
    );
  }
  return (
    <PassphraseModalButton
      {...state}
      modalTitle={<T id="send.sendConfirmations" m="Transaction Confirmation" />}
      modalDescription={children}
      modalClassName={styles.passphraseModal}
      buttonLabel={buttonLabel}
      onSubmit={(passphrase) => {
        // the form may have changed while the dialog was open
        if (!passphrase || disabled || !unsignedTransaction || !account) return;
        commands.onAttemptSignTransaction(passphrase, unsignedTransaction, account.value);
      }}
    />
  );
};
