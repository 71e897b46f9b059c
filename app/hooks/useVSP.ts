import * as selectors from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";

/** The wallet's unspent VSP tickets by the state of their fee, and whether paying one failed. */
export const useVSP = () => ({
  vspTickets: useSelector(selectors.vspTicketsByFeeStatus),
  hasTicketFeeError: useSelector(selectors.hasTicketFeeError),
});
