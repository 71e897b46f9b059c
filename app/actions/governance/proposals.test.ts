import { expect, it, vi } from "vitest";
import type { Bridge } from "#app/bridge.ts";
import * as selectors from "#app/selectors/index.ts";
import { fakeProposals, openWithProposals as open } from "#test/page/fakeProposals.ts";
import { heldCalls } from "#test/page/fakeWallet.ts";
import { compareInventory, getTokenAndInitialBatch, loadMoreProposals } from "../GovernanceActions.ts";

vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

it.each([
  { started: "abc", authorized: "d", batches: ["abcd"] },
  { started: "abcd", authorized: "e", batches: ["abcd", "e"] },
  { started: "abcdefg", authorized: "", batches: ["abcde"] },
  { started: "", authorized: "", batches: [] },
])("loads the first page of what is voted on ($started) and discussed ($authorized)", async (proposals) => {
  const { started, authorized, batches } = proposals;
  const server = fakeProposals({ started: [...started], authorized: [...authorized] });
  const { dispatch } = open(server);
  await dispatch(getTokenAndInitialBatch());
  expect(server.batches.map((tokens) => tokens.join(""))).toEqual(batches);
});

it("lists proposals by what their summaries say, and asks for each once", async () => {
  const server = fakeProposals({
    approved: [..."abcdef"],
    rejected: [..."gh"],
    ineligible: ["i"],
    authorized: ["j"],
    unauthorized: ["k"],
  });
  // an abandoned one, one that has moved on since the inventory, and one whose vote is over but not counted
  server.summaries.i = { status: 3 };
  server.summaries.j = { status: 3 };
  server.summaries.k = { status: 4 };
  const { dispatch, lists } = open(server);
  await dispatch(getTokenAndInitialBatch());
  const loads = (["finishedVote", "finishedVote", "preVote", "abandonedVote", "finishedVote"] as const).map((stage) =>
    dispatch(loadMoreProposals(stage)),
  );
  await Promise.all(loads);
  expect(lists()).toEqual({
    preVote: "k",
    activeVote: "j",
    abandonedVote: "i",
    finishedVote: "a b c d e f g h",
    approvedVote: "a b c d e f",
    rejectedVote: "g h",
  });
  expect(server.batches.flat().sort().join("")).toBe("abcdefghijk");
});

it("a refresh moves what has changed its stage, adds what is new, and leaves the rest", async () => {
  const server = fakeProposals({ started: ["a"], authorized: [..."bcd"] });
  const { dispatch, lists, getState } = open(server);
  await dispatch(compareInventory());
  expect(server.batches).toEqual([]);
  await dispatch(getTokenAndInitialBatch());
  server.batches.length = 0;
  const [, , kept] = selectors.preVoteProposals(getState())!;
  Object.assign(server.vetted, { started: [..."ab"], authorized: [..."dx"], approved: ["y"] });
  await dispatch(compareInventory());
  expect(lists()).toEqual({ activeVote: "a b", preVote: "d x", finishedVote: "y", approvedVote: "y" });
  expect(server.batches).toEqual([["b", "y", "x"]]);
  expect(selectors.preVoteProposals(getState())![0]).toBe(kept);

  // the server is down: everything stays as it is, and no list shows an error
  server.civara.getVotesInventory = () => Promise.reject(new Error("down"));
  await dispatch(compareInventory());
  expect(lists()).toMatchObject({ activeVote: "a b" });
  expect(selectors.getVotesInventoryError(getState())).toBeUndefined();
});

it("what fails is told, and the next load goes on from there", async () => {
  const server = fakeProposals({ started: [..."ab"] });
  const { dispatch, getState, lists } = open(server);
  const { getProposalsVoteSummaryBatch } = server.civara;
  // not even a name that every record inherits passes for an answer
  server.vetted.started!.push("constructor");
  server.civara.getProposalsVoteSummaryBatch = async () => ({ status: 200, data: { summaries: {} } });
  await expect(dispatch(getTokenAndInitialBatch())).rejects.toThrow("does not know the proposal a");
  expect(String(selectors.getVotesInventoryError(getState()))).toMatch("does not know");
  expect(lists()).toEqual({});
  server.civara.getProposalsVoteSummaryBatch = getProposalsVoteSummaryBatch;
  await dispatch(getTokenAndInitialBatch());
  expect(selectors.getVotesInventoryError(getState())).toBeUndefined();
  expect(lists()).toEqual({ activeVote: "a b constructor" });
});

it("asks nothing without permission or a wallet, and drops what comes after the permission is gone", async () => {
  const server = fakeProposals({ started: ["a"] });
  const forbidden = open(server, { allowedExternalRequests: [] });
  const getVotesInventory = vi.spyOn(server.civara, "getVotesInventory");
  await expect(forbidden.dispatch(getTokenAndInitialBatch())).rejects.toThrow("not allowed");
  expect(getVotesInventory).not.toHaveBeenCalled();

  const { dispatch, getState, lists } = open(server);
  const held = heldCalls<never[], Awaited<ReturnType<Bridge["civara"]["getProposalsBatch"]>>>();
  server.civara.getProposalsBatch = held.call as never;
  const loading = dispatch(getTokenAndInitialBatch());
  await vi.waitFor(() => expect(held.asked).toHaveLength(1));
  const { currentSettings } = getState().settings;
  dispatch({ type: "SETTINGS_SAVE", settings: { ...currentSettings, allowedExternalRequests: [] } });
  held.asked[0]!.answer({ status: 200, data: { records: {} } });
  await expect(loading).rejects.toThrow("not allowed");
  expect(lists()).toEqual({});
});

it.each([
  { votes: [0, 20], passes: false },
  { votes: [0, 21], passes: true },
  { votes: [39, 61], passes: true },
  { votes: [40, 60], passes: false },
  { votes: [40, 60], rules: { passpercentage: 50 }, passes: true },
  { votes: [0, 30], rules: { quorumpercentage: 30 }, passes: false },
])("$votes votes for no and yes of 100 tickets pass with $rules: $passes", async ({ votes, rules, passes }) => {
  const server = fakeProposals({ started: ["a"] });
  const results = ["no", "yes"].map((id, i) => ({ id, votebit: i + 1, votes: votes[i]! }));
  server.summaries.a = { results, passpercentage: 0, ...rules };
  const { dispatch, getState } = open(server);
  await dispatch(getTokenAndInitialBatch());
  expect(selectors.listedProposal(getState(), "a")).toMatchObject({
    voteResult: passes ? "passed" : "declined",
    startVoteHeight: 90,
    blocksLeft: 40,
  });
});
