/** What the daemon tells by itself while the wallet is open. */
export * from "./accountNotifications.ts";
export * from "./transactionNotifications.ts";
