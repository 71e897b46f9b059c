import { weakMapMemoize } from "reselect";
import type { TransactionIndex } from "#app/reducers/core/TransactionIndex.ts";
import type { NormalizedStakeTransaction } from "#app/reducers/grpc/normalizedTransactions.ts";
import type { TicketsFilter } from "#app/reducers/grpc/transactions.ts";

/** Caches by page, so that unchanged parts of the list are not searched again. */
const filteredPage = weakMapMemoize(
  (page: readonly NormalizedStakeTransaction[], status: TicketsFilter["status"], search: string) =>
    page.filter(
      (ticket) => (status === null || ticket.status === status) && ticket.txHash.toLowerCase().includes(search),
    ),
);

/** Keeps the order of the list. */
export const filteredTickets = weakMapMemoize(
  ({ pages }: TransactionIndex<NormalizedStakeTransaction>, { status, search = "" }: TicketsFilter) =>
    pages.flatMap((page) => filteredPage(page, status, search.toLowerCase())),
);
