/*
 * Names the pages that other code can open. Each function only returns what `push` or `goBack`
 * makes, so the caller has to dispatch the result.
 */
import { goBack, push } from "#app/store/index.ts";

export const goToHomePage = () => push("/home");
export const goToAccounts = () => push("/accounts");
export const goToTransactionHistory = () => push("/transactions/history");
export const goToMyTickets = () => push("/tickets/mytickets");
/**
 * The status becomes the last part of the path: "live" leads to /tickets/mytickets/live.
 */
export const showTicketList = (status: string) => push(`/tickets/mytickets/${status}`);
export const showPurchaseTicketsPage = () => push("/tickets/purchase");
export const goToConsensusChanges = () => push("/governance/blockchain");
export const goToActiveProposals = () => push("/governance/proposals/activevote");
export const goToTreasurySpending = () => push("/governance/treasury");
export const goToError = () => push("/error");
export const goBackHistory = goBack;
