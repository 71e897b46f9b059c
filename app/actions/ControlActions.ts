/** Re-exports the commands by which a user manages the wallet's accounts and coins. */
export * from "./accounts/accountLocks.ts";
export * from "./accounts/accountNames.ts";
export * from "./accounts/accountPassphrases.ts";
export { getNextAddressAttempt } from "./accounts/addresses.ts";
export * from "./accounts/masterPubKey.ts";
export * from "./application/pageFrame.ts";
export * from "./privacy/signedMessages.ts";
export * from "./staking/ticketBuyer.ts";
export * from "./staking/ticketPurchase.ts";
export * from "./transactions/sending.ts";
export * from "./wallet/peers.ts";
export * from "./wallet/rescan.ts";
