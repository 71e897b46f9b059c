import type { State } from "#app/store/index.ts";
import { field } from "./field.ts";
import { isTrezor } from "./trezor.ts";

/** Whether the open wallet's keys are on a Ledger. */
export const isLedger = field("ledger", "enabled");
/** Such a wallet can neither stake nor vote. */
export const isHardwareWallet = (state: State): boolean => isTrezor(state) || isLedger(state);
export const ledgerDevice = field("ledger", "device");
export const isConnectingLedger = field("ledger", "connectAttempt");
export const ledgerWalletCreationMasterPubkeyAttempt = field("ledger", "walletCreationMasterPubkeyAttempt");
