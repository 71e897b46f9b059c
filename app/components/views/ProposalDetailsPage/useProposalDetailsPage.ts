import { useEffect } from "react";
import { useParams } from "react-router";
import { getProposalDetails } from "#app/actions/GovernanceActions.ts";
import { errorMessage } from "#app/helpers/errors.ts";
import { useFetch } from "#app/hooks/index.ts";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";

/** The proposal in the route. Its details are loaded once, and again when its vote has changed since. */
export const useProposalDetailsPage = () => {
  const { token = "" } = useParams();
  const dispatch = useDispatch();
  const viewedProposalDetails = useSelector((state) => selectors.proposalDetails(state, token));
  const listedStatus = useSelector((state) => selectors.listedProposal(state, token)?.voteStatus);
  const linkedProposal = useSelector((state) => selectors.linkedProposal(state, token));
  const isCurrent = listedStatus === undefined || viewedProposalDetails?.voteStatus === listedStatus;
  // the text is loaded first
  const isLoaded = viewedProposalDetails?.walletEligibleTickets !== undefined && isCurrent;

  const [state, send] = useFetch({
    initial: (start) => start({ type: isLoaded ? "RESOLVE" : "FETCH" }),
    load: () => dispatch(getProposalDetails(token)),
  });
  // the lists may have been refreshed while the details were loading or open
  const isOutdated = state.matches("success") && !isLoaded;
  useEffect(() => {
    if (isOutdated) send({ type: "FETCH" });
  }, [isOutdated, send]);

  return {
    votingStatus: state.value,
    viewedProposalDetails,
    linkedProposal,
    error: errorMessage(state.context.error),
    reload: () => send({ type: "RETRY" }),
  };
};
