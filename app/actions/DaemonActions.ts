/** The application's start and end, the full node, and the list and start of wallets. Each file tells its own part. */
export * from "./applicationLife.ts";
export * from "./firstRun.ts";
export * from "./fullNode.ts";
export * from "./walletList.ts";
export * from "./walletStart.ts";
