/** The proposal server: each operation is a POST request below the API base `cvURL` of its network. */
import type { GenericSchema, InferOutput } from "valibot";
import type { BallotVote, HttpAnswer } from "#app/constants/records.ts";
import { postJSON } from "#app/helpers/httpJson.ts";
import * as answers from "#app/helpers/serviceAnswers.ts";

/** `Body` is the request's body: the call's parameters without the API base. */
const operation =
  <Body extends object>() =>
  <Schema extends GenericSchema>(path: string, schema: Schema) =>
  async ({ cvURL, ...body }: Body & { cvURL: string }): Promise<HttpAnswer<InferOutput<Schema>>> => {
    const { status, data } = await postJSON(`${cvURL}${path}`, body, schema);
    return { status, data };
  };

type Nothing = Record<never, never>;
type Token = { token: string };

export const getVotesInventory = operation<Nothing>()("/ticketvote/v1/inventory", answers.votesInventory);

/** The answer contains only the named files of each proposal. */
export const getProposalsBatch = operation<{ requests: (Token & { filenames: string[] })[] }>()(
  "/records/v1/records",
  answers.proposalsBatch,
);

export const getProposalsVoteSummaryBatch = operation<{ tokens: string[] }>()(
  "/ticketvote/v1/summaries",
  answers.voteSummaries,
);

export const getProposalDetails = operation<Token>()("/records/v1/details", answers.proposalDetails);

export const getProposalVoteDetails = operation<Token>()("/ticketvote/v1/details", answers.voteDetails);

export const getProposalVoteResults = operation<Token>()("/ticketvote/v1/results", answers.voteResults);

const sendBallot = operation<{ votes: BallotVote[] }>()("/ticketvote/v1/castballot", answers.ballotReceipts);

/** Rejects unless every vote has its receipt. */
export const castBallot: typeof sendBallot = async (ballot) => {
  const answer = await sendBallot(ballot);
  const [sent, confirmed] = [ballot.votes.length, answer.data.receipts.length];
  if (confirmed !== sent) throw new Error(`The proposal server confirmed ${confirmed} of ${sent} votes`);
  return answer;
};
