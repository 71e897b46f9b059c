/** The application's start and end, the full node, and the list and start of wallets. Each file tells its own part. */
export * from "./application/applicationLife.ts";
export * from "./node/fullNode.ts";
export * from "./settings/firstRun.ts";
export * from "./wallet/walletList.ts";
export * from "./wallet/walletStart.ts";
