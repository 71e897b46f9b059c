/*
 * Chooses which Trezor prompt to draw from the flags of `useTrezor`, and draws none when no Trezor
 * is in use. The order of the checks is the priority: PIN, passphrase, recovery word, then the
 * toggle notice. The prompts share one set of props, including a cancel handler that stops the
 * current operation.
 */
import { useState } from "react";
import { runInBackground } from "#app/actions/core/backgroundWork.ts";
import { useTrezor } from "#app/hooks/index.ts";
import { TrezorPassphraseModal } from "./TrezorPassphraseModal.tsx";
import { TrezorPinModal } from "./TrezorPinModal.tsx";
import { TrezorTogglePassphraseConfirmModal } from "./TrezorTogglePassphraseConfirmModal.tsx";
import { TrezorWalletCreationPassphraseModal } from "./TrezorWalletCreationPassphraseModal.tsx";
import { TrezorWordModal } from "./TrezorWordModal.tsx";

/** During a recovery the dialog stays open between two words, so that it does not flicker. */
const useWordDialog = (waitingForWord: boolean, performingRecoverDevice: boolean) => {
  const [wordAlreadyHasBeenRequested, setWordRequested] = useState(false);
  const isRequested = performingRecoverDevice && (wordAlreadyHasBeenRequested || waitingForWord);
  // Setting state while rendering makes React render again at once; the values then agree, so it
  // does not loop.
  if (isRequested !== wordAlreadyHasBeenRequested) setWordRequested(isRequested);
  return { isRequested, forget: () => setWordRequested(false) };
};

/** Shows a Trezor's prompts over every screen, one at a time. */
export const TrezorModals = () => {
  const { performingRecoverDevice, onCancelCurrentOperation, ...trezor } = useTrezor();
  const word = useWordDialog(trezor.waitingForWord, performingRecoverDevice);
  if (!trezor.isTrezor) return null;
  const props = {
    ...trezor,
    onCancelModal: () => {
      // Closes the dialog between two words without waiting for the recovery to end.
      word.forget();
      runInBackground(onCancelCurrentOperation());
    },
  };
  if (trezor.waitingForPin) return <TrezorPinModal {...props} />;
  if (trezor.waitingForPassPhrase) {
    return trezor.walletCreationMasterPubkeyAttempt ? (
      <TrezorWalletCreationPassphraseModal {...props} />
    ) : (
      <TrezorPassphraseModal {...props} />
    );
  }
  // Returns even without a word, so the toggle notice cannot appear during a recovery.
  if (performingRecoverDevice) return word.isRequested ? <TrezorWordModal {...props} /> : null;
  return trezor.confirmingTogglePassphrase ? <TrezorTogglePassphraseConfirmModal {...props} /> : null;
};
