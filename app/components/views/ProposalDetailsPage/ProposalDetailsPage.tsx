/*
 * Chooses what to show from the loading status and from whether the proposal's details are there.
 * With details, the proposal is drawn at once, and a failure takes only the place of the vote.
 * Without them, a failure fills the page with an error that can also be cancelled, and loading
 * shows an indicator. The header is drawn in each case and gets its ticket count from the details,
 * so it has none until they arrive.
 */
import { CivaraLoading } from "#app/components/indicators/index.ts";
import { StandalonePage } from "#app/components/layout/index.ts";
import { LoadingError } from "#app/components/shared/index.ts";
import { DEFAULT_DARK_THEME_NAME, useTheme } from "#app/du-do/index.ts";
import { Header } from "./helpers/Header/Header.tsx";
import { ProposalDetails } from "./ProposalDetails.tsx";
import styles from "./ProposalDetailsPage.module.css";
import { useProposalDetailsPage } from "./useProposalDetailsPage.ts";

/** One proposal: its text, the state of its vote, and the wallet's own vote. */
export const ProposalDetailsPage = () => {
  const { votingStatus, viewedProposalDetails, linkedProposal, error, reload } = useProposalDetailsPage();
  const isDarkTheme = useTheme().themeName === DEFAULT_DARK_THEME_NAME;
  return (
    <StandalonePage header={<Header eligibleTicketCount={viewedProposalDetails?.eligibleTicketCount} />}>
      {viewedProposalDetails ? (
        <ProposalDetails
          proposal={viewedProposalDetails}
          linkedProposal={linkedProposal}
          isDarkTheme={isDarkTheme}
          failure={votingStatus === "failure" && <LoadingError errorMessageDescription={error} reload={reload} />}
        />
      ) : (
        votingStatus === "failure" && <LoadingError errorMessageDescription={error} reload={reload} cancelButton />
      )}
      {votingStatus === "loading" && !viewedProposalDetails && (
        <div className={styles.loadingPage}>
          <CivaraLoading />
        </div>
      )}
    </StandalonePage>
  );
};
