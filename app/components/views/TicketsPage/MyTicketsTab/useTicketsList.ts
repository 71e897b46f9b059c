/*
 * Joins the ticket history to the store: the selected filter narrows the tickets, and the same
 * filter goes to loading and scrolling.
 */
import { changeTicketsFilter } from "#app/actions/transactions/transactionPaging.ts";
import { useInfiniteScroll, useLoadedTransactions } from "#app/hooks/index.ts";
import type { TicketsFilter } from "#app/reducers/grpc/transactions.ts";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";
import { filteredTickets } from "./filteredTickets.ts";

const RESERVE_PX = 90;

export const useTicketsList = () => {
  const dispatch = useDispatch();
  const all = useSelector(selectors.stakeTransactions);
  const ticketsFilter = useSelector(selectors.ticketsFilter);
  return {
    tickets: useLoadedTransactions(true, filteredTickets(all, ticketsFilter), ticketsFilter),
    ticketsFilter,
    // The current filter is spread first, so { search: "ab" } replaces the search and keeps the
    // status and sort order.
    changeTicketsFilter: (changes: Partial<TicketsFilter>) =>
      dispatch(changeTicketsFilter({ ...ticketsFilter, ...changes })),
    list: useInfiniteScroll({ isStake: true, filter: ticketsFilter, reservePx: RESERVE_PX }),
  };
};
