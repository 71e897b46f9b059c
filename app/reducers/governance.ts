/** The loaded proposals of the Civara system. */
import { PROPOSALS_MAX_PAGE_SIZE } from "#app/constants/governance.ts";
import type { VoteOption, WalletEligibleTicket } from "#app/constants/records.ts";
import type { RawProposal } from "#app/helpers/serviceAnswers.ts";
import { type Bare, type Failure, none, type Requests, type Rules, type StateOf, slice } from "./core/slice.ts";

export type ProposalStage =
  "preVote" | "activeVote" | "finishedVote" | "approvedVote" | "rejectedVote" | "abandonedVote";

/** Tokens in the order the server gives them. */
export type ProposalInventory = Record<ProposalStage, string[]>;

export type Proposal = RawProposal & {
  token: string;
  linkto?: string;
  /** the record's state and the vote's state; unknown for a proposal that is in no list */
  proposalStatus?: number;
  voteStatus?: number;
  approved?: boolean;
  voteOptions?: VoteOption[];
  voteCounts?: Record<string, number>;
  totalVotes?: number;
  quorumMinimumVotes?: number;
  quorumPass?: boolean;
  voteResult?: "passed" | "declined";
  startVoteHeight?: number;
  /** negative once the vote is over */
  blocksLeft?: number;
  endTimestamp?: number;
  currentVoteChoice?: VoteOption | "abstain";
  modifiedSinceLastAccess?: boolean;
  votingSinceLastAccess?: boolean;
  /** the last three fields are loaded with the proposal's details, once the wallet's tickets are known */
  hasEligibleTickets?: boolean;
  eligibleTicketCount?: number;
  walletEligibleTickets?: WalletEligibleTicket[];
};

/** A finished proposal is in two lists: "finished", and "approved" or "rejected". */
export type ProposalLists = Partial<Record<ProposalStage, Proposal[]>>;

const emptyStages = () => ({
  preVote: [],
  activeVote: [],
  finishedVote: [],
  approvedVote: [],
  rejectedVote: [],
  abandonedVote: [],
});

const fields = {
  application: { proposallistpagesize: PROPOSALS_MAX_PAGE_SIZE },
  wallet: {
    inventory: none<ProposalInventory>(),
    proposals: emptyStages() as ProposalLists | undefined,
    /** tokens of the inventory that the server didn't describe properly */
    unreadableProposals: [] as readonly string[],
    proposalsDetails: {} as Readonly<Record<string, Proposal>>,
    getProposalsAttempt: false,
    getProposalError: none<unknown>(),
    getVotesInventoryError: none<unknown>(),
    /** when the user last left the proposals' pages: Unix seconds, and the chain's height */
    lastCivaraAccessTime: none<number>(),
    lastCivaraAccessBlock: none<number>(),
  },
};

export type GovernanceState = StateOf<typeof fields>;

type LoadedProposal = { token: string; proposal: Proposal; proposals?: ProposalLists };

export type GovernancePayloads = Requests<"COMPARE_INVENTORY" | "UPDATEVOTECHOICE"> & {
  GETVOTES_INVENTORY_ATTEMPT: Bare;
  GETVOTES_INVENTORY_SUCCESS: { inventory: ProposalInventory };
  GETVOTES_INVENTORY_FAILED: Failure;
  GETPROPROSAL_UPDATEVOTESTATUS_ATTEMPT: Bare;
  GETPROPROSAL_UPDATEVOTESTATUS_SUCCESS: { proposals: ProposalLists; unreadable: readonly string[] };
  GETPROPROSAL_UPDATEVOTESTATUS_FAILED: Failure;
  GETPROPOSAL_ATTEMPT: Bare;
  GETPROPOSAL_SUCCESS: LoadedProposal;
  GETPROPOSAL_FAILED: Failure;
  PROPOSAL_TEXT_LOADED: { token: string; proposal: Proposal };
  UPDATEVOTECHOICE_SUCCESS: LoadedProposal;
  COMPARE_INVENTORY_SUCCESS: { inventory: ProposalInventory };
  REMOVED_PROPOSALS_FROM_LIST: { proposals: ProposalLists };
  DISABLE_CIVARA_SUCCESS: Bare;
  SET_CIVARA_LAST_ACCESS_SUCCESS: { timestamp: number; currentBlockHeight: number };
  WALLETREADY: { lastCivaraAccessTime?: number; lastCivaraAccessBlock?: number };
};

const withDetails = ({ token, proposal, proposals }: LoadedProposal, { proposalsDetails }: GovernanceState) => ({
  proposalsDetails: { ...proposalsDetails, [token]: proposal },
  proposals,
});

export const governance = slice(fields, {
  GETVOTES_INVENTORY_ATTEMPT: { getProposalsAttempt: true, getVotesInventoryError: undefined },
  GETVOTES_INVENTORY_SUCCESS: ({ inventory }) => ({
    inventory,
    unreadableProposals: [],
    getProposalsAttempt: false,
    getVotesInventoryError: undefined,
  }),
  GETVOTES_INVENTORY_FAILED: ({ error }) => ({ getProposalsAttempt: false, getVotesInventoryError: error }),
  GETPROPROSAL_UPDATEVOTESTATUS_ATTEMPT: { getProposalsAttempt: true },
  GETPROPROSAL_UPDATEVOTESTATUS_SUCCESS: ({ proposals, unreadable }, { unreadableProposals }) => ({
    proposals,
    unreadableProposals: [...unreadableProposals, ...unreadable],
    getProposalsAttempt: false,
    getProposalError: undefined,
  }),
  GETPROPROSAL_UPDATEVOTESTATUS_FAILED: ({ error }) => ({ getProposalsAttempt: false, getProposalError: error }),
  GETPROPOSAL_ATTEMPT: { getProposalsAttempt: true, getProposalError: undefined },
  GETPROPOSAL_SUCCESS: (loaded, state) => ({ ...withDetails(loaded, state), getProposalsAttempt: false }),
  // the lists keep their records until the wallet's tickets are known
  PROPOSAL_TEXT_LOADED: ({ token, proposal }, { proposalsDetails }) => ({
    proposalsDetails: { ...proposalsDetails, [token]: proposal },
  }),
  GETPROPOSAL_FAILED: ({ error }) => ({ getProposalsAttempt: false, getProposalError: error }),
  UPDATEVOTECHOICE_SUCCESS: withDetails,
  COMPARE_INVENTORY_SUCCESS: ({ inventory }) => ({ inventory, unreadableProposals: [] }),
  REMOVED_PROPOSALS_FROM_LIST: ({ proposals }) => ({ proposals }),
  DISABLE_CIVARA_SUCCESS: {
    inventory: emptyStages(),
    proposals: { activeVote: [], abandonedVote: [], preVote: [], finishedVote: [] },
  },
  // the marks of new proposals are kept until the wallet is reopened, so that viewing one proposal does not clear them
  SET_CIVARA_LAST_ACCESS_SUCCESS: {},
  WALLETREADY: ({ lastCivaraAccessTime, lastCivaraAccessBlock }) => ({ lastCivaraAccessTime, lastCivaraAccessBlock }),
} satisfies Rules<GovernanceState, GovernancePayloads>);
