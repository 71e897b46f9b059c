/*
 * Runs votes on a proposal from the command to the stored choice, against a fake proposal server
 * and a fake wallet. A new server with one running vote is set up before each test; `open` then
 * starts a page on it and loads the lists and the details. The server outlives the page, so a
 * second `open` within a test acts as a restart of the wallet. Several tests replace a server
 * method after `open`, so that the setup succeeds and the failure hits the vote itself.
 */
import { beforeEach, expect, it, vi } from "vitest";
import type { WalletBridge } from "#app/bridge.ts";
import type { BallotVote } from "#app/constants/records.ts";
import * as selectors from "#app/selectors/index.ts";
import { eventually } from "#test/eventually.ts";
import { type FakeProposals, fakeProposals, openWithProposals } from "#test/page/fakeProposals.ts";
import { heldCalls, lockedAccounts, testAccount } from "#test/page/fakeWallet.ts";
import { getProposalDetails, getTokenAndInitialBatch, updateVoteChoice } from "../GovernanceActions.ts";

// Vitest hoists this call above the imports, so the actions get the fake bridge when they are
// loaded.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

/**
 * The bit occurs in two notations: a signed ballot carries it in hexadecimal, "10", while the
 * server's counted votes and the wallet's ballot have it in decimal, "16".
 */
const YES = { id: "yes", bit: 16 };
const TICKETS = ["1a", "2b", "3c"].map((ticket) => ({ ticket, address: `owner of ${ticket}` }));

let server: FakeProposals;
let ballots: BallotVote[][];

beforeEach(() => {
  server = fakeProposals({ started: ["token"] });
  server.summaries.token = {
    results: [
      { id: "no", votebit: 1, votes: 5 },
      { id: "yes", votebit: 16, votes: 7 },
    ],
  };
  server.ballot.walletEligibleTickets = TICKETS;
  ballots = [];
  // Accepts whatever is sent: it records the ballot, adds its votes to "yes" at index 1 without
  // looking at their votebit, and returns receipts that have no errorcontext. Three tickets thus
  // raise the total from 5 + 7 = 12 to 15.
  server.civara.castBallot = async ({ votes }) => {
    ballots.push(votes);
    server.summaries.token!.results![1]!.votes += votes.length;
    return { status: 200, data: { receipts: votes.map(() => ({})) } };
  };
});

/** Opens a wallet with three tickets in two accounts, and the details of the proposal. */
const open = async (answers: Partial<WalletBridge> = {}) => {
  const { unlocked, answers: locks } = lockedAccounts([testAccount(0, "default"), testAccount(3, "savings")]);
  const page = openWithProposals(server, {
    answers: {
      ...locks,
      // Ticket 2b belongs to account 3, the other two to account 0, so a single ballot needs both
      // accounts.
      validateAddress: async (_service, address) => ({ accountNumber: address === "owner of 2b" ? 3 : 0 }) as never,
      // Signing succeeds only while exactly the accounts 0 and 3 are unlocked; otherwise every
      // reply carries an error.
      signMessages: async (_service, messages) => ({
        replies: messages.map(({ address, message }) => ({
          signature: `${message} by ${address}`,
          error: [...unlocked].sort().join() === "0,3" ? "" : "account is locked",
        })),
      }),
      ...answers,
    },
  });
  // The lists must be loaded first: details of a proposal that isn't listed come without tickets,
  // and a vote would then be refused.
  await page.dispatch(getTokenAndInitialBatch());
  await page.dispatch(getProposalDetails("token"));
  const details = () => selectors.proposalsDetails(page.getState()).token!;
  const vote = (choice = "yes", passphrase = "right") => page.dispatch(updateVoteChoice(details(), choice, passphrase));
  const notices = () => page.getState().snackbar.messages.map(({ type }) => type);
  return { ...page, unlocked, details, vote, notices };
};

it("votes with the tickets of all accounts, counts them, and stores the choice", async () => {
  const { vote, details, lists, getState, unlocked, notices } = await open();
  expect(details()).toMatchObject({ eligibleTicketCount: 3, currentVoteChoice: "abstain", totalVotes: 12 });
  await vote();
  // The signed message joins token, ticket and hexadecimal bit without separators, for example
  // "token1a10" for the first ticket.
  expect(ballots).toEqual([
    TICKETS.map(({ ticket, address }) => ({
      token: "token",
      ticket,
      votebit: "10",
      signature: `token${ticket}10 by ${address}`,
    })),
  ]);
  // No account may stay unlocked once the messages are signed.
  expect(unlocked.size).toBe(0);
  expect(notices()).toEqual(["Success"]);
  expect(details()).toMatchObject({ currentVoteChoice: YES, totalVotes: 15 });
  expect(lists()).toEqual({ activeVote: "token" });
  expect(selectors.newNotYetVotedActiveProposalsCount(getState())).toBe(0);
  // after a restart, the choice is found without a request
  server.civara.getWalletBallot = () => Promise.reject("not to be asked");
  // This new page finds the vote that was saved on the shared server. The tickets were saved with
  // it, which is why their count is known too.
  const again = await open();
  expect(again.details()).toMatchObject({ currentVoteChoice: YES, eligibleTicketCount: 3 });
});

