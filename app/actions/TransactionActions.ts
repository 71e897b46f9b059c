/** Re-exports the commands that load, normalise and update the wallet's transactions. */

export { getNewAccountAddresses } from "./accounts/addresses.ts";
export * from "./notifications/newTransactions.ts";
export * from "./transactions/maturingHeights.ts";
export * from "./transactions/transactionInputs.ts";
export * from "./transactions/transactionNormalizing.ts";
export * from "./transactions/transactionPaging.ts";
export * from "./transactions/transactionRevision.ts";
export * from "./transactions/transactionStart.ts";
