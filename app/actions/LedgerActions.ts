/** Ledger devices. */
export * from "./ledger/ledgerDevice.ts";
