/*
 * Checks how proposals are loaded in batches, sorted into stages and refreshed, using a fake
 * server that records the tokens of each batch. Most tokens are single letters, so a string such
 * as "abcd" stands for four proposals. The tests set the server's inventory and summaries,
 * dispatch the loading commands on an opened page, and compare both the resulting lists and the
 * requests that were needed. The last test covers the result computed from the votes.
 */
import { expect, it, vi } from "vitest";
import type { Bridge } from "#app/bridge.ts";
import * as selectors from "#app/selectors/index.ts";
import { fakeProposals, openWithProposals as open } from "#test/page/fakeProposals.ts";
import { heldCalls } from "#test/page/fakeWallet.ts";
import { compareInventory, getTokenAndInitialBatch, loadMoreProposals } from "../GovernanceActions.ts";

vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

// Three started proposals and one under discussion fit into one request, while four and one take
// two requests. Of seven started ones, the first five are requested and the rest are left for
// later. Empty lists cause no request.
it.each([
  { started: "abc", authorized: "d", batches: ["abcd"] },
  { started: "abcd", authorized: "e", batches: ["abcd", "e"] },
  { started: "abcdefg", authorized: "", batches: ["abcde"] },
  { started: "", authorized: "", batches: [] },
])("loads the first page of proposals under vote ($started) and under discussion ($authorized)", async (proposals) => {
  const { started, authorized, batches } = proposals;
  const server = fakeProposals({ started: [...started], authorized: [...authorized] });
  const { dispatch } = open(server);
  await dispatch(getTokenAndInitialBatch());
  expect(server.batches.map((tokens) => tokens.join(""))).toEqual(batches);
});

it("lists proposals by the status in their summaries, and requests each once", async () => {
  const server = fakeProposals({
    approved: [..."abcdef"],
    rejected: [..."gh"],
    ineligible: ["i"],
    authorized: ["j"],
    unauthorized: ["k"],
  });
  // an abandoned proposal, one whose stage changed after the inventory, and one whose vote is over but not counted
  server.summaries.i = { status: 3 };
  // The inventory still has j as authorized, but its summary says that the vote is running, so it
  // must end up in activeVote. The same status on i changes nothing, because being abandoned is
  // checked first.
  server.summaries.j = { status: 3 };
  // This status is neither active, approved nor rejected, so k falls back to preVote.
  server.summaries.k = { status: 4 };
  const { dispatch, lists } = open(server);
  await dispatch(getTokenAndInitialBatch());
  // The loads start without waiting for one another, three of them for the same stage, so they
  // would request tokens twice if they didn't take account of each other.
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
  // All eleven tokens are sorted into one string, in which a token requested twice would show up
  // as a doubled letter.
  expect(server.batches.flat().sort().join("")).toBe("abcdefghijk");
});

it("a refresh moves proposals whose stage has changed, adds new ones, and keeps the rest", async () => {
  const server = fakeProposals({ started: ["a"], authorized: [..."bcd"] });
  const { dispatch, lists, getState } = open(server);
  // Before the first load there is nothing to compare with, so a refresh requests no proposals.
  await dispatch(compareInventory());
  expect(server.batches).toEqual([]);
  await dispatch(getTokenAndInitialBatch());
  // Forgets the batches of the first load, so that the later check sees just those of the refresh.
  server.batches.length = 0;
  // Picks d, the third of b, c and d, which is the one that stays in its stage.
  const [, , kept] = selectors.preVoteProposals(getState())!;
  // Now b has moved to the vote, c is gone, d is unchanged, and x and y are new.
  Object.assign(server.vetted, { started: [..."ab"], authorized: [..."dx"], approved: ["y"] });
  await dispatch(compareInventory());
  expect(lists()).toEqual({ activeVote: "a b", preVote: "d x", finishedVote: "y", approvedVote: "y" });
  expect(server.batches).toEqual([["b", "y", "x"]]);
  // Compares identity, not content: the record of d must be the same object as before the refresh.
  expect(selectors.preVoteProposals(getState())![0]).toBe(kept);

  // the server is down: all lists stay as they are and show no error
  server.civara.getVotesInventory = () => Promise.reject(new Error("down"));
  // The command resolves although the server is down; a failed refresh isn't raised to the caller.
  await dispatch(compareInventory());
  expect(lists()).toMatchObject({ activeVote: "a b" });
  expect(selectors.getVotesInventoryError(getState())).toBeUndefined();
});

