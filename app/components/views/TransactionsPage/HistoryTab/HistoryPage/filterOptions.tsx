/** The filters and sort orders of the history. */
import type { FilterOption } from "#app/components/buttons/index.ts";
import {
  ASC,
  DESC,
  MIXED,
  TICKET_FEE,
  TRANSACTION_DIR_RECEIVED,
  TRANSACTION_DIR_SENT,
} from "#app/constants/quelmont.ts";
import type { TransactionDirection } from "#app/constants/records.ts";
import { T } from "#app/i18n/T.tsx";
import type { ListDirection } from "#app/reducers/core/TransactionIndex.ts";
import type { TransactionsFilter } from "#app/reducers/grpc/transactions.ts";

/** The filter for all transactions. */
export const ALL = -1;

/**
 * An option stands for either a direction or a type, never both; `withTxType` relies on this, as
 * it ignores `type` once a direction is set.
 */
export type TxType = { direction: TransactionDirection | null; type?: typeof ALL | string };

/**
 * The order here is also the order of the keys that `selectedTxTypesFromFilter` returns, whatever
 * the order of the clicks. The keys name menu entries and need not equal the filter values.
 */
export const getTxTypes = (): FilterOption<TxType>[] => [
  { key: "all", value: { direction: null, type: ALL }, label: <T id="txFilter.type.all" m="All" /> },
  { key: "sent", value: { direction: TRANSACTION_DIR_SENT }, label: <T id="txFilter.type.sent" m="Sent" /> },
  {
    key: "receiv",
    value: { direction: TRANSACTION_DIR_RECEIVED },
    label: <T id="txFilter.type.received" m="Received" />,
  },
  { key: "ticketf", value: { direction: TICKET_FEE }, label: <T id="txFilter.type.ticketfee" m="Ticket fee" /> },
  { key: "mixed", value: { direction: null, type: MIXED }, label: <T id="txFilter.type.mixed" m="Mixed" /> },
];

/**
 * Key and value are the same, so `useHistoryFilter` can use `listDirection` directly as the
 * selected key.
 */
export const getSortTypes = (): FilterOption<ListDirection>[] => [
  { key: DESC, value: DESC, label: <T id="transaction.sortby.newest" m="Newest" /> },
  { key: ASC, value: ASC, label: <T id="transaction.sortby.oldest" m="Oldest" /> },
];

/** The keys of the active filters. */
export const selectedTxTypesFromFilter = ({ directions, types }: Pick<TransactionsFilter, "directions" | "types">) => {
  // A filter cleared by `withTxType` has two empty lists and matches no option, not even "all",
  // which is why the last line falls back to that key.
  const chosen = getTxTypes().filter(
    ({ value: { direction, type } }) =>
      (direction && directions.includes(direction)) || (type && types.includes(String(type))),
  );
  return chosen.length > 0 ? chosen.map(({ key }) => key) : ["all"];
};

/**
 * Returns a new list each time, so the filter held in the store is not changed in place.
 */
const toggled = <Item,>(list: readonly Item[], item: Item) =>
  list.includes(item) ? list.filter((other) => other !== item) : [...list, item];

/** Toggles a direction or a type in the filter. */
export const withTxType = (filter: TransactionsFilter, { direction, type }: TxType): TransactionsFilter => {
  // Must come before the other cases: "all" empties both lists and is not stored as a type itself.
  // Search text, amounts and sort order stay.
  if (type === ALL) return { ...filter, types: [], directions: [] };
  if (direction) return { ...filter, directions: toggled(filter.directions, direction) };
  return type ? { ...filter, types: toggled(filter.types, type) } : filter;
};
