/*
 * Wraps the card that the details page also uses in a clickable wrapper, so both places draw an
 * agenda alike. A click passes on the agenda's name, not the object.
 */
import { CardWrapper } from "#app/components/buttons/index.ts";
import type { AgendaEntry } from "#app/selectors/governance.ts";
import { AgendaCard } from "../../../AgendaDetailsPage/helpers/AgendaCard/AgendaCard.tsx";
import styles from "./AgendaOverview.module.css";

type Props = { agenda: AgendaEntry; selectedChoice: string; viewAgendaDetailsHandler: (name: string) => void };

/** An agenda in the list, which links to its details. */
export const AgendaOverview = ({ agenda, selectedChoice, viewAgendaDetailsHandler }: Props) => (
  <CardWrapper className={styles.card} onClick={() => viewAgendaDetailsHandler(agenda.name)}>
    <AgendaCard agenda={agenda} selectedChoice={selectedChoice} />
  </CardWrapper>
);
