/** Ledger support: whether it is enabled, and whether a device was connected. */
import { type Bare, type Failure, type Requests, type Rules, request, type StateOf, slice } from "./core/slice.ts";

// A device is chosen before its wallet opens, so these fields are kept when a session starts.
const fields = {
  application: { enabled: false, device: false, connectAttempt: false, walletCreationMasterPubkeyAttempt: false },
  wallet: {},
};

export type LedgerState = StateOf<typeof fields>;

export type LedgerPayloads = Requests<"LDG_CONNECT" | "LDG_GETWALLETCREATIONMASTERPUBKEY"> & {
  LDG_LEDGER_ENABLED: Bare;
  LDG_LEDGER_DISABLED: Bare;
  LDG_WALLET_CLOSED: Bare;
  CLOSEWALLET_SUCCESS: Bare;
  CLOSEWALLET_FAILED: Failure;
};

export const ledger = slice(fields, {
  LDG_LEDGER_ENABLED: { enabled: true },
  LDG_LEDGER_DISABLED: { enabled: false },
  ...request("LDG_CONNECT", "connectAttempt"),
  LDG_CONNECT_SUCCESS: { device: true, connectAttempt: false },
  LDG_WALLET_CLOSED: { device: false },
  ...request("LDG_GETWALLETCREATIONMASTERPUBKEY", "walletCreationMasterPubkeyAttempt"),
  CLOSEWALLET_SUCCESS: { enabled: false },
  CLOSEWALLET_FAILED: { enabled: false },
} satisfies Rules<LedgerState, LedgerPayloads>);
