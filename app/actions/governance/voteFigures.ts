/*
 * Works out the quorum, the result and the block times of a proposal's vote from the server's
 * counts, percentages and end height, and lays them over the proposal's own fields.
 */
import type { VoteSummary } from "#app/helpers/serviceAnswers.ts";
import type { Proposal } from "#app/reducers/governance.ts";
import { blocksFromBestBlock, blockTimestampFromNow } from "#app/selectors/index.ts";
import type { State } from "#app/store/index.ts";

/** The rules for a vote whose summary has none. */
const QUORUM_PERCENTAGE = 20;
const PASS_PERCENTAGE = 60;

/**
 * Returns the proposal with the results in its vote's summary, and the time left counted from the wallet's newest
 * block.
 */
export const fillVoteSummary = <P extends Partial<Proposal>>(proposal: P, summary: VoteSummary, state: State) => {
  const results = summary.results ?? [];
  const totalVotes = results.reduce((sum, { votes }) => sum + votes, 0);
  const yesVotes = results.find(({ id }) => id === "yes")?.votes ?? 0;
  // A percentage of 0 is replaced by the default too.
  const quorumPercentage = summary.quorumpercentage || QUORUM_PERCENTAGE;
  const passPercentage = summary.passpercentage || PASS_PERCENTAGE;
  const quorumMinimumVotes = Math.round((summary.eligibletickets * quorumPercentage) / 100);
  // Both limits must be exceeded, not just reached: of 1000 eligible tickets at 20 percent, 200
  // votes miss the quorum and 201 meet it; at 60 percent, 121 of those 201 must then be yes.
  const quorumPass = totalVotes > quorumMinimumVotes;
  const hasPassed = quorumPass && yesVotes * 100 > totalVotes * passPercentage;
  const endHeight = Number(summary.endblockheight);
  return {
    ...proposal,
    voteStatus: summary.status,
    approved: summary.approved,
    voteOptions: results.map(({ id, votebit }) => ({ id, bit: votebit })),
    voteCounts: Object.fromEntries(results.map(({ id, votes }) => [id, votes])),
    totalVotes,
    quorumMinimumVotes,
    quorumPass,
    voteResult: hasPassed ? ("passed" as const) : ("declined" as const),
    startVoteHeight: endHeight - summary.duration,
    blocksLeft: blocksFromBestBlock(state)(endHeight),
    endTimestamp: blockTimestampFromNow(state)(endHeight),
  };
};
