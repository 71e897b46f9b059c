/** What a user does with the wallet's accounts and coins. Each file tells its own part. */
export * from "./accountLocks.ts";
export * from "./accountNames.ts";
export * from "./accountPassphrases.ts";
export { getNextAddressAttempt } from "./addresses.ts";
export * from "./masterPubKey.ts";
export * from "./pageFrame.ts";
export * from "./peers.ts";
export * from "./rescan.ts";
export * from "./sending.ts";
export * from "./signedMessages.ts";
export * from "./ticketBuyer.ts";
export * from "./ticketPurchase.ts";
