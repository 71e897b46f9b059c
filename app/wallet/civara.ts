/** The proposal server's calls, and the files in which proposals and votes are stored. */
import {
  getEligibleTickets,
  getProposalWalletVote,
  removeCachedProposals,
  saveCvVote,
  saveEligibleTickets,
  setCivaraPath,
} from "#app/config/civaraCache.ts";
import { hexReversedHashToArray } from "#app/helpers/byteActions.ts";
import * as server from "#app/middleware/civaraapi.ts";
import type { CallLog } from "./callLog.ts";
import type { ProposalCalls } from "./surface/civara.ts";
import type { TransactionCalls } from "./surface/transactions.ts";

/** The proposals whose stored tickets are from this run. */
const requested = new Set<string>();

/**
 * Requests the tickets once in each run while the vote is active: they are tens of thousands. A list from an earlier run
 * doesn't count: if the server's answer was false, it would keep the wallet from voting until the vote is over.
 */
const eligibleTicketsOf = async (proposal: { cvURL: string; token: string }, isVoteActive: boolean) => {
  const { token } = proposal;
  const stored = requested.has(token) && getEligibleTickets(token)?.eligibleTickets;
  if (stored) return stored;
  const { eligibletickets: eligibleTickets, isComplete } = (await server.getProposalVoteDetails(proposal)).data.vote;
  if (isVoteActive && isComplete) {
    // the file is written in the background
    setImmediate(() => {
      saveEligibleTickets(token, { eligibleTickets });
      requested.add(token);
    });
  }
  return eligibleTickets;
};

export const proposalCalls = (
  { withLogNoData }: CallLog,
  { committedTickets }: Pick<TransactionCalls, "committedTickets">,
): Omit<ProposalCalls, "parseProposal"> => ({
  getProposalsBatch: withLogNoData(server.getProposalsBatch, "getProposalsBatch"),
  getProposalsVoteSummaryBatch: withLogNoData(server.getProposalsVoteSummaryBatch, "getProposalsVoteSummaryBatch"),
  getProposalDetails: withLogNoData(server.getProposalDetails, "getProposalDetails"),
  getProposalVoteDetails: withLogNoData(server.getProposalVoteDetails, "getProposalVoteDetails"),
  getWalletBallot: withLogNoData(async (walletService, { isVoteActive, ...proposal }) => {
    const hashes = (await eligibleTicketsOf(proposal, isVoteActive)).map(hexReversedHashToArray);
    const { ticketAddresses: walletEligibleTickets } = await committedTickets(walletService, hashes);
    const [first] = walletEligibleTickets;
    if (!first) return { walletEligibleTickets };
    const { votes } = (await server.getProposalVoteResults(proposal)).data;
    return { walletEligibleTickets, votebit: votes.find(({ ticket }) => ticket === first.ticket)?.votebit };
  }, "getWalletBallot"),
  getProposalVoteResults: withLogNoData(server.getProposalVoteResults, "getProposalVoteResults"),
  getVotesInventory: withLogNoData(server.getVotesInventory, "getVotesInventory"),
  castBallot: withLogNoData(server.castBallot, "castBallot"),
  setCivaraPath,
  getEligibleTickets,
  saveEligibleTickets,
  saveCvVote,
  getProposalWalletVote,
  removeCachedProposals,
});
