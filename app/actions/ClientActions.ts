/** Re-exports the commands that load the open wallet's data, and those for navigation. */

export * from "./accounts/balances.ts";
export * from "./application/housekeeping.ts";
export * from "./application/navigation.ts";
export * from "./core/bestBlock.ts";
export * from "./core/walletServiceConnections.ts";
export * from "./governance/agendas.ts";
export * from "./governance/treasury.ts";
export * from "./staking/stakeInfo.ts";
export * from "./wallet/networkCheck.ts";
export * from "./wallet/walletServices.ts";
