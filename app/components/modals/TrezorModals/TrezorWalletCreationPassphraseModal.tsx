/*
 * Takes the passphrase for a wallet being created from a Trezor and sends it once both fields
 * agree. The two texts live in this component, and every render compares them. The toolbar button
 * and the Enter key of either field lead to the same `submit`. A mismatch is reported only after
 * an attempt to submit, so the user is not warned halfway through typing.
 */
import { useState } from "react";
import { PassphraseModalField, PasswordInput } from "#app/components/inputs/index.ts";
import { ButtonsToolbar, Documentation } from "#app/components/shared/index.ts";
import type { Trezor } from "#app/hooks/useTrezor.ts";
import { T } from "#app/i18n/T.tsx";
import { Modal, ModalTitle } from "../Modal/Modal.tsx";
import { DeviceLabel } from "./DeviceLabel.tsx";
import styles from "./TrezorModals.module.css";

type Props = Pick<Trezor, "deviceLabel" | "onSubmitPassPhrase"> & { onCancelModal: () => void };

/**
 * The addresses of a new wallet depend on this passphrase, so it is typed twice: a typing error would create another
 * wallet.
 */
export const TrezorWalletCreationPassphraseModal = ({ deviceLabel, onSubmitPassPhrase, onCancelModal }: Props) => {
  // Kept here until submitted, and dropped when the dialog unmounts.
  const [passphrase, setPassphrase] = useState("");
  const [confirmation, setConfirmation] = useState("");
  const [submitAttempted, setSubmitAttempted] = useState(false);
  // The comparison is exact, so "Secret" and "secret" differ. Two untouched fields match, which
  // allows a wallet without a passphrase.
  const isMatch = passphrase === confirmation;
  // Must check the match itself: the button is disabled on a mismatch, but Enter still gets here.
  // It then sends nothing and turns on the message under the second field.
  const submit = () => {
    if (isMatch) onSubmitPassPhrase(passphrase);
    else setSubmitAttempted(true);
  };
  // Builds the change handler for either field. A change in one of them can settle the mismatch,
  // so both take the message away until the next attempt.
  const typing = (keep: (typed: string) => void) => (event: { target: { value: string } }) => {
    setSubmitAttempted(false);
    keep(event.target.value);
  };
  return (
    <Modal className={styles.passphraseModal} onCancelModal={onCancelModal}>
      <ModalTitle className={styles.title}>
        <T id="trezor.walletCreationPassPhraseModal.title" m="Type Wallet Creation PassPhrase" />
      </ModalTitle>
      <p>
        <T
          id="trezor.walletCreationpassphraseModal.description"
          m="Type the secret passphrase of the wallet to restore from the trezor device {label}"
          values={{ label: <DeviceLabel label={deviceLabel} /> }}
        />
      </p>
      <Documentation name="TrezorWalletCreationPassPhraseWarning" />
      <div className={styles.fields}>
        <PassphraseModalField
          label={
            <label htmlFor="trezorPassphrase">
              <T id="trezor.walltCreationPrivatePassphrase" m="Wallet PassPhrase" />
            </label>
          }
        >
          <PasswordInput
            id="trezorPassphrase"
            autoFocus
            placeholder=""
            value={passphrase}
            onChange={typing(setPassphrase)}
            onKeyDownSubmit={submit}
          />
        </PassphraseModalField>
        <PassphraseModalField
          label={
            <label htmlFor="trezorPassphraseConfirm">
              <T id="trezor.walltCreationPrivatePassphraseConfirm" m="Confirm Wallet PassPhrase" />
            </label>
          }
        >
          <PasswordInput
            id="trezorPassphraseConfirm"
            placeholder=""
            value={confirmation}
            invalid={!isMatch}
            invalidMessage={<T id="trezor.walletCreationPassphrasesMismatched" m="Passphrases are different" />}
            showErrors={submitAttempted}
            onChange={typing(setConfirmation)}
            onKeyDownSubmit={submit}
          />
        </PassphraseModalField>
      </div>
      <ButtonsToolbar className={styles.buttons} isValid={isMatch} onSubmit={submit} onCancelModal={onCancelModal} />
    </Modal>
  );
};
