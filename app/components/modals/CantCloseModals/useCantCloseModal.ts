/*
 * Collects from the store what CantCloseModals needs: the reason that holds now, the visibility
 * flag and the two actions.
 */
import { shutdownApp } from "#app/actions/application/applicationLife.ts";
import { hideCantCloseModal } from "#app/actions/application/pageFrame.ts";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";
import { order } from "./reasons.tsx";

export const useCantCloseModal = () => {
  const dispatch = useDispatch();
  // All selectors run on each render, before the search, because hooks must not be called
  // conditionally inside find.
  const holds = {
    autoBuyerRunning: useSelector(selectors.getTicketAutoBuyerRunning),
    hasTicketFeeError: useSelector(selectors.hasTicketFeeError),
    accountMixerRunning: useSelector(selectors.getAccountMixerRunning),
    purchasingTickets: useSelector(selectors.purchaseTicketsRequestAttempt),
    dexOrdersOpen: useSelector(selectors.dexOrdersOpen),
  };
  // If hasTicketFeeError and dexOrdersOpen both hold, reason is hasTicketFeeError; if nothing
  // holds, it is undefined.
  return {
    reason: order.find((name) => holds[name]),
    cantCloseModalVisible: useSelector(selectors.cantCloseModalVisible),
    /** Also resets the exchange's refusal, so that the next attempt asks it again. */
    onHideCantCloseModal: () => dispatch(hideCantCloseModal()),
    shutdownApp: () => dispatch(shutdownApp()),
  };
};
