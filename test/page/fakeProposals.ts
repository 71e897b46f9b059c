/** A fake proposal server in memory, behind the test's bridge: its data can be changed between two requests. */
import type { Bridge, WalletBridge } from "#app/bridge.ts";
import { PROPOSAL_STATUS_ABANDONED, PROPOSAL_STATUS_PUBLIC } from "#app/constants/governance.ts";
import type { ProposalWalletVote, WalletEligibleTicket } from "#app/constants/records.ts";
import { parseProposal } from "#app/helpers/parseProposal.ts";
import type { RawProposal, VoteSummary } from "#app/helpers/serviceAnswers.ts";
import type { ProposalLists } from "#app/reducers/governance.ts";
import * as selectors from "#app/selectors/index.ts";
import { putBridge } from "./bridge.ts";
import { openFakeWallet, testAccount } from "./fakeWallet.ts";

/**
 * The order of the keys matters: `stageOf` takes the first stage that lists a token. Two stages
 * share status 1, and only the record's abandoned status tells an ineligible proposal from an
 * unauthorized one.
 */
const VOTE_STATUS = { unauthorized: 1, ineligible: 1, authorized: 2, started: 3, approved: 5, rejected: 6 };
type Stage = keyof typeof VOTE_STATUS;

/** `vetted` lists the proposals by stage, like the inventory. */
export const fakeProposals = (vetted: Partial<Record<Stage, string[]>>) => {
  /** Fields that override those derived from the inventory. */
  const records: Record<string, Partial<RawProposal>> = {};
  const summaries: Record<string, Partial<VoteSummary>> = {};
  /** The tokens of each requested batch of records, and those whose details were requested. */
  const batches: string[][] = [];
  const opened: string[] = [];
  /** The wallet's eligible tickets and its vote, the same for every proposal. */
  const ballot: { walletEligibleTickets: WalletEligibleTicket[]; votebit?: string } = { walletEligibleTickets: [] };
  const cachedVotes = new Map<string, ProposalWalletVote>();

  // Looks into `vetted` on every call, so moving a token to another stage changes the next
  // answers. A token in no stage counts as unauthorized.
  const stageOf = (token: string) =>
    (Object.keys(VOTE_STATUS) as Stage[]).find((stage) => vetted[stage]?.includes(token)) ?? "unauthorized";
  const recordOf = (token: string): RawProposal => ({
    status: stageOf(token) === "ineligible" ? PROPOSAL_STATUS_ABANDONED : PROPOSAL_STATUS_PUBLIC,
    version: 1,
    username: "ann",
    timestamp: 1_790_000_000,
    name: `Proposal ${token}`,
    description: `Text of ${token}`,
    ...records[token],
  });
  // A token listed under `started` gets status 3, for example. The overrides are spread flat: a
  // test that wants other vote counts must give the whole `results` array.
  const summaryOf = (token: string): VoteSummary => ({
    status: VOTE_STATUS[stageOf(token)],
    duration: 50,
    endblockheight: 140,
    eligibletickets: 100,
    results: [
      { id: "no", votebit: 1, votes: 0 },
      { id: "yes", votebit: 2, votes: 0 },
    ],
    ...summaries[token],
  });
  const answer = <Data>(data: Data) => Promise.resolve({ status: 200, data });
  // Answers for every requested token, also for one that the inventory doesn't list.
  const each = <Value>(tokens: string[], read: (token: string) => Value) =>
    Object.fromEntries(tokens.map((token) => [token, read(token)]));

  const civara: Bridge["civara"] = {
    // The copy separates the page's data from the test's: later changes to `vetted` show up only
    // when the inventory is requested again.
    getVotesInventory: () => answer({ vetted: structuredClone(vetted) }),
    getProposalsBatch: ({ requests }) => {
      const tokens = requests.map(({ token }) => token);
      // One entry for each request, so a test can check how the tokens were divided into batches
      // as well as which were read.
      batches.push(tokens);
      return answer({ records: each(tokens, recordOf) });
    },
    getProposalsVoteSummaryBatch: ({ tokens }) => answer({ summaries: each(tokens, summaryOf) }),
    getProposalDetails: ({ token }) => {
      opened.push(token);
      return answer({ record: recordOf(token) });
    },
    getProposalVoteDetails: () => answer({ vote: { eligibletickets: [] } }),
    // Hands out the object itself, not a copy, so changes that a test makes to `ballot` also reach
    // a page that still holds an earlier answer.
    getWalletBallot: async () => ballot,
    getProposalVoteResults: () => answer({ votes: [] }),
    // Accepts every vote with an empty error but stores none: `ballot` and the summaries stay as
    // they were until the test changes them.
    castBallot: ({ votes }) => answer({ receipts: votes.map(() => ({ errorcontext: "" })) }),
    parseProposal: async (text) => JSON.stringify(parseProposal(text)),
    setCivaraPath: () => {},
    getEligibleTickets: () => null,
    saveEligibleTickets: () => {},
    getProposalWalletVote: (token) => cachedVotes.get(token) ?? null,
    // The first vote saved for a token stays; a later one for the same token is ignored.
    saveCvVote: (vote, token) => void (cachedVotes.has(token) || cachedVotes.set(token, vote)),
    removeCachedProposals: () => {},
  };
  // The functions above hold these same objects, so a test must change their contents. Assigning a
  // new object to a property of the result has no effect on the answers.
  return { vetted, records, summaries, batches, opened, ballot, cachedVotes, civara };
};

export type FakeProposals = ReturnType<typeof fakeProposals>;

/** Opens a page with an open wallet that may send requests to this server. */
export const openWithProposals = (
  { civara }: FakeProposals,
  {
    answers = {},
    allowedExternalRequests = ["EXTERNALREQUEST_CIVARA"],
  }: { answers?: Partial<WalletBridge>; allowedExternalRequests?: string[] } = {},
) => {
  const wallet = { getServiceEndpoints: () => ({}) as never, ...answers };
  const page = openFakeWallet(wallet, {
    settings: { currentSettings: { network: "testnet", allowedExternalRequests } as never },
  });
  // Replaces the bridge that `openFakeWallet` has set, so `wallet` is repeated here. It comes
  // before the actions below, so that anything they start finds `civara`.
  putBridge({ wallet, civara });
  const { dispatch, getState } = page.store;
  // the commands end with this wallet
  dispatch({ type: "SESSION_OPENED" });
  // The actions below report an opened wallet directly to the store, without running the commands
  // that would ask a daemon for these values.
  const ready = { walletName: "test", port: "1", hiddenAccounts: [] };
  dispatch({ type: "WALLETREADY", ...ready });
  dispatch({ type: "GETWALLETSERVICE_SUCCESS", walletService: "wallet" });
  // With the default summaries, which end at height 140, 40 blocks of voting are left.
  dispatch({ type: "GETBESTBLOCK_SUCCESS", height: 100 });
  dispatch({ type: "GETBALANCE_SUCCESS", balances: [testAccount(0, "default"), testAccount(3, "savings")] });
  /** The tokens of each stage, without empty stages. */
  const lists = () => {
    const all = Object.entries(selectors.proposals(getState()) as Required<ProposalLists>);
    const filled = all.filter(([, proposals]) => proposals.length > 0);
    // Two proposals "a" and "b" that are under vote give one entry with the text "a b", in the
    // order of the store's list, so a test can compare all stages with one short object.
    return Object.fromEntries(filled.map(([stage, listed]) => [stage, listed.map(({ token }) => token).join(" ")]));
  };
  return { ...page, dispatch, getState, lists };
};
