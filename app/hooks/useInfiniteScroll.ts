import { useEffect, useEffectEvent, useLayoutEffect, useMemo, useRef } from "react";
import { getTransactions } from "#app/actions/transactions/transactionPaging.ts";
import { DESC } from "#app/constants/quelmont.ts";
import type { IndexedTransaction, ListDirection } from "#app/reducers/core/TransactionIndex.ts";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";
import { useEndInView } from "./useEndInView.ts";

/**
 * The number of transactions in a page. The first page fills the view of most lists; until the view is full, each page
 * is twice as long as the one before. So a filter without matches searches a long history in few requests, and no page
 * is so long that it blocks the screen.
 */
const FIRST_PAGE = 50;
const LONGEST_PAGE = 500;

type Options = {
  /** Whether the list contains the wallet's tickets, or its other transactions. */
  isStake: boolean;
  filter: { listDirection: ListDirection };
  /** The next page is loaded when the end of the list is at most this many pixels below the view. */
  reservePx: number;
  /** The rest of the history contains nothing that this list shows. */
  isComplete?: boolean;
};

/**
 * Loads further pages of the wallet's tickets, or of its other transactions, while the end of the list is in view.
 * After a failed request, the next one waits until the user scrolls to the end, changes the filter or calls `loadMore`.
 */
export const useInfiniteScroll = ({ isStake, filter, reservePx, isComplete = false }: Options) => {
  const dispatch = useDispatch();
  // a new record after each loaded page and each reset
  const position = useSelector(({ grpc }) => (isStake ? grpc.getStakeTxsAux : grpc.getRegularTxsAux));
  const isLoading = useSelector(selectors.getTransactionsRequestAttempt);
  const hasFailed = useSelector(({ grpc }) => grpc.getTransactionsRequestError !== undefined);
  const isStopped = useSelector(selectors.getStakeTransactionsCancel) && isStake;
  const isAtEnd = position.noMoreTransactions || isComplete;

  const scroller = useRef<HTMLDivElement>(null);
  const { isEndInView, onScroll } = useEndInView(scroller, reservePx);

  const pageLength = useRef(FIRST_PAGE);
  const loadMore = () => {
    void dispatch(getTransactions(isStake, pageLength.current));
    pageLength.current = Math.min(2 * pageLength.current, LONGEST_PAGE);
  };
  const loadIfNeeded = useEffectEvent(() => {
    if (!isEndInView) pageLength.current = FIRST_PAGE;
    else if (!isAtEnd && !isLoading && !isStopped) loadMore();
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: a change of any may require another page
  useEffect(loadIfNeeded, [isEndInView, filter, position, isStopped]);
  useEffect(() => {
    if (!isLoading && !hasFailed) loadIfNeeded();
  }, [isLoading, hasFailed]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new filter shows a new list, which starts at its top
  useLayoutEffect(() => {
    if (scroller.current) scroller.current.scrollTop = 0;
  }, [filter]);

  return { scroller, onScroll, loadMore, isAtEnd };
};

/**
 * Returns the transactions to show while the history is still loading. With the oldest first, newly received ones are
 * left out until everything before them is loaded, because the list would have a gap.
 */
export const useLoadedTransactions = <Transaction extends IndexedTransaction>(
  isStake: boolean,
  listed: Transaction[],
  { listDirection }: Options["filter"],
): Transaction[] => {
  const position = useSelector(({ grpc }) => (isStake ? grpc.getStakeTxsAux : grpc.getRegularTxsAux));
  const { noMoreTransactions, lastTransaction } = position;
  const reached = lastTransaction?.height ?? 0;
  return useMemo(() => {
    if (noMoreTransactions || listDirection === DESC) return listed;
    const beyond = listed.findIndex(({ height }) => height <= 0 || height > reached);
    return beyond === -1 ? listed : listed.slice(0, beyond);
  }, [listed, listDirection, noMoreTransactions, reached]);
};
