/*
 * Lays out what useVSPTicketsList returns: the shared TicketList with a fee status filter and,
 * after a failed fee, a button to sync the failed tickets. It keeps no state; the chosen filter,
 * account and VSP go back to the hook through its callbacks.
 */
import { EyeFilterMenu, PassphraseModalButton } from "#app/components/buttons/index.ts";
import { SyncVSPFailedTickets } from "#app/components/modals/index.ts";
import { Tooltip } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import { TicketList } from "../TicketList/TicketList.tsx";
import styles from "./Page.module.css";
import { ticketTypes } from "./ticketTypes.tsx";
import type { useVSPTicketsList } from "./useVSPTicketsList.ts";

/**
 * The order is that of the columns; null holds the place of a heading that is left out.
 */
const heads = [
  <T key="status" id="vsptickets.table.header.status" m="Ticket Status" />,
  <T key="price" id="vsptickets.table.header.price" m="Price" />,
  null,
  null,
  <T key="fee" id="vsptickets.table.header.account" m="Fee Status" />,
  <T key="purchased" id="vsptickets.table.header.purchased" m="Purchased" />,
];

/**
 * vspFeeStatus is null without a filter, and ?? turns it into the key of the "all" option. The
 * status 0 isn't replaced, as it would be with ||. The dialog's account and VSP live in the hook,
 * which also needs them on submit.
 */
export const TicketListPage = ({ tickets, list, ...tab }: ReturnType<typeof useVSPTicketsList>) => {
  const syncTitle = <T id="myTicket.syncVSP" m="Sync Failed VSP Tickets" />;
  return (
    <TicketList
      title={<T id="vsp.mytickets.subtitle" m="Live Tickets" />}
      chapter="tickets-status"
      tickets={tickets}
      heads={heads}
      path="/tickets/vspTicketsStatus"
      list={list}
      isLiveTickets
      controls={
        <Tooltip
          content={<T id="vsptickets.tickettypes.tooltip" m="Ticket Status" />}
          contentClassName={styles.ticketStatusTooltip}
        >
          <EyeFilterMenu
            options={ticketTypes}
            selected={tab.vspFeeStatus ?? "all"}
            onChange={({ value }) => tab.onChangeSelectedType(value)}
          />
        </Tooltip>
      }
    >
      {tab.hasVSPTicketsError && (
        <PassphraseModalButton
          className={styles.syncButton}
          modalComponent={SyncVSPFailedTickets}
          modalTitle={syncTitle}
          buttonLabel={syncTitle}
          disabled={tab.isSyncingTickets}
          loading={tab.isSyncingTickets}
          account={tab.account}
          setAccount={tab.setAccount}
          value={tab.vsp}
          setVSP={tab.setVSP}
          options={tab.availableVSPs}
          onSubmit={tab.onSyncVspTicketsRequest}
        />
      )}
    </TicketList>
  );
};
