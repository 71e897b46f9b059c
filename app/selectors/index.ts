/** All selectors of the store: `import * as selectors from "#app/selectors/index.ts"`. */
export * from "./accounts.ts";
export * from "./daemon.ts";
export * from "./dex.ts";
export * from "./governance.ts";
export * from "./ledger.ts";
export * from "./ln.ts";
export * from "./page.ts";
export * from "./required.ts";
export * from "./settings.ts";
export * from "./staking.ts";
export * from "./statistics.ts";
export * from "./transactions.ts";
export * from "./trezor.ts";
export * from "./vsp.ts";
