import { useEffect, useEffectEvent, useMemo } from "react";
import { changeTransactionsFilter, getTransactions } from "#app/actions/transactions/transactionPaging.ts";
import { DESC } from "#app/constants/quelmont.ts";
import type { NormalizedRegularTransaction } from "#app/reducers/grpc/normalizedTransactions.ts";
import type { TransactionsFilter } from "#app/reducers/grpc/transactions.ts";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";
import { filteredTransactions } from "./filteredTransactions.ts";

/** A filter that finds nothing reads everything: not in thousands of pages, nor in any that would hold up the screen. */
const PAGE_LENGTH = 500;

export const useHistoryTab = () => {
  const dispatch = useDispatch();
  const all = useSelector(selectors.regularTransactions);
  const transactionsFilter = useSelector(selectors.transactionsFilter);
  const position = useSelector(({ grpc }) => grpc.getRegularTxsAux);
  const { noMoreTransactions, lastTransaction } = position;
  const tip = useSelector(selectors.currentBlockHeight);
  const isNewestFirst = transactionsFilter.listDirection === DESC;
  const reached = lastTransaction?.height;

  const transactions = useMemo(() => {
    const rows = filteredTransactions(all, transactionsFilter);
    if (noMoreTransactions || isNewestFirst) return rows;
    // what has come since stands at the far end of the oldest, and shows once all between was read
    const isBeyond = ({ height }: NormalizedRegularTransaction) => height <= 0 || height > (reached ?? 0);
    const beyond = rows.findIndex(isBeyond);
    return beyond === -1 ? rows : rows.slice(0, beyond);
  }, [all, transactionsFilter, noMoreTransactions, isNewestFirst, reached]);

  return {
    transactions,
    /** The filter hides some of what was read. */
    isNarrowed: transactions.length < all.size,
    transactionsFilter,
    noMoreTransactions,
    /** Another one when the list was read on, or begins anew. */
    position,
    transactionsRequestAttempt: useSelector(selectors.getTransactionsRequestAttempt),
    hasFailed: useSelector(({ grpc }) => grpc.getTransactionsRequestError !== undefined),
    /** How much of the chain was read, from 0 to 1. */
    progress: reached === undefined || !tip ? 0 : (isNewestFirst ? tip - reached : reached) / tip,
    onGetTransactions: () => dispatch(getTransactions(false, PAGE_LENGTH)),
    onChangeTransactionsFilter: (filter: TransactionsFilter) => dispatch(changeTransactionsFilter(filter)),
  };
};

/** Reads on for as long as the list's end is in view. Another filter, or leaving the tab, ends that with the page at hand. */
export const useReadingOn = (isEndInView: boolean, tab: ReturnType<typeof useHistoryTab>) => {
  const { transactionsFilter, transactionsRequestAttempt: isLoading, noMoreTransactions, hasFailed, position } = tab;
  const readOn = useEffectEvent(() => {
    if (isEndInView && !noMoreTransactions && !isLoading) tab.onGetTransactions();
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: each of them is a new reason to ask, also after a failure
  useEffect(readOn, [isEndInView, transactionsFilter, position]);
  useEffect(() => {
    if (!isLoading && !hasFailed) readOn();
  }, [isLoading, hasFailed]);
};
