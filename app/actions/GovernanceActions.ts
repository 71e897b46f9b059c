/** Proposals. */
export * from "./governance/proposals.ts";
