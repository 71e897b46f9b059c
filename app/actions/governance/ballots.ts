/** The wallet's vote on a proposal: a signed message for each of its eligible tickets, all sent in one ballot. */

import { civara, wallet } from "#app/bridge.ts";
import type { BallotVote, ClientKey, VoteOption, WalletEligibleTicket } from "#app/constants/records.ts";
import { saidBy } from "#app/helpers/errors.ts";
import { required } from "#app/helpers/required.ts";
import type { Proposal } from "#app/reducers/governance.ts";
import * as selectors from "#app/selectors/index.ts";
import { type Command, runRequest, type Session } from "#app/store/index.ts";
import { unlockAcctAndExecFn } from "../accounts/accountLocks.ts";
import { logFailure, runInBackground } from "../core/backgroundWork.ts";
import { runChange } from "../core/runChange.ts";
import { getProposalDetails } from "./proposalDetails.ts";
import { withProposal } from "./proposalLists.ts";
import { askProposalServer, ownValue } from "./proposalServer.ts";
import { fillVoteSummary } from "./voteFigures.ts";

/**
 * Votes with all of the wallet's tickets. Once the server has accepted the ballot, the vote counts as cast, whatever
 * fails later.
 */
export const updateVoteChoice =
  (proposal: Proposal, choiceId: string, passphrase: string): Command =>
  async (dispatch, getState, session) => {
    const voteChoice = proposal.voteOptions?.find(({ id }) => id === choiceId);
    if (!voteChoice) throw "Unknown vote choice for proposal";
    const { token, walletEligibleTickets = [] } = proposal;
    if (walletEligibleTickets.length === 0) throw "No ticket of this wallet can vote on the proposal";
    await runRequest(dispatch, "UPDATEVOTECHOICE", async () => {
      const state = getState();
      const votes = await dispatch(signVotes(proposal, voteChoice, passphrase));
      try {
        await castVotes(session, { cvURL: selectors.civaraURL(state), token }, votes, voteChoice);
      } catch (error) {
        // the server may have counted some of the votes all the same, or an earlier one
        runInBackground(dispatch(getProposalDetails(token)));
        throw error;
      }
      // the vote must be stored even if the wallet was closed meanwhile
      const vote = { token, walletEligibleTickets, voteChoice };
      civara.saveCvVote(vote, token, selectors.isTestNet(state), selectors.requireWalletName(state));
      const counted = (await logFailure(dispatch(withNewFigures(proposal)))) ?? proposal;
      const voted: Proposal = { ...counted, currentVoteChoice: voteChoice };
      return { token, proposal: voted, proposals: withProposal(selectors.proposals(getState()), voted) };
    });
  };

/** Resolves when the server has accepted every vote, also after the wallet was closed. */
const castVotes = async (
  session: Session,
  proposal: { cvURL: string; token: string },
  votes: BallotVote[],
  { bit }: VoteOption,
): Promise<void> => {
  const areCounted = async () => {
    const counted = (await civara.getProposalVoteResults(proposal)).data.votes;
    const cast = new Set(counted.map(({ ticket, votebit }) => `${ticket} ${votebit}`));
    return votes.every(({ ticket }) => cast.has(`${ticket} ${bit}`));
  };
  const receipts = await runChange(
    session,
    async () => (await civara.castBallot({ cvURL: proposal.cvURL, votes })).data.receipts,
    async () => ((await areCounted()) ? [] : undefined),
  );
  const refusal = receipts.find(({ errorcontext }) => errorcontext)?.errorcontext;
  // Chromium repeats a request whose connection was lost, and the server refuses the same ballot the second time
  if (refusal && !(await logFailure(areCounted()))) throw saidBy("The proposal server", refusal);
};

const signVotes =
  ({ token, walletEligibleTickets = [] }: Proposal, { bit }: VoteOption, passphrase: string): Command<BallotVote[]> =>
  async (dispatch, getState) => {
    const service = selectors.requireWalletService(getState());
    const votebit = Number(bit).toString(16);
    const messages = walletEligibleTickets.map(({ ticket, address }) => ({
      address,
      message: `${token}${ticket}${votebit}`,
    }));
    const accounts = await accountsOf(walletEligibleTickets, service);
    const { replies } = await dispatch(
      unlockAcctAndExecFn(passphrase, accounts, () => wallet.signMessages(service, messages)),
    );
    return walletEligibleTickets.map(({ ticket }, index) => {
      const { signature, error } = required(replies[index], "signature of a vote");
      if (error) throw error;
      return { token, ticket, votebit, signature };
    });
  };

/** The accounts that must be unlocked to sign: the tickets of one vote can belong to several accounts. */
const accountsOf = async (tickets: readonly WalletEligibleTicket[], service: ClientKey): Promise<number[]> => {
  const addresses = new Set(tickets.map(({ address }) => address));
  const owners = await Promise.all(Array.from(addresses, (address) => wallet.validateAddress(service, address)));
  return [...new Set(owners.map(({ accountNumber }) => accountNumber))];
};

const withNewFigures =
  (proposal: Proposal): Command<Proposal> =>
  async (dispatch, getState) => {
    const tokens = [proposal.token];
    const { summaries } = await dispatch(askProposalServer(civara.getProposalsVoteSummaryBatch, { tokens }));
    return fillVoteSummary(proposal, ownValue(summaries, proposal.token), getState());
  };
