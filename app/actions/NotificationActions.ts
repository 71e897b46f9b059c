/** What the daemon tells by itself while the wallet is open. */
export * from "./notifications/accountNotifications.ts";
export * from "./notifications/transactionNotifications.ts";
