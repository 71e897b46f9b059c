/*
 * Reads the ticket counts, amounts and chart data from the store; note that earnedStakingReward
 * comes from the selector named totalSubsidy.
 */
import * as selectors from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";

export const useTickets = () => ({
  areTicketsCounted: useSelector(selectors.areTicketsCounted),
  totalValueOfLiveTickets: useSelector(selectors.totalValueOfLiveTickets),
  earnedStakingReward: useSelector(selectors.totalSubsidy),
  activeTicketsCount: useSelector(selectors.activeTicketsCount),
  votedTicketsCount: useSelector(selectors.votedTicketsCount),
  ticketDataChart: useSelector(selectors.ticketDataChart),
});
