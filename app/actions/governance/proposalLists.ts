/** Keeps the loaded proposals in one list for each stage, in the order in which they were loaded. */
import {
  PROPOSAL_STATUS_ABANDONED,
  PROPOSAL_VOTING_ACTIVE,
  PROPOSAL_VOTING_APPROVED,
  PROPOSAL_VOTING_REJECTED,
} from "#app/constants/governance.ts";
import type { VotesInventory } from "#app/helpers/serviceAnswers.ts";
import type { Proposal, ProposalInventory, ProposalLists, ProposalStage } from "#app/reducers/governance.ts";

/** Proposals that are being voted on come first. */
const STAGES: readonly ProposalStage[] = [
  "activeVote",
  "abandonedVote",
  "finishedVote",
  "preVote",
  "approvedVote",
  "rejectedVote",
];

const forEachStage = <Value>(listOf: (stage: ProposalStage) => Value) =>
  Object.fromEntries(STAGES.map((stage) => [stage, listOf(stage)])) as Record<ProposalStage, Value>;

export const updateInventoryFromApiData = ({ vetted }: VotesInventory): ProposalInventory => {
  const { authorized = [], unauthorized = [], started = [], ineligible = [], approved = [], rejected = [] } = vetted;
  return {
    preVote: [...authorized, ...unauthorized],
    activeVote: started,
    abandonedVote: ineligible,
    approvedVote: approved,
    rejectedVote: rejected,
    finishedVote: [...approved, ...rejected],
  };
};

/** Whether the vote on a proposal has begun; it may also have ended. */
export const isVotedOn = ({ voteStatus = 0 }: Proposal): boolean => voteStatus >= PROPOSAL_VOTING_ACTIVE;

const stagesOf = ({ proposalStatus, voteStatus }: Proposal): readonly ProposalStage[] => {
  if (proposalStatus === PROPOSAL_STATUS_ABANDONED) return ["abandonedVote"];
  if (voteStatus === PROPOSAL_VOTING_ACTIVE) return ["activeVote"];
  if (voteStatus === PROPOSAL_VOTING_APPROVED) return ["finishedVote", "approvedVote"];
  if (voteStatus === PROPOSAL_VOTING_REJECTED) return ["finishedVote", "rejectedVote"];
  return ["preVote"];
};

/** Adds loaded proposals. One that is already listed keeps its position, unless its stage has changed. */
export const withLoadedProposals = (lists: ProposalLists | undefined, loaded: readonly Proposal[]): ProposalLists => {
  const loadedTokens = new Set(loaded.map(({ token }) => token));
  return forEachStage((stage) => {
    const fresh = new Map(loaded.filter((one) => stagesOf(one).includes(stage)).map((one) => [one.token, one]));
    const kept = (lists?.[stage] ?? []).flatMap((known) => {
      if (!loadedTokens.has(known.token)) return [known];
      const replacement = fresh.get(known.token);
      fresh.delete(known.token);
      return replacement ? [replacement] : [];
    });
    return [...kept, ...fresh.values()];
  });
};

/** Replaces a proposal's record in every list that contains it. */
export const withProposal = (lists: ProposalLists | undefined, proposal: Proposal): ProposalLists =>
  forEachStage((stage) => (lists?.[stage] ?? []).map((known) => (known.token === proposal.token ? proposal : known)));

/** Returns the tokens of all lists, without duplicates. */
export const tokensIn = (lists: ProposalLists | ProposalInventory | undefined): string[] => {
  const listed = STAGES.flatMap((stage): readonly (string | Proposal)[] => lists?.[stage] ?? []);
  return [...new Set(listed.map((one) => (typeof one === "string" ? one : one.token)))];
};

const stagesIn = (inventory: ProposalInventory, token: string): string =>
  STAGES.filter((stage) => inventory[stage].includes(token)).join();

/**
 * The lists without the proposals whose stage has changed between two inventories. One that was already loaded in its new
 * stage stays: the server's inventory can be older than its summaries.
 */
export const withoutMovedProposals = (
  lists: ProposalLists | undefined,
  before: ProposalInventory,
  after: ProposalInventory,
): ProposalLists =>
  forEachStage((stage) =>
    (lists?.[stage] ?? []).filter(
      ({ token }) => after[stage].includes(token) || stagesIn(before, token) === stagesIn(after, token),
    ),
  );
