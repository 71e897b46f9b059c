/** What the page knows of the open wallet, and ways around the page. Each file tells its own part. */
export * from "./agendas.ts";
export * from "./balances.ts";
export * from "./bestBlock.ts";
export * from "./housekeeping.ts";
export * from "./navigation.ts";
export * from "./networkCheck.ts";
export * from "./stakeInfo.ts";
export * from "./treasury.ts";
export * from "./walletServiceConnections.ts";
export * from "./walletServices.ts";
