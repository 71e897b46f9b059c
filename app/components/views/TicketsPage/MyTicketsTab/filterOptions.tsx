/** The filters and sort orders of the ticket history. */
import type { FilterOption } from "#app/components/buttons/index.ts";
import * as words from "#app/constants/quelmont.ts";
import type { TicketStatus } from "#app/constants/records.ts";
import { T } from "#app/i18n/T.tsx";
import type { ListDirection } from "#app/reducers/core/TransactionIndex.ts";
import type { TicketsFilter } from "#app/reducers/grpc/transactions.ts";

/**
 * Each value is a partial filter that gets merged into the current one, so choosing a status
 * leaves the search and the sort order alone. For "all" the status must be null: filteredPage
 * compares with null strictly, and undefined would match no ticket that has a status.
 */
export const ticketTypes: readonly FilterOption<{ status: TicketStatus | null }>[] = [
  { key: "all", value: { status: null }, label: <T id="tickets.type.all" m="All" /> },
  {
    key: words.UNMINED,
    value: { status: words.UNMINED },
    label: <T id="ticket.status.multiple.unmined" m="unmined" />,
  },
  {
    key: words.IMMATURE,
    value: { status: words.IMMATURE },
    label: <T id="ticket.status.multiple.immature" m="immature" />,
  },
  { key: words.LIVE, value: { status: words.LIVE }, label: <T id="ticket.status.multiple.live" m="live" /> },
  { key: words.VOTED, value: { status: words.VOTED }, label: <T id="ticket.status.multiple.voted" m="voted" /> },
  { key: words.MISSED, value: { status: words.MISSED }, label: <T id="ticket.status.multiple.missed" m="missed" /> },
  {
    key: words.EXPIRED,
    value: { status: words.EXPIRED },
    label: <T id="ticket.status.multiple.expired" m="expired" />,
  },
  {
    key: words.REVOKED,
    value: { status: words.REVOKED },
    label: <T id="ticket.status.multiple.revoked" m="revoked" />,
  },
];

/**
 * Goes back from the stored filter to the key of its menu entry: a null status gives "all". A
 * status without an entry gives undefined.
 */
export const selectTicketTypeFromFilter = (filter: Pick<TicketsFilter, "status">) =>
  ticketTypes.find(({ value }) => value.status === filter.status)?.key;

/**
 * Key and value are the same word, so the stored listDirection can serve directly as the selected
 * key.
 */
export const sortTypes: readonly FilterOption<ListDirection>[] = [
  { key: words.DESC, value: words.DESC, label: <T id="tickets.sortby.newest" m="Newest" /> },
  { key: words.ASC, value: words.ASC, label: <T id="tickets.sortby.oldest" m="Oldest" /> },
];
