import { field } from "./field.ts";

/** Whether the open wallet's keys are on a Ledger. */
export const isLedger = field("ledger", "enabled");
export const ledgerDevice = field("ledger", "device");
export const isConnectingLedger = field("ledger", "connectAttempt");
export const ledgerWalletCreationMasterPubkeyAttempt = field("ledger", "walletCreationMasterPubkeyAttempt");
