import * as selectors from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";

/** The open wallet's connections, and the network they serve. */
export const useService = () => ({
  walletService: useSelector(selectors.walletService),
  ticketBuyerService: useSelector(selectors.ticketBuyerService),
  isMainNet: useSelector(selectors.isMainNet),
  isTestNet: useSelector(selectors.isTestNet),
});
