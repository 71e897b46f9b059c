/** Re-exports the commands for the application's start and exit, the full node, and the list and start of wallets. */
export * from "./application/applicationLife.ts";
export * from "./node/fullNode.ts";
export * from "./settings/firstRun.ts";
export * from "./wallet/walletList.ts";
export * from "./wallet/walletStart.ts";
