/** What the wallet votes on: consensus agendas, proposals and the treasury's spending. */
import { weakMapMemoize } from "reselect";
import type { Agenda } from "#app/constants/records.ts";
import type { ExplorerAgenda } from "#app/helpers/serviceAnswers.ts";
import type { Proposal, ProposalLists, ProposalStage } from "#app/reducers/governance.ts";
import type { State } from "#app/store/index.ts";
import { createSelector } from "./createSelector.ts";
import { field } from "./field.ts";
import { createSelectorEager } from "./fp.ts";
import { dazoruvEnabled } from "./settings.ts";

/** An agenda as the screens show it. */
export type AgendaEntry = {
  name: string;
  description?: string;
  choices: Agenda["choicesList"];
  /** the wallet can vote on it */
  isCurrent: boolean;
  finished: boolean;
  passed: boolean;
};

// agendas
export const voteChoices = field("grpc", "getVoteChoicesResponse");
export const setVoteChoicesAttempt = field("grpc", "setVoteChoicesRequestAttempt");

const explorerAgendas = field("grpc", "allAgendas");
const walletAgendas = createSelector([field("grpc", "getAgendasResponse")], (response) => response?.agendasList ?? []);

/** The explorer also has past agendas. The wallet can vote on its own ones, whatever the explorer answers. */
export const allAgendas = createSelector(
  [dazoruvEnabled, explorerAgendas, walletAgendas],
  (mayAskExplorer, explorer, known): AgendaEntry[] => {
    const listed = mayAskExplorer ? explorer.map((record) => explorerAgenda(record, known)) : [];
    const names = new Set(listed.map(({ name }) => name));
    return [...known.filter(({ id }) => !names.has(id)).map((agenda) => walletAgenda(agenda)), ...listed];
  },
);

const walletAgenda = (
  { id, choicesList, description }: Agenda,
  outcome = { finished: false, passed: false },
): AgendaEntry => ({ name: id, choices: choicesList, description, isCurrent: true, ...outcome });

const explorerAgenda = (record: ExplorerAgenda, known: Agenda[]): AgendaEntry => {
  const agenda = known.find(({ id }) => id === record.id || id === record.name);
  const outcome = { finished: record.status === "finished", passed: Boolean(record.activated) };
  return agenda ? walletAgenda(agenda, outcome) : { ...record, choices: [], isCurrent: false, ...outcome };
};

const ABSTAIN = "abstain";

/** The wallet's choice on an agenda. */
export const agendaChoice = createSelector(
  [voteChoices],
  (choices = []) =>
    (name: string): string =>
      choices.find(({ agendaId }) => agendaId === name)?.choiceId || ABSTAIN,
);

export const newNotYetVotedAgendasCount = createSelectorEager(
  [allAgendas, agendaChoice],
  (agendas, choiceOf) => agendas.filter(({ name, finished }) => !finished && choiceOf(name) === ABSTAIN).length,
);

// proposals
export const proposals = field("governance", "proposals");
export const inventory = field("governance", "inventory");
export const proposalsDetails = field("governance", "proposalsDetails");
export const proposallistpagesize = field("governance", "proposallistpagesize");
export const getProposalsAttempt = field("governance", "getProposalsAttempt");
export const getProposalError = field("governance", "getProposalError");
export const getVotesInventoryError = field("governance", "getVotesInventoryError");
export const lastCivaraAccessTime = field("governance", "lastCivaraAccessTime");
export const lastCivaraAccessBlock = field("governance", "lastCivaraAccessBlock");

const proposalsIn = (stage: ProposalStage) => (state: State) => proposals(state)?.[stage];
/** Returns the proposal from the first list that contains it. */
export const listedProposal = (state: State, token: string): Proposal | undefined =>
  Object.values(proposals(state) ?? {})
    .flat()
    .find((proposal) => proposal.token === token);

export const proposalDetails = (state: State, token: string): Proposal | undefined => {
  const all = proposalsDetails(state);
  // a token can be any text, also "constructor" or another key that every object inherits
  return Object.hasOwn(all, token) ? all[token] : undefined;
};

/**
 * The request for proposals that this proposal answers, once its details are loaded and the vote on the request is
 * over.
 */
export const linkedProposal = (state: State, token: string): Proposal | undefined => {
  const linkto = proposalDetails(state, token)?.linkto;
  return linkto ? finishedProposals(state)?.find((proposal) => proposal.token === linkto) : undefined;
};

const unreadableProposals = field("governance", "unreadableProposals");
/** The number of proposals of a stage that the server didn't describe properly. */
export const unreadableProposalsCount = (state: State, stage: ProposalStage): number =>
  unreadableProposals(state).filter((token) => inventory(state)?.[stage].includes(token)).length;

/**
 * The tokens of a stage whose proposals are still to be loaded. All lists are searched, since a loaded proposal may have
 * moved to another stage after the inventory was requested.
 */
export const unloadedProposals = (state: State, stage: ProposalStage): readonly string[] =>
  unloadedTokens(inventory(state)?.[stage], proposals(state), unreadableProposals(state));

const unloadedTokens = weakMapMemoize(
  (tokens: readonly string[] = [], lists: ProposalLists = {}, unreadable: readonly string[] = []) => {
    const loaded = Object.values(lists).flatMap((list) => list.map(({ token }) => token));
    const done = new Set([...loaded, ...unreadable]);
    return tokens.filter((token) => !done.has(token));
  },
);

export const preVoteProposals = proposalsIn("preVote");
export const activeVoteProposals = proposalsIn("activeVote");
export const finishedProposals = proposalsIn("finishedVote");
export const abandonedProposals = proposalsIn("abandonedVote");

const count = (list: (state: State) => Proposal[] | undefined, counts: (proposal: Proposal) => unknown) =>
  createSelectorEager([list], (all = []) => all.filter(counts).length);

// counted since the user last left the proposals' pages
export const newActiveVoteProposalsCount = count(activeVoteProposals, (proposal) => proposal.votingSinceLastAccess);
export const newProposalsStartedVoting = (state: State) => newActiveVoteProposalsCount(state) > 0;
export const newPreVoteProposalsCount = count(preVoteProposals, (proposal) => proposal.modifiedSinceLastAccess);
export const newNotYetVotedActiveProposalsCount = count(
  activeVoteProposals,
  ({ currentVoteChoice }) => currentVoteChoice === ABSTAIN,
);

// the treasury
export const treasuryBalance = field("grpc", "treasuryBalance");
export const treasuryPolicies = field("grpc", "getTreasuryPoliciesResponse");
export const setTreasuryPolicyRequestAttempt = field("grpc", "setTreasuryPolicyRequestAttempt");
export const tspendPolicies = field("grpc", "getTSpendPoliciesResponse");
export const setTSpendPolicyRequestAttempt = field("grpc", "setTSpendPolicyRequestAttempt");
