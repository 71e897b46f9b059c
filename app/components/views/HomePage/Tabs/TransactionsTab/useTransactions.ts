/*
 * Reads the sent and received amounts and the chart's data from the store, unchanged.
 */
import * as selectors from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";

export const useTransactions = () => ({
  balanceSent: useSelector(selectors.balanceSent),
  balanceReceived: useSelector(selectors.balanceReceived),
  sentAndReceivedTransactions: useSelector(selectors.sentAndReceivedTransactions),
});
