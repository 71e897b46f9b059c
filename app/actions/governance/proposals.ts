/**
 * The lists of proposals. The inventory contains only their tokens; the proposals are loaded page by page, as far as
 * the user scrolls.
 *
 * The server may move a proposal to another stage between any two answers. So a list requests the tokens that no list
 * has loaded yet, instead of counting pages; and all loads share a queue, so that no proposal is requested twice.
 */
import { civara } from "#app/bridge.ts";
import { PROPOSAL_METADATA_FILE, PROPOSAL_VOTE_METADATA_FILE } from "#app/constants/governance.ts";
import { parseRawProposal } from "#app/helpers/civara.ts";
import type { RawProposal, VoteSummary } from "#app/helpers/serviceAnswers.ts";
import type { Proposal, ProposalInventory, ProposalStage } from "#app/reducers/governance.ts";
import * as selectors from "#app/selectors/index.ts";
import { type Command, runRequest, type State, type Step } from "#app/store/index.ts";
import { logFailure } from "../core/backgroundWork.ts";
import { enqueue } from "../core/enqueue.ts";
import { logError } from "../core/errorLog.ts";
import { tokensIn, updateInventoryFromApiData, withLoadedProposals, withoutMovedProposals } from "./proposalLists.ts";
import { askProposalServer, ownValue } from "./proposalServer.ts";
import { fillVoteSummary } from "./voteFigures.ts";

/** The name of the queue in which proposals are loaded. */
const PROPOSAL_LOADS = "proposals";

const fetchInventory = (): Command<ProposalInventory> => async (dispatch) =>
  updateInventoryFromApiData(await dispatch(askProposalServer(civara.getVotesInventory, {})));

/** Loads the inventory, and the first page of proposals under vote and under discussion. */
export const getTokenAndInitialBatch = (): Command => (dispatch, getState, session) =>
  session.once("getTokenAndInitialBatch", () =>
    enqueue(session, PROPOSAL_LOADS, async () => {
      // the settings can be saved while no wallet is open
      if (!selectors.walletService(getState())) return;
      civara.setCivaraPath();
      try {
        const before = selectors.inventory(getState());
        const loading = runRequest(dispatch, "GETVOTES_INVENTORY", async () => ({
          inventory: await dispatch(fetchInventory()),
        }));
        const { inventory } = await loading;
        civara.removeCachedProposals(inventory.activeVote);
        if (before) dispatch(removeMovedProposals(before, inventory));
        await dispatch(getInitialBatch(inventory));
      } catch (error) {
        dispatch({ type: "GETVOTES_INVENTORY_FAILED", error });
        throw error;
      }
    }),
  );

const getInitialBatch =
  ({ activeVote, preVote }: ProposalInventory): Command =>
  async (dispatch, getState) => {
    const pageSize = selectors.proposallistpagesize(getState());
    const pages = [activeVote, preVote].map((tokens) => tokens.slice(0, pageSize));
    const batches = pages.flat().length < pageSize ? [pages.flat()] : pages;
    for (const batch of batches) if (batch.length > 0) await dispatch(getProposalsAndUpdateVoteStatus(batch));
  };

/** Removes the proposals whose stage has changed from the lists, and returns their tokens. */
const removeMovedProposals =
  (before: ProposalInventory, after: ProposalInventory): Step<string[]> =>
  (dispatch, getState) => {
    const lists = selectors.proposals(getState());
    const proposals = withoutMovedProposals(lists, before, after);
    const kept = new Set(tokensIn(proposals));
    const removed = tokensIn(lists).filter((token) => !kept.has(token));
    if (removed.length > 0) dispatch({ type: "REMOVED_PROPOSALS_FROM_LIST", proposals });
    return removed;
  };

/** Updates the lists: loads proposals that are new or have changed their stage. Never throws. */
export const compareInventory = (): Command => (dispatch, getState, session) =>
  session.once("compareInventory", () =>
    enqueue(session, PROPOSAL_LOADS, async () => {
      const before = selectors.inventory(getState());
      const comparing = runRequest(dispatch, "COMPARE_INVENTORY", async () => {
        if (!before) throw new Error("There is no inventory to compare with");
        return { inventory: await dispatch(fetchInventory()) };
      });
      const compared = await logFailure(comparing);
      if (!before || !compared) return;
      const known = new Set(tokensIn(before));
      const moved = new Set(dispatch(removeMovedProposals(before, compared.inventory)));
      const tokens = tokensIn(compared.inventory).filter((token) => !known.has(token) || moved.has(token));
      if (tokens.length > 0) await logFailure(dispatch(getProposalsAndUpdateVoteStatus(tokens)));
    }),
  );

/** Loads the next page of proposals of a stage, if there is one. Loads the inventory first if it is missing. */
export const loadMoreProposals =
  (stage: ProposalStage): Command =>
  async (dispatch, getState, session) => {
    if (!selectors.inventory(getState()) || selectors.getVotesInventoryError(getState())) {
      await dispatch(getTokenAndInitialBatch());
      if (selectors.proposals(getState())?.[stage]?.length) return;
    }
    await enqueue(session, PROPOSAL_LOADS, async () => {
      const state = getState();
      const tokens = selectors.unloadedProposals(state, stage).slice(0, selectors.proposallistpagesize(state));
      if (tokens.length > 0) await dispatch(getProposalsAndUpdateVoteStatus(tokens));
    });
  };

/** Loads these proposals without their texts. Those that the server doesn't describe, or wrongly, are left out. */
export const getProposalsAndUpdateVoteStatus =
  (tokens: string[]): Command =>
  async (dispatch, getState) => {
    await runRequest(dispatch, "GETPROPROSAL_UPDATEVOTESTATUS", async () => {
      const filenames = [PROPOSAL_METADATA_FILE, PROPOSAL_VOTE_METADATA_FILE];
      const requests = tokens.map((token) => ({ token, filenames }));
      const { records } = await dispatch(askProposalServer(civara.getProposalsBatch, { requests }));
      const { summaries } = await dispatch(askProposalServer(civara.getProposalsVoteSummaryBatch, { tokens }));
      const state = getState();
      const loaded: Proposal[] = [];
      const unreadable: string[] = [];
      for (const token of tokens) {
        try {
          loaded.push(listedProposal(token, ownValue(records, token), ownValue(summaries, token), state));
        } catch (error) {
          unreadable.push(token);
          logError("A proposal can't be read", error);
        }
      }
      return { proposals: withLoadedProposals(selectors.proposals(state), loaded), unreadable };
    });
  };

const listedProposal = (token: string, record: RawProposal, summary: VoteSummary, state: State): Proposal => {
  const { lastCivaraAccessTime = 0, lastCivaraAccessBlock = 0 } = state.governance;
  const vote = civara.getProposalWalletVote(token, selectors.isTestNet(state), selectors.requireWalletName(state));
  const proposal = fillVoteSummary(parseRawProposal(record), summary, state);
  return {
    ...proposal,
    token,
    proposalStatus: record.status,
    currentVoteChoice: vote?.voteChoice ?? "abstain",
    modifiedSinceLastAccess: record.timestamp > lastCivaraAccessTime,
    votingSinceLastAccess: proposal.startVoteHeight > lastCivaraAccessBlock,
  };
};

export const resetInventoryAndProposals = (): Step => (dispatch) => {
  dispatch({ type: "DISABLE_CIVARA_SUCCESS" });
};
