/** The wallet's transactions: loaded, turned into what the page shows, and taken in as they come. Each file tells its part. */

export { getNewAccountAddresses } from "./addresses.ts";
export * from "./maturingHeights.ts";
export * from "./newTransactions.ts";
export * from "./transactionInputs.ts";
export * from "./transactionNormalizing.ts";
export * from "./transactionPaging.ts";
export * from "./transactionRevision.ts";
export * from "./transactionStart.ts";
