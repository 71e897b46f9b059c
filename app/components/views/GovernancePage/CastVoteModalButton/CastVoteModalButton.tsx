/*
 * Adapts the general passphrase button to votes: it adds the new choice to the modal's title, and
 * blocks the button while a vote is loading.
 */
import type { ReactNode } from "react";
import { PassphraseModalButton } from "#app/components/buttons/index.ts";
import { classNames } from "#app/du-do/index.ts";
import styles from "./CastVoteModalButton.module.css";

type Props = {
  buttonLabel: ReactNode;
  modalTitle: ReactNode;
  modalDescription?: ReactNode;
  /**
   * Also selects the dot's style: "yes" looks up the class yesProposal. Without a choice, the
   * title stands alone.
   */
  newVoteChoice?: string;
  /**
   * Receives a string even if the modal passes no passphrase.
   */
  onSubmit: (passphrase: string) => unknown;
  isLoading?: boolean;
};

/** Asks for the passphrase, and shows the choice that it confirms. */
export const CastVoteModalButton = ({ modalTitle, newVoteChoice, onSubmit, isLoading, ...modal }: Props) => (
  <PassphraseModalButton
    {...modal}
    className={styles.voteButton}
    disabled={isLoading}
    loading={isLoading}
    modalTitle={
      <>
        {modalTitle}
        {newVoteChoice && (
          <span className={styles.voteConfirmation}>
            <span className={classNames(styles.dot, styles[`${newVoteChoice}Proposal`])} />
            {newVoteChoice}
          </span>
        )}
      </>
    }
    onSubmit={(passphrase) => onSubmit(passphrase ?? "")}
  />
);
