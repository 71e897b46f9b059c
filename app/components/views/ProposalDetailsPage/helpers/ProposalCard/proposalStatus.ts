/*
 * Turns the numeric statuses of a proposal and its vote into a coloured tag, and its vote counts
 * into the parts of a status bar. The vote's status matters only for a public proposal; otherwise
 * the proposal is either abandoned or "missing".
 */
import {
  PROPOSAL_STATUS_ABANDONED,
  PROPOSAL_STATUS_PUBLIC,
  PROPOSAL_VOTING_ACTIVE,
  PROPOSAL_VOTING_APPROVED,
  PROPOSAL_VOTING_AUTHORIZED,
  PROPOSAL_VOTING_NOT_AUTHORIZED,
  PROPOSAL_VOTING_REJECTED,
} from "#app/constants/governance.ts";
import type { StatusBarPart, StatusTagType } from "#app/du-do/index.ts";

type ProposalRecord = { status?: number; linkto?: string };
type Vote = { status?: number };
type TagProps = { type: StatusTagType; text: string };

export const isPublicProposal = ({ status }: ProposalRecord): boolean => status === PROPOSAL_STATUS_PUBLIC;
export const isAbandonedProposal = ({ status }: ProposalRecord): boolean => status === PROPOSAL_STATUS_ABANDONED;

/**
 * Only the text for a vote that isn't authorized depends on isAnswer, and the theme changes only
 * colours.
 */
const voteTags = (isAnswer: boolean, isDarkTheme: boolean): Record<number, TagProps> => ({
  [PROPOSAL_VOTING_NOT_AUTHORIZED]: {
    type: isDarkTheme ? "blueTime" : "blackTime",
    text: isAnswer ? "Waiting for runoff vote to start" : "Waiting for author to authorize voting",
  },
  [PROPOSAL_VOTING_AUTHORIZED]: { type: "yellowTime", text: "Waiting for admin to start voting" },
  [PROPOSAL_VOTING_ACTIVE]: { type: "bluePending", text: "Active" },
  [PROPOSAL_VOTING_APPROVED]: { type: "greenCheck", text: "Approved" },
  [PROPOSAL_VOTING_REJECTED]: { type: isDarkTheme ? "blueNegative" : "grayNegative", text: "Rejected" },
});

/** A proposal's status in one word, which is not translated. */
export const getProposalStatusTagProps = (record: ProposalRecord, vote: Vote, isDarkTheme: boolean): TagProps => {
  // A vote without a status is looked up as 0. A number without a tag gives undefined, so even a
  // public proposal then falls through to the cases below.
  const tag = isPublicProposal(record) && voteTags(Boolean(record.linkto), isDarkTheme)[vote.status ?? 0];
  if (tag) return tag;
  return isAbandonedProposal(record)
    ? { type: "orangeNegativeCircled", text: "Abandoned" }
    : { type: "grayNegative", text: "missing" };
};

const YES_COLOR = "#41BE53";
const OTHER_COLOR = "#ED6D47";

/** The votes for each option, "yes" first. */
export const getStatusBarData = (voteCounts?: Readonly<Record<string, number>>): StatusBarPart[] | undefined => {
  const parts =
    voteCounts &&
    Object.entries(voteCounts).map(([label, amount]) => ({
      label,
      amount,
      color: label === "yes" ? YES_COLOR : OTHER_COLOR,
    }));
  // For "no" and "yes" the result is 1 - 0 = 1, which moves "yes" forward. Other options compare
  // as 0 and keep their order. Sorting changes only the new array from map, not the store's
  // counts.
  return parts?.sort((one, other) => Number(other.label === "yes") - Number(one.label === "yes"));
};
