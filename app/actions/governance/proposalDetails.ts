/** One proposal in full: its text, and whether and how this wallet votes on it. */
import { civara } from "#app/bridge.ts";
import { PROPOSAL_VOTING_ACTIVE } from "#app/constants/governance.ts";
import type { VoteOption, WalletEligibleTicket } from "#app/constants/records.ts";
import { parseRawProposal } from "#app/helpers/civara.ts";
import type { Proposal, ProposalLists } from "#app/reducers/governance.ts";
import * as selectors from "#app/selectors/index.ts";
import { type Command, push, runRequest } from "#app/store/index.ts";
import { isVotedOn, withProposal } from "./proposalLists.ts";
import { askProposalServer } from "./proposalServer.ts";

/** After this time, the proposal's text has been drawn. */
const DRAWING_MS = 50;

export const viewProposalDetails = (token: string) => push(`/proposal/details/${encodeURIComponent(token)}`);

/**
 * Loads the text of a proposal and, once it is voted on, the wallet's tickets and its choice. The text is shown before
 * the tickets are found.
 */
export const getProposalDetails =
  (token: string): Command =>
  async (dispatch) => {
    await runRequest(dispatch, "GETPROPOSAL", () => dispatch(fetchProposalDetails(token)));
  };

const fetchProposalDetails =
  (token: string): Command<{ token: string; proposal: Proposal; proposals?: ProposalLists }> =>
  async (dispatch, getState) => {
    const listed = selectors.listedProposal(getState(), token);
    const loadText = async () => {
      const { record } = await dispatch(askProposalServer(civara.getProposalDetails, { token }));
      const text = { ...parseRawProposal(record), token };
      dispatch({
        type: "PROPOSAL_TEXT_LOADED",
        token,
        proposal: { ...listed, ...text, walletEligibleTickets: undefined },
      });
      return text;
    };
    const text = await loadText();
    const vote = listed && isVotedOn(listed) ? await dispatch(getWalletVote(listed)) : undefined;
    const lists = selectors.proposals(getState());
    const current = selectors.listedProposal(getState(), token);
    // if the stage has changed meanwhile, the page loads the proposal again
    const isSameStage = current?.voteStatus === listed?.voteStatus;
    const known = isSameStage ? current : listed;
    const walletEligibleTickets = vote?.walletEligibleTickets ?? [];
    const proposal: Proposal = {
      ...known,
      ...text,
      walletEligibleTickets,
      hasEligibleTickets: walletEligibleTickets.length > 0,
      eligibleTicketCount: known && walletEligibleTickets.length,
      currentVoteChoice: vote?.voteChoice,
      modifiedSinceLastAccess: false,
      votingSinceLastAccess: false,
    };
    return { token, proposal, proposals: isSameStage ? withProposal(lists, proposal) : lists };
  };

type WalletVote = { walletEligibleTickets: WalletEligibleTicket[]; voteChoice: VoteOption | "abstain" };

/**
 * Returns the vote that this wallet cast, or else the choice that the server has for its first ticket. That choice is
 * never stored: a false one would keep the user from voting later, too.
 */
const getWalletVote =
  (proposal: Proposal): Command<WalletVote> =>
  async (_dispatch, getState) => {
    const { token } = proposal;
    const castVote = () =>
      civara.getProposalWalletVote(token, selectors.isTestNet(getState()), selectors.requireWalletName(getState()));
    const cast = castVote();
    if (cast) return cast;
    const walletService = selectors.requireWalletService(getState());
    const ballot = {
      cvURL: selectors.civaraURL(getState()),
      token,
      isVoteActive: proposal.voteStatus === PROPOSAL_VOTING_ACTIVE,
    };
    // the bridge blocks the page while it prepares tens of thousands of tickets for the daemon
    await new Promise((resolve) => setTimeout(resolve, DRAWING_MS));
    const { walletEligibleTickets, votebit } = await civara.getWalletBallot(walletService, ballot);
    const voteChoice = proposal.voteOptions?.find(({ bit }) => String(bit) === votebit) ?? "abstain";
    // the user may have voted meanwhile
    return castVote() ?? { walletEligibleTickets, voteChoice };
  };
