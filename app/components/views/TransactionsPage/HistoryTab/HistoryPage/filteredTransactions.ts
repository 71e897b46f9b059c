/*
 * Picks the transactions that match the filter. The filter becomes one predicate for each page,
 * and both the page results and the joined list are memoized by object identity. Pages and filters
 * must therefore be replaced, not changed in place, or an outdated result comes back.
 */
import { weakMapMemoize } from "reselect";
import { MIXED } from "#app/constants/quelmont.ts";
import type { TransactionIndex } from "#app/reducers/core/TransactionIndex.ts";
import type { NormalizedRegularTransaction } from "#app/reducers/grpc/normalizedTransactions.ts";
import type { TransactionsFilter } from "#app/reducers/grpc/transactions.ts";

type Transaction = NormalizedRegularTransaction;

const matching = ({ search, directions, types, minAmount, maxAmount }: TransactionsFilter) => {
  const text = search?.toLowerCase();
  const isMixed = types.includes(MIXED);
  const areKindsOpen = directions.length === 0 && types.length === 0;
  // Once a direction or type is chosen, mixed transactions pass only if the mixed type is chosen
  // too. Amounts are compared without their sign, so -5 passes a minimum of 5.
  return ({ txHash, txDirection, txAmount, mixedTx, creditAddresses }: Transaction): boolean =>
    (areKindsOpen || mixedTx === isMixed) &&
    (directions.length === 0 || directions.includes(txDirection)) &&
    (!minAmount || Math.abs(txAmount) >= minAmount) &&
    (!maxAmount || Math.abs(txAmount) <= maxAmount) &&
    (!text ||
      txHash.toLowerCase().includes(text) ||
      creditAddresses.some((address) => address.length > 1 && address.toLowerCase().includes(text)));
};

/** Caches by page, so that unchanged parts of the list are not searched again. */
const filteredPage = weakMapMemoize((page: readonly Transaction[], filter: TransactionsFilter) =>
  page.filter(matching(filter)),
);

/** Keeps the order of the list. */
export const filteredTransactions = weakMapMemoize(
  ({ pages }: TransactionIndex<Transaction>, filter: TransactionsFilter): Transaction[] =>
    pages.flatMap((page) => filteredPage(page, filter)),
);
