/*
 * Gathers what the statistics views need from the store, with the two actions that request the
 * figures. The tab and its pages each call the hook and share the figures through the store, not
 * through props.
 */
import { getMyTicketsStats, getTicketsHeatmapStats } from "#app/actions/statistics/ticketStatistics.ts";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";

export const useStatistics = () => {
  const dispatch = useDispatch();
  const voteTimeStats = useSelector(selectors.voteTimeStats);
  // While this is set hasStats is false, even if voteTimeStats still holds earlier figures.
  const getMyTicketsStatsRequest = useSelector(selectors.getMyTicketsStatsRequest);
  return {
    voteTimeStats,
    getMyTicketsStatsRequest,
    hasStats: Boolean(voteTimeStats) && !getMyTicketsStatsRequest,
    hasTickets: useSelector(selectors.hasTickets),
    averageVoteTime: useSelector(selectors.averageVoteTime),
    medianVoteTime: useSelector(selectors.medianVoteTime),
    ninetyFifthPercentileVoteTime: useSelector(selectors.ninetyFifthPercentileVoteTime),
    dailyBalancesStats: useSelector(selectors.fullDailyBalancesStats),
    stakeRewardsStats: useSelector(selectors.stakeRewardsStats),
    ticketDataHeatmap: useSelector(selectors.ticketDataHeatmap),
    sidebarOnBottom: useSelector(selectors.sidebarOnBottom),
    // The inner call is the imported action, not this property.
    getMyTicketsStats: () => dispatch(getMyTicketsStats()),
    getTicketsHeatmapStats: () => dispatch(getTicketsHeatmapStats()),
  };
};
