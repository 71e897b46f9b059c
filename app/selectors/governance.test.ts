/*
 * Checks how agendas from the explorer and from the wallet are merged, and how agendas and
 * proposals that need attention are counted. The agenda tests get their state from `state`, which
 * fills the settings and both sources at once; the proposal test builds its own from the
 * `governance` slice.
 */
import { expect, it } from "vitest";
import { EXTERNALREQUEST_DAZORUV } from "#app/constants/quelmont.ts";
import type { Agenda, VoteChoice } from "#app/constants/records.ts";
import type { Proposal } from "#app/reducers/governance.ts";
import { slices } from "#app/reducers/index.ts";
import { testState } from "#test/page/testState.ts";
import * as selectors from "./index.ts";

const agenda = (id: string): Agenda => ({
  id,
  description: `about ${id}`,
  mask: 6,
  choicesList: ["yes", "no"].map((choice) => ({ id: choice, description: "", bits: 0, isAbstain: false, isNo: false })),
  startTime: 0,
  expireTime: 0,
});
/**
 * "past" is known to the explorer alone, while "next" also appears among the wallet's agendas in
 * the tests and must not be listed twice.
 */
const explorer = [
  { name: "past", status: "finished", activated: 123, description: "long ago" },
  { name: "next", status: "defined" },
];

/**
 * Without `choices` the response itself stays undefined, which stands for vote choices that have
 * not been loaded.
 */
const state = (agendas: Agenda[], allowed: string[], choices?: Record<string, string>) =>
  testState({
    settings: { currentSettings: { ...slices.settings.initial.currentSettings, allowedExternalRequests: allowed } },
    grpc: {
      allAgendas: explorer,
      getAgendasResponse: { version: 10, agendasList: agendas },
      getVoteChoicesResponse:
        choices && Object.entries(choices).map(([agendaId, choiceId]) => ({ agendaId, choiceId }) as VoteChoice),
    },
  });

it("merges the explorer's agendas with those that the wallet can vote on", () => {
  const next = agenda("next");
  expect(selectors.allAgendas(state([next], [EXTERNALREQUEST_DAZORUV]))).toEqual([
    { ...explorer[0], choices: [], isCurrent: false, finished: true, passed: true },
    {
      name: "next",
      description: "about next",
      choices: next.choicesList,
      isCurrent: true,
      finished: false,
      passed: false,
    },
  ]);
});

it("shows only the wallet's own agendas while requests to the explorer are not allowed", () => {
  // The explorer's agendas are still in the state here, so the absence of "past" shows that the
  // setting decides and not missing data.
  expect(selectors.allAgendas(state([agenda("next"), agenda("other")], []))).toMatchObject([
    { name: "next", isCurrent: true, finished: false, passed: false },
    { name: "other", isCurrent: true, finished: false, passed: false },
  ]);
});

// An agenda waits while its choice is missing, "abstain" or empty. In the second row "next" has a
// "yes", which leaves "other" as the one that counts.
it.each([
  { choices: undefined, count: 2 },
  { choices: { next: "yes", other: "abstain" }, count: 1 },
  { choices: { next: "abstain", other: "" }, count: 2 },
])("with the choices $choices, $count agendas wait for a vote", ({ choices, count }) => {
  expect(selectors.newNotYetVotedAgendasCount(state([agenda("next"), agenda("other")], [], choices))).toBe(count);
});

it("counts the new proposals", () => {
  // The cast allows proposals that carry just the marks a count depends on.
  const proposal = (marks: Partial<Proposal>) => marks as Proposal;
  const counts = (proposals?: { preVote: Proposal[]; activeVote: Proposal[] }) => {
    const loaded = testState({ governance: { proposals } });
    return [
      selectors.newActiveVoteProposalsCount(loaded),
      selectors.newPreVoteProposalsCount(loaded),
      selectors.newNotYetVotedActiveProposalsCount(loaded),
      selectors.newProposalsStartedVoting(loaded),
    ];
  };
  const activeVote = [
    proposal({ votingSinceLastAccess: true, currentVoteChoice: "abstain" }),
    proposal({ currentVoteChoice: { id: "yes", bit: 2 } }),
  ];
  // One active proposal began voting since the last access, one proposal before its vote was
  // modified, and one active proposal still has "abstain" as its choice. That gives 1, 1 and 1,
  // and true because voting has started on something new.
  expect(counts({ activeVote, preVote: [proposal({ modifiedSinceLastAccess: true }), proposal({})] })).toEqual([
    1,
    1,
    1,
    true,
  ]);
  // Proposals that are not loaded yet count as none.
  expect(counts()).toEqual([0, 0, 0, false]);
});
