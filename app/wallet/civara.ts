/** The proposal server's calls and the files in which proposals and votes are remembered. */
import {
  getEligibleTickets,
  getProposalWalletVote,
  removeCachedProposals,
  saveCvVote,
  saveEligibleTickets,
  setCivaraPath,
} from "#app/config/civaraCache.ts";
import * as server from "#app/middleware/civaraapi.ts";
import type { CallLog } from "./callLog.ts";
import type { ProposalCalls } from "./surface/civara.ts";

export const proposalCalls = ({ withLogNoData }: CallLog): ProposalCalls => ({
  getProposalsBatch: withLogNoData(server.getProposalsBatch, "getProposalsBatch"),
  getProposalsVoteSummaryBatch: withLogNoData(server.getProposalsVoteSummaryBatch, "getProposalsVoteSummaryBatch"),
  getProposalDetails: withLogNoData(server.getProposalDetails, "getProposalDetails"),
  getProposalVoteDetails: withLogNoData(server.getProposalVoteDetails, "getProposalVoteDetails"),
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
