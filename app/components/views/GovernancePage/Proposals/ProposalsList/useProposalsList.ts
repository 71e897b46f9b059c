/*
 * Selects one stage's proposals from the store and drives the loading of further pages through a
 * fetch machine. Loading and load failures come from the machine, inventory errors and unreadable
 * proposals from the store. The result merges them into one error with a matching reload action.
 */
import { compareInventory, loadMoreProposals } from "#app/actions/GovernanceActions.ts";
import { errorMessage } from "#app/helpers/errors.ts";
import { useFetch } from "#app/hooks/index.ts";
import type { Proposal, ProposalStage } from "#app/reducers/governance.ts";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";

/**
 * One shared array, so a stage without proposals keeps the same reference on every render.
 */
const NONE: readonly Proposal[] = [];

/** The proposals of one stage. The first page is loaded when the list opens, the others by `loadMore`. */
export const useProposalsList = (stage: ProposalStage) => {
  const dispatch = useDispatch();
  const proposals: readonly Proposal[] = useSelector((state) => selectors.proposals(state)?.[stage]) ?? NONE;
  const isMissing = useSelector((state) => !selectors.inventory(state));
  const hasMore = useSelector((state) => selectors.unloadedProposals(state, stage).length > 0);
  const unreadableCount = useSelector((state) => selectors.unreadableProposalsCount(state, stage));
  const getVotesInventoryError = useSelector(selectors.getVotesInventoryError);
  const [state, send] = useFetch({
    // RESOLVE is sent only when the inventory is there, no proposal is left to load and no
    // inventory error is stored.
    initial: (start) => start({ type: isMissing || hasMore || getVotesInventoryError ? "FETCH" : "RESOLVE" }),
    load: () => dispatch(loadMoreProposals(stage)),
  });
  const isLoading = state.matches("loading");
  // A stored inventory error takes precedence over the machine's own.
  const failure = getVotesInventoryError ?? (state.matches("failure") && state.context.error);
  // RETRY is sent only from the failure state. An inventory error can be present in another state,
  // where FETCH is sent instead.
  const error = failure
    ? { text: errorMessage(failure), reload: () => send({ type: state.matches("failure") ? "RETRY" : "FETCH" }) }
    : unreadableCount > 0 && {
        text: `Proposals that can't be read: ${unreadableCount}`,
        reload: () => dispatch(compareInventory()),
      };
  return {
    proposals,
    isLoading,
    /** Proposals that were loaded before it stay. */
    error: (!isLoading && error) || undefined,
    /** Undefined when there are no more. */
    loadMore: hasMore && !isLoading && !failure ? () => send({ type: "FETCH" }) : undefined,
  };
};
