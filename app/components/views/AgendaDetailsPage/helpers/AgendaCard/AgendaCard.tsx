/*
 * Draws an agenda's name, ID line and description on one side, and its voting state and the
 * wallet's preference on the other. It keeps no state and reads nothing from the store, so the
 * caller decides which choice is shown. `finished` selects both the tag and its tooltip, and
 * `passed` matters only once voting has finished: until then the tooltip says that voting is in
 * progress, whatever `passed` holds.
 */
import { classNames, StatusTag, Tooltip } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import type { AgendaEntry } from "#app/selectors/governance.ts";
import styles from "./AgendaCard.module.css";

/**
 * `selectedChoice` is the stored vote and not the one being edited, so the card changes only after
 * an update has reached the store. `className` is added to the card's own class and does not
 * replace it.
 */
type Props = { agenda: AgendaEntry; selectedChoice: string; className?: string };

/** A proposed change of the network's rules, and the wallet's vote on it. */
export const AgendaCard = ({ agenda: { name, description, finished, passed }, selectedChoice, className }: Props) => (
  <div className={classNames(styles.overview, className)}>
    <div className={styles.row}>
      <div className={styles.about}>
        <div className={styles.titleText}>{name}</div>
        <div className={styles.agendaId}>
          <T id="agenda.overview.idLabel" m="Agenda ID: {name}" values={{ name: <b key="name">{name}</b> }} />
        </div>
        <div className={styles.description}>{description}</div>
      </div>
      <div className={styles.state}>
        <Tooltip
          contentClassName={styles.tooltipContent}
          content={
            finished ? (
              <T
                id="agenda.card.finishedTooltip"
                m="This agenda has finished voting and {passed}."
                values={{ passed: passed ? "PASSED" : "NOT PASSED" }}
              />
            ) : (
              <T id="agenda.card.inProgressTooltip" m="Voting is still in progress." />
            )
          }
        >
          {finished ? (
            <StatusTag type="greenCheck" text="Finished" />
          ) : (
            <StatusTag type="bluePending" text="In Progress" />
          )}
        </Tooltip>
        <div className={styles.preference}>
          <T
            id="agenda.card.preference"
            m="Preference: {selectedChoice}"
            values={{
              selectedChoice: (
                <span key="choice" className={styles.choice}>
                  {selectedChoice}
                </span>
              ),
            }}
          />
        </div>
      </div>
    </div>
  </div>
);
