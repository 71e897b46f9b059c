import type {
  BallotVote,
  ClientKey,
  EligibleTickets,
  HttpAnswer,
  ProposalWalletVote,
  WalletEligibleTicket,
} from "#app/constants/records.ts";
import type { RawProposal, VoteSummary, VotesInventory } from "#app/helpers/serviceAnswers.ts";

/** `cvURL` is the proposal server's API base for the current network. */
export type ProposalCalls = {
  getProposalsBatch: (params: {
    cvURL: string;
    requests: { token: string; filenames: string[] }[];
  }) => Promise<HttpAnswer<{ records: Record<string, RawProposal> }>>;
  getProposalsVoteSummaryBatch: (params: {
    cvURL: string;
    tokens: string[];
  }) => Promise<HttpAnswer<{ summaries: Record<string, VoteSummary> }>>;
  getProposalDetails: (params: { cvURL: string; token: string }) => Promise<HttpAnswer<{ record: RawProposal }>>;
  getProposalVoteDetails: (params: {
    cvURL: string;
    token: string;
  }) => Promise<HttpAnswer<{ vote: { eligibletickets: string[] } }>>;
  /**
   * The wallet's tickets for the vote on a proposal, and the vote of the first of them. They are selected in the bridge
   * from tens of thousands, too many to send to the page. While the vote is active, the eligible tickets are cached.
   */
  getWalletBallot: (
    walletService: ClientKey,
    params: { cvURL: string; token: string; isVoteActive: boolean },
  ) => Promise<{ walletEligibleTickets: WalletEligibleTicket[]; votebit?: string }>;
  getProposalVoteResults: (params: {
    cvURL: string;
    token: string;
  }) => Promise<HttpAnswer<{ votes: { ticket: string; votebit: string }[] }>>;
  getVotesInventory: (params: { cvURL: string }) => Promise<HttpAnswer<VotesInventory>>;
  castBallot: (params: {
    cvURL: string;
    votes: BallotVote[];
  }) => Promise<HttpAnswer<{ receipts: { errorcontext?: string }[] }>>;
  /** Returns the elements of its Markdown text, a `Root` as JSON. Parses one text at a time. */
  parseProposal: (text: string) => Promise<string>;
  setCivaraPath: () => void;
  getEligibleTickets: (token: string) => EligibleTickets | null;
  saveEligibleTickets: (token: string, tickets: EligibleTickets) => void;
  saveCvVote: (vote: ProposalWalletVote, token: string, testnet: boolean, walletName: string) => void;
  getProposalWalletVote: (token: string, testnet: boolean, walletName: string) => ProposalWalletVote | null;
  removeCachedProposals: (tokens: string[]) => void;
};