it.each([
  { what: "the answer was lost", answer: () => Promise.reject(new Error("net::ERR_CONNECTION_RESET")) },
  {
    what: "the request was repeated",
    answer: async () => ({ status: 200, data: { receipts: [{ errorcontext: "ticket has already voted" }, {}, {}] } }),
  },
])("a ballot counts if the server has all its votes, although $what", async ({ answer }) => {
  const { vote, details, notices } = await open();
  // The original method is kept and called first, so the votes are counted before the answer gets
  // lost or turns into a refusal.
  const { castBallot } = server.civara;
  server.civara.castBallot = async (ballot) => {
    await castBallot(ballot);
    return answer();
  };
  // These must match in both ticket and decimal bit; with "10" the votes would not be recognised
  // as the ones just cast.
  const votes = TICKETS.map(({ ticket }) => ({ ticket, votebit: "16" }));
  server.civara.getProposalVoteResults = async () => ({ status: 200, data: { votes } });
  await vote();
  // The single recorded ballot shows that the votes were looked up on the server and not sent a
  // second time.
  expect([ballots.length, notices()]).toEqual([1, ["Success"]]);
  expect(details()).toMatchObject({ currentVoteChoice: YES, totalVotes: 15 });
});

it("an accepted ballot counts as cast even when the new results can't be loaded", async () => {
  const { vote, details, notices } = await open();
  server.civara.getProposalsVoteSummaryBatch = () => Promise.reject(new Error("down"));
  await vote();
  expect(notices()).toEqual(["Success"]);
  // Without a new summary, the choice is set on the record from before the vote, so the total
  // stays at 12 instead of 15.
  expect(details()).toMatchObject({ currentVoteChoice: YES, totalVotes: 12 });
});

it.each<{ what: string; passphrase?: string; answers?: Partial<WalletBridge>; refusal?: string; error: string }>([
  { what: "the passphrase is wrong", passphrase: "wrong", error: "invalid passphrase" },
  {
    what: "a ticket's key is missing",
    answers: { signMessages: async () => ({ replies: ["", "no key", ""].map((error) => ({ signature: "", error })) }) },
    error: "no key",
  },
  { what: "the accounts can't be found", answers: { validateAddress: () => Promise.reject("busy") }, error: "busy" },
  {
    what: "the server refuses one of the votes",
    refusal: "not eligible",
    error: "The proposal server says: not eligible",
  },
])("a vote fails as a whole when $what", async ({ passphrase, answers, refusal, error }) => {
  // This replacement doesn't record the ballot, so `ballots` is expected to be empty in the case
  // of a refusal as well.
  if (refusal) {
    const receipts = [{}, { errorcontext: refusal }, {}];
    server.civara.castBallot = async () => ({ status: 200, data: { receipts } });
  }
  const { vote, details, unlocked, notices } = await open(answers);
  // Some of these failures are bare strings such as "busy", not Error objects, so the text is
  // compared.
  await expect(vote("yes", passphrase)).rejects.toSatisfy((raised) => String(raised).includes(error));
  expect(notices()).toEqual(["Error"]);
  expect([ballots, unlocked.size, server.cachedVotes.size]).toEqual([[], 0, 0]);
  expect(details().currentVoteChoice).toBe("abstain");
});

it("a wallet that closes while its ballot is counted remembers the vote all the same", async () => {
  const { vote, dispatch } = await open();
  const { call, asked } = heldCalls<unknown[], Awaited<ReturnType<typeof server.civara.castBallot>>>();
  server.civara.castBallot = call;
  // The expectation is attached before the session ends, so the rejection has a handler as soon as
  // it occurs.
  const voting = expect(vote()).rejects.toThrow("the wallet was closed");
  await eventually(() => expect(asked).toHaveLength(1));
  dispatch({ type: "SESSION_ENDED" });
  // The command has to reject while the server's answer is still outstanding; the answer comes
  // only afterwards.
  await voting;
  asked[0]?.answer({ status: 200, data: { receipts: [{}, {}, {}] } });
  await eventually(() => expect(server.cachedVotes.get("token")?.voteChoice).toEqual(YES));
});

it("a vote still counts when details that were requested before it arrive later", async () => {
  const { vote, details, dispatch } = await open();
  const { getProposalDetails: answer } = server.civara;
  const { call, asked } = heldCalls<unknown[], void>();
  // Holds back the text of the proposal, so that a load begun before the vote finishes after it.
  // The original method is kept under another name, as the replacement would otherwise call
  // itself.
  server.civara.getProposalDetails = (params) => call().then(() => answer(params));
  const loading = dispatch(getProposalDetails("token"));
  await vote();
  asked[0]!.answer();
  await loading;
  // The late load started from a record with 12 votes, but it must merge its text into the current
  // one and find the stored choice.
  expect(details()).toMatchObject({ currentVoteChoice: YES, eligibleTicketCount: 3, totalVotes: 15 });
});

it("shows a vote that was cast elsewhere only as long as the server has it", async () => {
  server.ballot.votebit = "16";
  const { details, dispatch } = await open();
  expect(details()).toMatchObject({ currentVoteChoice: YES, eligibleTicketCount: 3 });
  server.ballot.votebit = undefined;
  await dispatch(getProposalDetails("token"));
  expect(details().currentVoteChoice).toBe("abstain");
  // A fresh page must not show the choice either, which proves that a choice learnt from the
  // server was never saved as this wallet's own vote.
  expect((await open()).details().currentVoteChoice).toBe("abstain");
});
