/*
 * Supplies the home page with its store values and with two navigation callbacks that dispatch
 * their action when called. The selected tsDate is itself a function that turns a timestamp into a
 * date, not a date.
 */
import { goToMyTickets, goToTransactionHistory } from "#app/actions/application/navigation.ts";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";

export const useHomePage = () => {
  const dispatch = useDispatch();
  return {
    totalBalance: useSelector(selectors.totalBalance),
    transactions: useSelector(selectors.homeHistoryTransactions),
    tickets: useSelector(selectors.homeHistoryTickets),
    getTransactionsRequestAttempt: useSelector(selectors.getTransactionsRequestAttempt),
    tsDate: useSelector(selectors.tsDate),
    isHardwareWallet: useSelector(selectors.isHardwareWallet),
    goToTransactionHistory: () => dispatch(goToTransactionHistory()),
    goToMyTickets: () => dispatch(goToMyTickets()),
  };
};
