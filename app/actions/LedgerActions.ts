/** Ledger devices. */
export * from "./ledger/ledgerDevice.ts";
export * from "./ledger/ledgerSigning.ts";
