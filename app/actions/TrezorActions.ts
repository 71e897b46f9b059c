/** Trezor devices. */
export { connect, disableTrezor, enableTrezor } from "./trezor/connection.ts";
export { cancelCurrentOperation, getFeatures } from "./trezor/deviceCalls.ts";
export { alertNoConnectedDevice } from "./trezor/deviceEvents.ts";
export * from "./trezor/deviceManagement.ts";
export { updateFirmware } from "./trezor/firmware.ts";
export { submitPassPhrase, submitPin, submitWord } from "./trezor/prompts.ts";
export {
  getWalletCreationMasterPubKey,
  signMessageAttemptTrezor,
  signTransactionAttemptTrezor,
} from "./trezor/walletKeys.ts";
