/** The Trezor device: its protections, its prompts and its running operation. */
import type { State } from "#app/store/state.ts";
import { field } from "./field.ts";

/** Whether the open wallet's keys are on a Trezor. */
export const isTrezor = field("trezor", "enabled");
export const trezorDevice = field("trezor", "device");
export const trezorLabel = field("trezor", "deviceLabel");
export const isConnectingTrezor = field("trezor", "connectAttempt");
/**
 * Kept apart from udevError, so a screen that looks at only one of the two misses the other.
 */
export const trezordError = field("trezor", "trezordError");
export const trezorUdevError = field("trezor", "udevError");

/** Also true between two questions of one call, when the operation's own flag is off. */
export const trezorPerformingOperation = ({ trezor }: State): boolean =>
  trezor.performingOperation || trezor.openCalls > 0;
/**
 * Not part of trezorPerformingOperation, which looks only at performingOperation and openCalls;
 * the same holds for the backup and recovery flags below.
 */
export const isPerformingTrezorUpdate = field("trezor", "performingUpdate");
export const isBackingUpTrezor = field("trezor", "performingBackup");
export const trezorPerformingRecoverDevice = field("trezor", "performingRecoverDevice");
export const trezorWalletCreationMasterPubkeyAttempt = field("trezor", "walletCreationMasterPubkeyAttempt");

/**
 * Three separate flags, one per kind of input. Nothing here makes them exclude each other, so code
 * that shows a single prompt has to check them in an order of its own.
 */
export const trezorWaitingForPin = field("trezor", "waitingForPin");
export const trezorWaitingForPassPhrase = field("trezor", "waitingForPassPhrase");
export const trezorWaitingForWord = field("trezor", "waitingForWord");

/**
 * Each protection has its value and, beside it, a flag for a change in progress; the value alone
 * does not tell that a toggle is running.
 */
export const trezorPinProtection = field("trezor", "pinProtection");
export const trezorPerformingTogglePinProtection = field("trezor", "performingTogglePinProtection");
export const trezorPassphraseProtection = field("trezor", "passphraseProtection");
export const trezorPerformingTogglePassphraseProtection = field("trezor", "performingTogglePassphraseProtection");
export const trezorPassphraseOnDeviceProtection = field("trezor", "passphraseOnDeviceProtection");
export const trezorPerformingTogglePassphraseOnDeviceProtection = field(
  "trezor",
  "performingTogglePassphraseOnDeviceProtection",
);
/**
 * A field of its own, not derived from performingTogglePassphraseProtection.
 */
export const trezorConfirmingTogglePassphrase = field("trezor", "confirmingTogglePassphrase");
export const trezorEnablePassphraseProtection = field("trezor", "enablePassphraseProtection");
