import { useState } from "react";
import { runInBackground } from "#app/actions/core/backgroundWork.ts";
import { useTrezor } from "#app/hooks/index.ts";
import { TrezorPassphraseModal } from "./TrezorPassphraseModal.tsx";
import { TrezorPinModal } from "./TrezorPinModal.tsx";
import { TrezorTogglePassphraseConfirmModal } from "./TrezorTogglePassphraseConfirmModal.tsx";
import { TrezorWalletCreationPassphraseModal } from "./TrezorWalletCreationPassphraseModal.tsx";
import { TrezorWordModal } from "./TrezorWordModal.tsx";

/** During a recovery the dialog stays from the first word on, also while the device thinks about the next question. */
const useWordDialog = (waitingForWord: boolean, performingRecoverDevice: boolean) => {
  const [wordAlreadyHasBeenRequested, setWordRequested] = useState(false);
  const isRequested = performingRecoverDevice && (wordAlreadyHasBeenRequested || waitingForWord);
  if (isRequested !== wordAlreadyHasBeenRequested) setWordRequested(isRequested);
  return { isRequested, forget: () => setWordRequested(false) };
};

/** Shows over every screen what the Trezor asks of its user, one thing at a time. */
export const TrezorModals = () => {
  const { performingRecoverDevice, onCancelCurrentOperation, ...trezor } = useTrezor();
  const word = useWordDialog(trezor.waitingForWord, performingRecoverDevice);
  if (!trezor.isTrezor) return null;
  const props = {
    ...trezor,
    onCancelModal: () => {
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
  if (performingRecoverDevice) return word.isRequested ? <TrezorWordModal {...props} /> : null;
  return trezor.confirmingTogglePassphrase ? <TrezorTogglePassphraseConfirmModal {...props} /> : null;
};
