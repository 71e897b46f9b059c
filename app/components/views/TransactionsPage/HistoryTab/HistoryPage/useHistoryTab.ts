/*
 * Gathers what the history page needs from the store: the loaded transactions narrowed by the
 * filter, how far reading has come, and the scroll state of the list. A changed filter is
 * dispatched here and returns through the selectors.
 */
import { changeTransactionsFilter } from "#app/actions/transactions/transactionPaging.ts";
import { DESC } from "#app/constants/quelmont.ts";
import { useInfiniteScroll, useLoadedTransactions } from "#app/hooks/index.ts";
import type { TransactionsFilter } from "#app/reducers/grpc/transactions.ts";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";
import { filteredTransactions } from "./filteredTransactions.ts";

const RESERVE_PX = 250;

export const useHistoryTab = () => {
  const dispatch = useDispatch();
  const all = useSelector(selectors.regularTransactions);
  const filter = useSelector(selectors.transactionsFilter);
  // Undefined until a transaction was read, which counts as progress 0. With a tip of 4000 and
  // 3000 reached, newest first gives 0.25 and oldest first 0.75.
  const reached = useSelector(({ grpc }) => grpc.getRegularTxsAux.lastTransaction?.height);
  const tip = useSelector(selectors.currentBlockHeight);
  const transactions = useLoadedTransactions(false, filteredTransactions(all, filter), filter);

  return {
    transactions,
    /** Whether the filter hides some of the loaded transactions. */
    isNarrowed: transactions.length < all.size,
    transactionsFilter: filter,
    /** The share of the chain that was read, from 0 to 1. */
    progress: reached === undefined || !tip ? 0 : (filter.listDirection === DESC ? tip - reached : reached) / tip,
    list: useInfiniteScroll({ isStake: false, filter, reservePx: RESERVE_PX }),
    // Expects the complete filter, not just the changed fields.
    onChangeTransactionsFilter: (changed: TransactionsFilter) => dispatch(changeTransactionsFilter(changed)),
  };
};
