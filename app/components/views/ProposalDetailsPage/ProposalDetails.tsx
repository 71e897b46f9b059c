/*
 * Draws one loaded proposal from top to bottom: its card with a back button, the wallet's vote or
 * the reason it is missing, the text, and a link to the comments. The vote's status decides both
 * whether the card shows counts and whether there is a vote section.
 */
import type { ReactNode } from "react";
import { CardWithBackButton } from "#app/components/buttons/index.ts";
import { CivaraLink } from "#app/components/shared/index.ts";
import { PROPOSAL_VOTING_ACTIVE } from "#app/constants/governance.ts";
import { Button } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import type { Proposal } from "#app/reducers/governance.ts";
import * as selectors from "#app/selectors/index.ts";
import { useSelector } from "#app/store/react.ts";
import { ProposalBody } from "./helpers/ProposalBody/ProposalBody.tsx";
import { ProposalCard, proposalPathOf } from "./helpers/ProposalCard/ProposalCard.tsx";
import { VoteSection } from "./helpers/VoteSection/VoteSection.tsx";
import styles from "./ProposalDetailsPage.module.css";

type Props = {
  proposal: Proposal;
  linkedProposal?: Proposal;
  isDarkTheme: boolean;
  /** Shown in place of the wallet's vote, which could not be loaded. */
  failure?: ReactNode;
};

export const ProposalDetails = ({ proposal, linkedProposal, isDarkTheme, failure }: Props) => {
  const isTestnet = useSelector(selectors.isTestNet);
  const tsDate = useSelector(selectors.tsDate);
  // A missing status counts as 0. The comparison relies on the constants being ordered, with
  // running and finished votes numbered from PROPOSAL_VOTING_ACTIVE upwards.
  const isVoteActiveOrFinished = (proposal.voteStatus ?? 0) >= PROPOSAL_VOTING_ACTIVE;
  // A failure of false or undefined falls through to the vote section, while a node replaces it
  // even before voting starts.
  return (
    <>
      <CardWithBackButton>
        <ProposalCard
          {...{ proposal, linkedProposal, tsDate, isTestnet, isDarkTheme, isVoteActiveOrFinished }}
          className={styles.card}
        />
      </CardWithBackButton>
      {failure || (isVoteActiveOrFinished && <VoteSection proposal={proposal} />)}
      <div className={styles.detailsText}>
        <ProposalBody body={proposal.description ?? ""} />
      </div>
      <CivaraLink path={proposalPathOf(proposal)} isTestnet={isTestnet} CustomComponent={Button}>
        <T id="proposals.community.goToProposal" m="See proposal comments on Civara" />
      </CivaraLink>
    </>
  );
};
