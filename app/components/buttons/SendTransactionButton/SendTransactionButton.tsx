import type { ReactNode } from "react";
import { T } from "#app/i18n/T.tsx";
import type { AccountOption } from "#app/selectors/accounts.ts";
import { KeyBlueButton } from "../KeyBlueButton/KeyBlueButton.tsx";
import { PassphraseModalButton } from "../ModalButton/modalButtons.ts";
import styles from "./SendTransactionButton.module.css";
import { useSendTransactionButton } from "./useSendTransactionButton.ts";

type Props = {
  /** There is no transaction, or not the one that the form shows. */
  disabled?: boolean;
  /** The one to send from. */
  account?: AccountOption;
  buttonLabel?: ReactNode;
  /** A device was asked to sign; what comes of it is told later. */
  onSubmit?: () => void;
  /** What the passphrase is asked for. */
  children?: ReactNode;
};

/** Has the built transaction signed and published: with the passphrase, or on the device that holds the keys. */
export const SendTransactionButton = ({
  disabled,
  account,
  buttonLabel = <T id="send.sendBtn" m="Send" />,
  onSubmit,
  children,
}: Props) => {
  const { unsignedTransaction, isSendingTransaction, isOnDevice, onAttemptSignTransaction, onAttemptSignOnDevice } =
    useSendTransactionButton();
  const state = { disabled: disabled || isSendingTransaction, loading: isSendingTransaction };

  if (isOnDevice) {
    const sign = () => {
      onAttemptSignOnDevice();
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
        // the form may have changed under the open dialog
        if (!passphrase || disabled || !unsignedTransaction || !account) return;
        onAttemptSignTransaction(passphrase, unsignedTransaction, account.value);
      }}
    />
  );
};
