import { TicketListPage } from "./TicketListPage.tsx";
import { useVSPTicketsList } from "./useVSPTicketsList.ts";

/** The tickets for which VSPs will vote, with the status of each fee. */
export const MyVSPTickets = () => <TicketListPage {...useVSPTicketsList()} />;
