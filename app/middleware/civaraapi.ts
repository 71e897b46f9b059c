/** The proposal server: each operation is a POST request below the API base `cvURL` of its network. */
import type { BallotVote, HttpAnswer, RawProposal, VoteSummary, VotesInventory } from "#app/constants/records.ts";
import { postJSON } from "#app/helpers/httpJson.ts";

/** `Body` is the request's body: the call's parameters without the API base. */
const operation =
  <Body extends object, Data>(path: string) =>
  async ({ cvURL, ...body }: Body & { cvURL: string }): Promise<HttpAnswer<Data>> => {
    const { status, data } = await postJSON<Data>(`${cvURL}${path}`, body);
    return { status, data };
  };

type Nothing = Record<never, never>;
type Token = { token: string };

export const getVotesInventory = operation<Nothing, VotesInventory>("/ticketvote/v1/inventory");

/** The answer contains only the named files of each proposal. */
export const getProposalsBatch = operation<
  { requests: (Token & { filenames: string[] })[] },
  { records: Record<string, RawProposal> }
>("/records/v1/records");

export const getProposalsVoteSummaryBatch = operation<{ tokens: string[] }, { summaries: Record<string, VoteSummary> }>(
  "/ticketvote/v1/summaries",
);

export const getProposalDetails = operation<Token, { record: RawProposal }>("/records/v1/details");

export const getProposalVoteDetails = operation<Token, { vote: { eligibletickets: string[] } }>(
  "/ticketvote/v1/details",
);

export const getProposalVoteResults = operation<Token, { votes: { ticket: string; votebit: string }[] }>(
  "/ticketvote/v1/results",
);

/** One receipt per vote; a rejected vote has an `errorcontext`. */
export const castBallot = operation<{ votes: BallotVote[] }, { receipts: { errorcontext?: string }[] }>(
  "/ticketvote/v1/castballot",
);
