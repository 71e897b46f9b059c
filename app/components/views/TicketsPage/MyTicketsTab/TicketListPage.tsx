/*
 * Draws the list of the wallet's own tickets together with the controls that narrow and sort it.
 * Everything shown comes from the result of useTicketsList, taken as props, and no state is held
 * here. A control only reports a change: it goes through changeTicketsFilter to the store and
 * comes back as a new filter and new tickets. The QR dialog gets the same filtered tickets as the
 * list, so a search or status filter also limits its codes.
 */
import { useIntl } from "react-intl";
import { EyeFilterMenu, QRModalButton } from "#app/components/buttons/index.ts";
import { TextInput } from "#app/components/inputs/index.ts";
import { Tooltip } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import { TicketList } from "../TicketList/TicketList.tsx";
import { selectTicketTypeFromFilter, sortTypes, ticketTypes } from "./filterOptions.tsx";
import styles from "./Page.module.css";
import { TicketsQRModal } from "./TicketsQRModal.tsx";
import type { useTicketsList } from "./useTicketsList.ts";

/**
 * Built once at module level, so each render passes the same array. React wants a key on elements
 * that are handed over in an array.
 */
const heads = [
  <T key="status" id="tickets.table.header.status" m="Ticket Status" />,
  <T key="price" id="tickets.table.header.price" m="Price" />,
  <T key="reward" id="tickets.table.header.reward" m="Reward" />,
  <T key="votetime" id="tickets.table.header.votetime" m="Vote Time" />,
  <T key="account" id="tickets.table.header.account" m="Account" />,
  <T key="date" id="tickets.table.header.purchased" m="Date" />,
];

/**
 * The props are typed by what the hook returns, so a field renamed there fails to compile here.
 */
export const TicketListPage = ({
  tickets,
  ticketsFilter,
  changeTicketsFilter,
  list,
}: ReturnType<typeof useTicketsList>) => {
  // Needed beside T because a placeholder and an ARIA label must be plain strings, while T yields
  // an element.
  const { formatMessage } = useIntl();
  return (
    <TicketList
      title={<T id="mytickets.subtitle" m="My Tickets" />}
      chapter="historic-tickets"
      tickets={tickets}
      heads={heads}
      path="/tickets/mytickets"
      list={list}
      controls={
        <>
          <TextInput
            id="filterByHashInput"
            type="search"
            placeholder={formatMessage({ id: "txhistory.filterByHashPlaceholder", defaultMessage: "Filter by Hash" })}
            value={ticketsFilter.search ?? ""}
            onChange={({ target }) => changeTicketsFilter({ search: target.value })}
          />
          <Tooltip content={<T id="tickets.sortby.tooltip" m="Sort By" />} contentClassName={styles.sortByTooltip}>
            <EyeFilterMenu
              type="sortBy"
              options={sortTypes}
              selected={ticketsFilter.listDirection}
              onChange={({ value }) => changeTicketsFilter({ listDirection: value })}
            />
          </Tooltip>
          <Tooltip
            content={<T id="tickets.tickettypes.tooltip" m="Ticket Status" />}
            contentClassName={styles.ticketStatusTooltip}
          >
            <EyeFilterMenu
              options={ticketTypes}
              selected={selectTicketTypeFromFilter(ticketsFilter)}
              onChange={({ value }) => changeTicketsFilter(value)}
            />
          </Tooltip>
          <Tooltip content={<T id="tickets.qr.tooltip" m="Tickets QR" />} contentClassName={styles.qrTooltip}>
            <QRModalButton
              className={styles.qrButton}
              ariaLabel={formatMessage({ id: "tickets.qr.tooltip", defaultMessage: "Tickets QR" })}
              modalComponent={TicketsQRModal}
              tickets={tickets}
            />
          </Tooltip>
        </>
      }
    />
  );
};
