/*
 * Gives screens one object with the Trezor's state and its bound commands. State comes from the
 * store through `readValues`, and commands go back to it as thunks; both are merged, so a name
 * used in one must not occur in the other.
 */
import { shallowEqual } from "react-redux";
import * as trezor from "#app/actions/TrezorActions.ts";
import * as selectors from "#app/selectors/index.ts";
import type { State, Step } from "#app/store/index.ts";
import { useCommands, useSelector } from "#app/store/react.ts";

/**
 * Returns a new object at each call, so the hook compares it with `shallowEqual`; by identity,
 * each store update would rerender the screen.
 */
const readValues = (state: State) => ({
  isTrezor: selectors.isTrezor(state),
  waitingForPin: selectors.trezorWaitingForPin(state),
  waitingForPassPhrase: selectors.trezorWaitingForPassPhrase(state),
  waitingForWord: selectors.trezorWaitingForWord(state),
  performingOperation: selectors.trezorPerformingOperation(state),
  isGetStarted: selectors.isGetStarted(state),
  device: selectors.trezorDevice(state),
  deviceLabel: selectors.trezorLabel(state),
  walletCreationMasterPubkeyAttempt: selectors.trezorWalletCreationMasterPubkeyAttempt(state),
  enablePassphraseProtection: selectors.trezorEnablePassphraseProtection(state),
  confirmingTogglePassphrase: selectors.trezorConfirmingTogglePassphrase(state),
  performingRecoverDevice: selectors.trezorPerformingRecoverDevice(state),
});

/**
 * Kept outside the hook, so that `useCommands` receives the same object at each render.
 */
const commands = {
  // Only dispatches a plain action, unlike a call to the device.
  togglePassphraseConfirmCallback: (): Step => (dispatch) => {
    dispatch({ type: "TRZ_TOGGLEPASSPHRASEPROTECTION_CONFIRMED" });
  },
  onConnect: trezor.connect,
  onEnableTrezor: trezor.enableTrezor,
  onCancelCurrentOperation: trezor.cancelCurrentOperation,
  onSubmitPin: trezor.submitPin,
  onSubmitPassPhrase: trezor.submitPassPhrase,
  onSubmitWord: trezor.submitWord,
  onTogglePinProtection: trezor.togglePinProtection,
  onTogglePassPhraseProtection: trezor.togglePassPhraseProtection,
  onChangeToTavrelHomeScreen: trezor.changeToTavrelHomeScreen,
  onChangeLabel: trezor.changeLabel,
  onWipeDevice: trezor.wipeDevice,
  onRecoverDevice: trezor.recoverDevice,
  onInitDevice: trezor.initDevice,
  onBackupDevice: trezor.backupDevice,
  onUpdateFirmware: trezor.updateFirmware,
};

/** The Trezor's state for the screens, and the commands for it. */
export const useTrezor = () => ({ ...useSelector(readValues, shallowEqual), ...useCommands(commands) });

/**
 * Derived from the hook, so a new value or command appears here by itself.
 */
export type Trezor = ReturnType<typeof useTrezor>;
