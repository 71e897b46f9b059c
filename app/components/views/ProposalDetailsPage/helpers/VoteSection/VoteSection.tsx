/*
 * Shows where the wallet stands on a proposal's vote, with the number of eligible tickets below
 * when there are any. VoteInfo tests the cases in a fixed order: abandoned, tickets not loaded,
 * vote not active, eligible tickets, and finally none. The first two return before the vote
 * preference can be drawn, and the last leads to the ticket purchase page by way of NotVoting.
 */
import type { ReactNode } from "react";
import { useIntl } from "react-intl";
import { showPurchaseTicketsPage } from "#app/actions/application/navigation.ts";
import { KeyBlueButton } from "#app/components/buttons/index.ts";
import { SimpleLoading } from "#app/components/indicators/index.ts";
import { PROPOSAL_STATUS_ABANDONED, PROPOSAL_VOTING_ACTIVE } from "#app/constants/governance.ts";
import { T } from "#app/i18n/T.tsx";
import type { Proposal } from "#app/reducers/governance.ts";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";
import { VotePreferenceWrapper } from "../VotePreferenceWrapper/VotePreferenceWrapper.tsx";
import styles from "./VoteSection.module.css";

type Props = { proposal: Proposal };

/** Whether the wallet can vote on the proposal, and its vote. */
export const VoteSection = ({ proposal }: Props) => (
  <div className={styles.voteSection}>
    <VoteInfo proposal={proposal} />
    {proposal.hasEligibleTickets && (
      <div>
        <T id="proposals.detail.wallet.eligible.header" m="Tickets eligible for voting: " />
        <span className={styles.total}>{proposal.eligibleTicketCount}</span>
      </div>
    )}
  </div>
);

const VoteInfo = ({ proposal }: Props) => {
  const { formatMessage } = useIntl();
  const hasTickets = useSelector(selectors.hasTickets);
  // Tested first, so an abandoned proposal doesn't show the loading indicator even when its
  // tickets are missing.
  if (proposal.proposalStatus === PROPOSAL_STATUS_ABANDONED) {
    return (
      <div className={styles.abandoned}>
        <T id="proposalDetails.votingInfo.abandoned" m="Proposal has been abandoned" />
      </div>
    );
  }
  // useProposalDetailsPage treats undefined here as not loaded yet. An empty array would be truthy
  // and so go on to the checks below.
  if (!proposal.walletEligibleTickets) {
    return (
      <div
        role="progressbar"
        aria-label={formatMessage({
          id: "proposalDetails.votingInfo.loadingTickets",
          defaultMessage: "Loading your tickets",
        })}
      >
        <SimpleLoading />
      </div>
    );
  }
  // Comes before the eligibility check, so a vote that isn't active is shown with votingComplete
  // even to a wallet without eligible tickets.
  if (proposal.voteStatus !== PROPOSAL_VOTING_ACTIVE)
    return <VotePreferenceWrapper proposal={proposal} votingComplete />;
  if (proposal.hasEligibleTickets) return <VotePreferenceWrapper proposal={proposal} />;
  // Here the vote is active but the wallet has no eligible ticket. Owning other tickets changes
  // only the text and the button label; both buttons open the same page.
  return hasTickets ? (
    <NotVoting buttonLabel={<T id="proposalDetails.votingInfo.purchaseTicketsBtn" m="Purchase Tickets" />}>
      <T
        id="proposalDetails.votingInfo.noElligibleTickets"
        m="You don't have tickets elligible for voting on this proposal. Purchase tickets to vote on future proposals."
      />
    </NotVoting>
  ) : (
    <NotVoting buttonLabel={<T id="proposalDetails.votingInfo.startStakingBtn" m="Start Staking" />}>
      <T id="proposalDetails.votingInfo.noTickets" m="Voting is only available upon participation in Staking." />
    </NotVoting>
  );
};

/** The reason why the wallet can't vote, and what the user can do. */
const NotVoting = ({ buttonLabel, children }: { buttonLabel: ReactNode; children: ReactNode }) => {
  const dispatch = useDispatch();
  return (
    <>
      <div className={styles.noTickets}>{children}</div>
      <KeyBlueButton onClick={() => dispatch(showPurchaseTicketsPage())}>{buttonLabel}</KeyBlueButton>
    </>
  );
};
