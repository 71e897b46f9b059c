/** Commands that follow the wallet daemon's notification streams. */
export * from "./notifications/accountNotifications.ts";
export * from "./notifications/transactionNotifications.ts";
