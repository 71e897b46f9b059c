import { TicketListPage } from "./TicketListPage.tsx";
import { useVSPTicketsList } from "./useVSPTicketsList.ts";

/** The tickets that VSPs are to vote with, and how the fee for each stands. */
export const MyVSPTickets = () => <TicketListPage {...useVSPTicketsList()} />;
