/** The Lightning node: its start, channels, invoices, payments, backups and network. */
export * from "./lightning/autopilot.ts";
export * from "./lightning/backups.ts";
export * from "./lightning/channels.ts";
export * from "./lightning/funds.ts";
export * from "./lightning/invoices.ts";
export * from "./lightning/lightningNode.ts";
export * from "./lightning/networkQueries.ts";
export * from "./lightning/nodeBalances.ts";
export * from "./lightning/nodeStreams.ts";
export * from "./lightning/payments.ts";
export * from "./lightning/watchtowers.ts";
