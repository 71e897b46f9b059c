// Codes and file names of the proposal server's records.

export const PROPOSAL_VOTING_NOT_AUTHORIZED = 1;
export const PROPOSAL_VOTING_AUTHORIZED = 2;
export const PROPOSAL_VOTING_ACTIVE = 3;
export const PROPOSAL_VOTING_FINISHED = 4;
export const PROPOSAL_VOTING_APPROVED = 5;
export const PROPOSAL_VOTING_REJECTED = 6;

export const PROPOSAL_STATUS_PUBLIC = 2;
export const PROPOSAL_STATUS_ABANDONED = 4;

export const PROPOSAL_INDEX_MD_FILE = "index.md";
export const PROPOSAL_METADATA_FILE = "proposalmetadata.json";
export const PROPOSAL_VOTE_METADATA_FILE = "votemetadata.json";

/** The number of proposals in one page. */
export const PROPOSALS_MAX_PAGE_SIZE = 5;
