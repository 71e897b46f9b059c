/*
 * Gathers the store's values for the staking overview into one object, with a subscription for
 * each value.
 */
import * as selectors from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";

/**
 * Every property is a hook call, so none may become conditional. `tsDate` is a function that turns
 * a timestamp into a date for display.
 */
export const useStakeInfo = () => ({
  areTicketsCounted: useSelector(selectors.areTicketsCounted),
  isSPV: useSelector(selectors.isSPV),
  ownMempoolTicketsCount: useSelector(selectors.ownMempoolTicketsCount),
  immatureTicketsCount: useSelector(selectors.immatureTicketsCount),
  liveTicketsCount: useSelector(selectors.liveTicketsCount),
  unspentTicketsCount: useSelector(selectors.unspentTicketsCountOfDaemon),
  votedTicketsCount: useSelector(selectors.votedTicketsCount),
  revokedTicketsCount: useSelector(selectors.revokedTicketsCount),
  expiredTicketsCount: useSelector(selectors.expiredTicketsCount),
  totalSubsidy: useSelector(selectors.totalSubsidy),
  lastVotedTicket: useSelector(selectors.lastVotedTicket),
  currencyDisplay: useSelector(selectors.currencyDisplay),
  tsDate: useSelector(selectors.tsDate),
});

/**
 * Follows the hook, so a new figure reaches the components' props without a second declaration.
 */
export type StakeFigures = ReturnType<typeof useStakeInfo>;