it("a failed load is shown, and the next load continues from there", async () => {
  const server = fakeProposals({ started: [..."ab"] });
  const { dispatch, getState, lists } = open(server);
  const { getProposalsVoteSummaryBatch } = server.civara;
  server.civara.getProposalsVoteSummaryBatch = () => Promise.reject(new Error("down"));
  await expect(dispatch(getTokenAndInitialBatch())).rejects.toThrow("down");
  expect(String(selectors.getVotesInventoryError(getState()))).toMatch("down");
  expect(lists()).toEqual({});
  server.civara.getProposalsVoteSummaryBatch = getProposalsVoteSummaryBatch;
  await dispatch(getTokenAndInitialBatch());
  expect(selectors.getVotesInventoryError(getState())).toBeUndefined();
  expect(lists()).toEqual({ activeVote: "a b" });
});

it("lists the other proposals when the server doesn't describe some, and requests those again after a refresh", async () => {
  // a token that is an inherited key, such as "constructor", must not be found either
  const server = fakeProposals({ started: ["a", "b", "constructor"] });
  const { dispatch, getState, lists } = open(server);
  const { getProposalsBatch } = server.civara;
  // Answers with the record of a alone, so b and "constructor" were requested but remain
  // undescribed.
  server.civara.getProposalsBatch = async (params) => {
    const { a } = (await getProposalsBatch(params)).data.records;
    return { status: 200, data: { records: { a: a! } } };
  };
  await dispatch(getTokenAndInitialBatch());
  await dispatch(loadMoreProposals("activeVote"));
  expect(lists()).toEqual({ activeVote: "a" });
  expect(selectors.unreadableProposalsCount(getState(), "activeVote")).toBe(2);
  // Loading more must not ask again for the two that the server left out; there is still just the
  // first batch.
  expect(server.batches).toHaveLength(1);

  server.civara.getProposalsBatch = getProposalsBatch;
  // The refresh makes the undescribed proposals eligible for loading again, and the load after it
  // fetches them.
  await dispatch(compareInventory());
  await dispatch(loadMoreProposals("activeVote"));
  expect(lists()).toEqual({ activeVote: "a b constructor" });
  expect(selectors.unreadableProposalsCount(getState(), "activeVote")).toBe(0);
});

it("sends no request without permission or a wallet, and drops answers that arrive after the permission was withdrawn", async () => {
  const server = fakeProposals({ started: ["a"] });
  const forbidden = open(server, { allowedExternalRequests: [] });
  // The spy is set before the dispatch and proves that the refusal comes before any request for
  // the inventory.
  const getVotesInventory = vi.spyOn(server.civara, "getVotesInventory");
  await expect(forbidden.dispatch(getTokenAndInitialBatch())).rejects.toThrow("not allowed");
  expect(getVotesInventory).not.toHaveBeenCalled();

  const { dispatch, getState, lists } = open(server);
  const held = heldCalls<never[], Awaited<ReturnType<Bridge["civara"]["getProposalsBatch"]>>>();
  server.civara.getProposalsBatch = held.call as never;
  const loading = dispatch(getTokenAndInitialBatch());
  // The permission must be withdrawn while the request is under way; earlier, the request wouldn't
  // be sent at all, and the check after the answer would go untested.
  await vi.waitFor(() => expect(held.asked).toHaveLength(1));
  const { currentSettings } = getState().settings;
  dispatch({ type: "SETTINGS_SAVE", settings: { ...currentSettings, allowedExternalRequests: [] } });
  held.asked[0]!.answer({ status: 200, data: { records: {} } });
  await expect(loading).rejects.toThrow("not allowed");
  expect(lists()).toEqual({});
});

// Both limits must be exceeded, not just reached. With 100 tickets, 20 votes miss the quorum and
// 21 meet it; 60 of 100 votes for yes fail and 61 pass. A proposal's own rules replace these
// limits: 60 is enough when 50 percent are required, and 30 votes miss a quorum of 30.
it.each([
  { votes: [0, 20], passes: false },
  { votes: [0, 21], passes: true },
  { votes: [39, 61], passes: true },
  { votes: [40, 60], passes: false },
  { votes: [40, 60], rules: { passpercentage: 50 }, passes: true },
  { votes: [0, 30], rules: { quorumpercentage: 30 }, passes: false },
])(
  "with $votes votes for no and yes of 100 tickets and the rules $rules, a proposal passes: $passes",
  async ({ votes, rules, passes }) => {
    const server = fakeProposals({ started: ["a"] });
    const results = ["no", "yes"].map((id, i) => ({ id, votebit: i + 1, votes: votes[i]! }));
    // A passpercentage of 0 doesn't mean that any share passes: the cases without a rule of their
    // own still need more than 60 percent. The rules are spread last so that they override it.
    server.summaries.a = { results, passpercentage: 0, ...rules };
    const { dispatch, getState } = open(server);
    await dispatch(getTokenAndInitialBatch());
    // The vote is still running, so the result is the one that the votes so far would give.
    expect(selectors.listedProposal(getState(), "a")).toMatchObject({
      voteResult: passes ? "passed" : "declined",
      startVoteHeight: 90,
      blocksLeft: 40,
    });
  },
);
