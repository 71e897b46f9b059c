/*
 * Shows one agenda with a back button, and below it the choices the wallet can vote for. The hook
 * supplies the agenda, the stored choice and the choice being edited; the card displays the stored
 * one, while the vote section edits the other and submits it with a passphrase. Without an agenda,
 * a message replaces the card and the vote section is left out.
 */
import { CardWithBackButton } from "#app/components/buttons/index.ts";
import { T } from "#app/i18n/T.tsx";
import type { AgendaEntry } from "#app/selectors/governance.ts";
import { CastVoteModalButton } from "../GovernancePage/CastVoteModalButton/CastVoteModalButton.tsx";
import { VoteChoice } from "../GovernancePage/VoteChoice/VoteChoice.tsx";
import styles from "./AgendaDetails.module.css";
import { AgendaCard } from "./helpers/AgendaCard/AgendaCard.tsx";
import { useAgendaDetails } from "./useAgendaDetails.ts";

export const AgendaDetails = () => {
  // `vote` collects what is left for the vote section: the edited choice, its setter, the busy
  // flag and the submit function.
  const { agenda, selectedChoice, ...vote } = useAgendaDetails();
  return (
    <>
      <CardWithBackButton>
        {agenda ? (
          <AgendaCard agenda={agenda} selectedChoice={selectedChoice} className={styles.card} />
        ) : (
          // requests to the explorer may have been forbidden since, or the wallet may not know the agenda
          <p className={styles.missing}>
            <T id="votingPreferences.noFoundAgenda" m="No agendas matched your search." />
          </p>
        )}
      </CardWithBackButton>
      {agenda && <VoteSection agenda={agenda} {...vote} />}
      <p className={styles.detailsText}>
        <T
          id="agenda.overviewDescription"
          m="Once the majority of the PoW miners have upgraded (95% of the 1000 most recent blocks are at the latest version) and the majority of the PoS miners have upgraded (75% of the votes in a 2016 block interval), the voting process begins."
        />
      </p>
    </>
  );
};

/**
 * Derived from the hook's result, so a field added there arrives here as well. `agenda` is
 * declared again without undefined, because the section is drawn only when one was found.
 */
type VoteSectionProps = Omit<ReturnType<typeof useAgendaDetails>, "agenda" | "selectedChoice"> & {
  agenda: AgendaEntry;
};

/** Undefined for an agenda on which the wallet can't vote. */
const VoteSection = ({ agenda, newSelectedChoice, setNewSelectedChoice, ...props }: VoteSectionProps) => {
  const { isLoading, updatePreferences } = props;
  // A finished agenda keeps its choices on view, but they are disabled and the button to update
  // them is gone.
  const { finished, choices } = agenda;
  // The options below are drawn in reverse: abstain, no, yes becomes yes, no, abstain. Reversing
  // in place does not touch the store's agenda, since `map` has already made a new array.
  if (choices.length === 0) return null;
  return (
    <div className={styles.voteSection}>
      <VoteChoice
        title={finished ? <T id="agenda.votedFor" m="Voted for:" /> : <T id="agenda.votingFor" m="Voting for:" />}
        options={choices.map(({ id }) => ({ value: id, label: id })).reverse()}
        selected={newSelectedChoice}
        setSelected={setNewSelectedChoice}
        disabled={finished || isLoading}
      >
        {!finished && (
          <CastVoteModalButton
            buttonLabel={<T id="agenda.updatePreference" m="Update Preference" />}
            modalTitle={<T id="agendas.updateVoteChoiceModal.title" m="Confirm Your Vote" />}
            newVoteChoice={newSelectedChoice}
            onSubmit={updatePreferences}
            isLoading={isLoading}
          />
        )}
      </VoteChoice>
    </div>
  );
};
