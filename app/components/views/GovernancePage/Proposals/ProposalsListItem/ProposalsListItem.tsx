/*
 * Draws one proposal as a clickable card and picks its highlight from the vote status. The
 * proposal comes from the parent, while the date function, the network and the linked proposal are
 * read from the store. A click dispatches the action that opens the details by token.
 */
import { memo } from "react";
import { viewProposalDetails } from "#app/actions/GovernanceActions.ts";
import { CardWrapper } from "#app/components/buttons/index.ts";
import { PROPOSAL_VOTING_ACTIVE, PROPOSAL_VOTING_FINISHED } from "#app/constants/governance.ts";
import { classNames } from "#app/du-do/index.ts";
import type { Proposal } from "#app/reducers/governance.ts";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";
import { ProposalCard } from "../../../ProposalDetailsPage/helpers/ProposalCard/ProposalCard.tsx";
import styles from "./ProposalsListItem.module.css";

type Props = { proposal: Proposal; isDarkTheme: boolean };

/** A proposal in the list, which links to its details and is marked while it is new. */
export const ProposalsListItem = memo(({ proposal, isDarkTheme }: Props) => {
  const dispatch = useDispatch();
  const tsDate = useSelector(selectors.tsDate);
  const isTestnet = useSelector(selectors.isTestNet);
  const linkedProposal = useSelector((state) => selectors.linkedProposal(state, proposal.token));
  // A proposal without a vote status is compared as 0.
  const { token, voteStatus = 0, approved } = proposal;
  const isVoteActive = voteStatus === PROPOSAL_VOTING_ACTIVE;
  // During a vote, news means that the voting began since the last access; otherwise, that the
  // proposal was modified.
  const isNew = isVoteActive ? proposal.votingSinceLastAccess : proposal.modifiedSinceLastAccess;
  // False before the vote is finished. The mark for new proposals replaces this class, so a new
  // one shows no outcome colour.
  const outcome = voteStatus >= PROPOSAL_VOTING_FINISHED && (approved ? styles.passed : styles.declined);
  return (
    <CardWrapper
      className={classNames(styles.card, isNew ? styles.modified : outcome)}
      onClick={() => dispatch(viewProposalDetails(token))}
    >
      <ProposalCard
        {...{ proposal, linkedProposal, tsDate, isTestnet, isDarkTheme }}
        isVoteActiveOrFinished={isVoteActive || voteStatus === PROPOSAL_VOTING_FINISHED}
        isCardClickable
        className={styles.overview}
      />
    </CardWrapper>
  );
});
