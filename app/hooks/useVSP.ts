import * as selectors from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";

/** The wallet's unspent VSP tickets by fee status, and whether a fee payment failed. */
export const useVSP = () => ({
  vspTickets: useSelector(selectors.vspTicketsByFeeStatus),
  hasTicketFeeError: useSelector(selectors.hasTicketFeeError),
});
