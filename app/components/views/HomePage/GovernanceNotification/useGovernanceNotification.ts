/*
 * Collects the counts of open votes from the store and wraps the navigation actions in dispatching
 * callbacks.
 */
import {
  goToActiveProposals,
  goToConsensusChanges,
  goToTreasurySpending,
} from "#app/actions/application/navigation.ts";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";

/** The number of open votes of this wallet, and the route for each kind. */
export const useGovernanceNotification = () => {
  const dispatch = useDispatch();
  // Without loaded policies the count is 0. A spend is open while its policy is empty or
  // "abstain", so "abstain", "" and "no" count as 2.
  const tspendPolicies = useSelector(selectors.tspendPolicies) ?? [];
  return {
    canVote: !useSelector(selectors.isHardwareWallet),
    newNotYetVotedAgendasCount: useSelector(selectors.newNotYetVotedAgendasCount),
    newNotYetVotedActiveProposalsCount: useSelector(selectors.newNotYetVotedActiveProposalsCount),
    newNotYetVotedTSpendCount: tspendPolicies.filter(({ policy }) => !policy || policy === "abstain").length,
    // Wrapped so that the click event isn't passed on to the action.
    goToConsensusChanges: () => dispatch(goToConsensusChanges()),
    goToActiveProposals: () => dispatch(goToActiveProposals()),
    goToTreasurySpending: () => dispatch(goToTreasurySpending()),
  };
};
