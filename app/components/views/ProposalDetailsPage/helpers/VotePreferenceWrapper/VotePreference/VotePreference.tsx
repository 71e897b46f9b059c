/*
 * Shows the vote options as a choice, with a button to cast the vote once one is picked. The
 * picked option lives with the caller, which receives each selection through setVoteOption and the
 * passphrase through voteSubmitHandler after the modal. A recorded vote or the end of voting
 * disables the options and removes the button.
 */
import { T } from "#app/i18n/T.tsx";
import type { Proposal } from "#app/reducers/governance.ts";
import { CastVoteModalButton } from "../../../../GovernancePage/CastVoteModalButton/CastVoteModalButton.tsx";
import { VoteChoice } from "../../../../GovernancePage/VoteChoice/VoteChoice.tsx";
import styles from "./VotePreference.module.css";

type Props = {
  proposal: Proposal;
  votingComplete?: boolean;
  newVoteChoice?: string;
  setVoteOption: (id: string) => void;
  voteSubmitHandler: (passphrase: string) => void;
};

/**
 * Changes only the label: "yes" is shown as "Yes", while the option's value stays the id that is
 * voted with.
 */
const capitalized = (text: string): string => text.charAt(0).toUpperCase() + text.slice(1);

/** A vote can't be changed: afterwards, the choice is read-only. */
export const VotePreference = ({
  proposal,
  votingComplete,
  newVoteChoice,
  setVoteOption,
  voteSubmitHandler,
}: Props) => {
  const { voteOptions = [], currentVoteChoice, eligibleTicketCount } = proposal;
  // Only an object is a recorded vote; any other kind of value means that there is no choice to
  // show.
  const cast = typeof currentVoteChoice === "object" ? currentVoteChoice : undefined;
  const isClosed = votingComplete || Boolean(cast);
  // A fresh pick takes precedence over the recorded vote, and with neither no option is selected.
  return (
    <VoteChoice
      title={<T id="proposalDetails.votingInfo.votingPreferenceTitle" m="My voting preference:" />}
      options={voteOptions.map(({ id }) => ({ value: id, label: capitalized(id) }))}
      selected={newVoteChoice ?? cast?.id}
      setSelected={setVoteOption}
      disabled={isClosed}
    >
      {!isClosed && newVoteChoice && (
        <CastVoteModalButton
          buttonLabel={<T id="proposals.updateVoteChoiceModal.btnLabel" m="Cast Vote" />}
          modalTitle={<T id="proposals.updateVoteChoiceModal.title" m="Confirm Your Vote" />}
          modalDescription={
            <T
              id="proposalDetails.votingInfo.eligibleCount"
              m="You have {count, plural, one {one ticket} other {# tickets}} eligible for voting"
              values={{ count: eligibleTicketCount }}
            />
          }
          newVoteChoice={newVoteChoice}
          onSubmit={voteSubmitHandler}
        />
      )}
      {cast && (
        <div className={styles.votedCheckmark}>
          <T id="proposals.votedCheckmark.label" m="Voted" />
        </div>
      )}
    </VoteChoice>
  );
};
