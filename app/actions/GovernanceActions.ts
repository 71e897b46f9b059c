/** Proposals: their lists, their details, and the wallet's votes on them. */
export { viewAgendaDetails } from "./governance/agendas.ts";
export * from "./governance/ballots.ts";
export * from "./governance/proposalDetails.ts";
export * from "./governance/proposals.ts";
