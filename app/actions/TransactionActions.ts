/** The wallet's transactions: loaded, turned into what the page shows, and taken in as they come. Each file tells its part. */

export { getNewAccountAddresses } from "./accounts/addresses.ts";
export * from "./notifications/newTransactions.ts";
export * from "./transactions/maturingHeights.ts";
export * from "./transactions/transactionInputs.ts";
export * from "./transactions/transactionNormalizing.ts";
export * from "./transactions/transactionPaging.ts";
export * from "./transactions/transactionRevision.ts";
export * from "./transactions/transactionStart.ts";
