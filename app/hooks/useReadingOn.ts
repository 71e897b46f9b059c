import { useEffect, useEffectEvent, useLayoutEffect, useMemo, useRef } from "react";
import { getTransactions } from "#app/actions/transactions/transactionPaging.ts";
import { DESC } from "#app/constants/quelmont.ts";
import type { IndexedTransaction, ListDirection } from "#app/reducers/core/TransactionIndex.ts";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";
import { useEndInView } from "./useEndInView.ts";

/**
 * How many transactions a page has. The first fills the view of most lists; while it doesn't, the next one is twice as
 * long: a filter that finds nothing reads everything, but not in thousands of pages, nor in any that would hold up the
 * screen.
 */
const FIRST_PAGE = 50;
const LONGEST_PAGE = 500;

type Options = {
  /** The wallet's tickets, or its other transactions. */
  isStake: boolean;
  filter: { listDirection: ListDirection };
  /** How many pixels before its end the list is read on. */
  reservePx: number;
  /** Nothing more of what is wanted can come. */
  isComplete?: boolean;
};

/**
 * Reads the wallet's list of tickets, or of other transactions, on for as long as its end is in view. Another filter, or
 * leaving the list, ends that with the page at hand. A failing daemon is asked again when the user scrolls to the end or
 * calls `readOn`.
 */
export const useReadingOn = ({ isStake, filter, reservePx, isComplete = false }: Options) => {
  const dispatch = useDispatch();
  // another record when the list was read on, or begins anew
  const position = useSelector(({ grpc }) => (isStake ? grpc.getStakeTxsAux : grpc.getRegularTxsAux));
  const isLoading = useSelector(selectors.getTransactionsRequestAttempt);
  const hasFailed = useSelector(({ grpc }) => grpc.getTransactionsRequestError !== undefined);
  const isStopped = useSelector(selectors.getStakeTransactionsCancel) && isStake;
  const isAtEnd = position.noMoreTransactions || isComplete;

  const scroller = useRef<HTMLDivElement>(null);
  const { isEndInView, look } = useEndInView(scroller, reservePx);

  const pageLength = useRef(FIRST_PAGE);
  const readOn = () => {
    void dispatch(getTransactions(isStake, pageLength.current));
    pageLength.current = Math.min(2 * pageLength.current, LONGEST_PAGE);
  };
  const readIfWanted = useEffectEvent(() => {
    if (!isEndInView) pageLength.current = FIRST_PAGE;
    else if (!isAtEnd && !isLoading && !isStopped) readOn();
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: each of them is a new reason to ask, also after a failure
  useEffect(readIfWanted, [isEndInView, filter, position, isStopped]);
  useEffect(() => {
    if (!isLoading && !hasFailed) readIfWanted();
  }, [isLoading, hasFailed]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: another choice is another list, which begins at its top
  useLayoutEffect(() => {
    if (scroller.current) scroller.current.scrollTop = 0;
  }, [filter]);

  return { scroller, look, readOn, isAtEnd };
};

/**
 * What a list shows of its loaded transactions while it is being read. Sorted by the oldest, what has come since stands at
 * its far end, and shows once all between was read.
 */
export const useReadSoFar = <Transaction extends IndexedTransaction>(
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
