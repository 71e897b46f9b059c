/*
 * Gathers the state of ticket loading from the store and adds the action that changes it.
 * `hasFailed` is derived from the stored error: anything but undefined counts as a failure.
 */
import { toggleGetTransactions } from "#app/actions/transactions/transactionPaging.ts";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";

export const useLoadingMoreTickets = () => {
  const dispatch = useDispatch();
  return {
    /** The block at which the last page began; undefined before the first page has loaded. */
    startRequestHeight: useSelector(selectors.startRequestHeight),
    ticketsFilter: useSelector(selectors.ticketsFilter),
    currentBlockHeight: useSelector(selectors.currentBlockHeight),
    transactionsRequestAttempt: useSelector(selectors.getTransactionsRequestAttempt),
    hasFailed: useSelector(({ grpc }) => grpc.getTransactionsRequestError !== undefined),
    stakeTransactionsCancel: useSelector(selectors.getStakeTransactionsCancel),
    // One action serves both ways: it stops the loading or resumes it, and
    // `stakeTransactionsCancel` tells the indicator which label to show.
    onToggleGetTransactions: () => dispatch(toggleGetTransactions()),
  };
};
