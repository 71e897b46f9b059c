import { TicketListPage } from "./TicketListPage.tsx";
import { useTicketsList } from "./useTicketsList.ts";

/** Every ticket that was bought, every vote and every revocation. */
export const MyTickets = () => <TicketListPage {...useTicketsList()} />;
