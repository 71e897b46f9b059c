import { useId } from "react";
import { classNames } from "#app/du-do/index.ts";
import { T } from "#app/i18n/T.tsx";
import styles from "./SeedWordRow.module.css";
import type { ConfirmSeedRow } from "./seedWords.ts";

type Props = ConfirmSeedRow & {
  /** Counted from 0. */
  index: number;
  /** Marks a wrong choice. */
  showError: boolean;
  onSeedButtonClick: (row: number, position: number) => void;
};

/**
 * A word that was chosen can't be focused any more: the focus moves to the next word, and after the last one to the
 * passphrase.
 */
const showNextRow = (chosen: HTMLElement) => {
  const next = chosen.closest("[role=group]")?.nextElementSibling;
  const control = next?.matches("[role=group]") ? next.querySelector<HTMLElement>("button:enabled") : null;
  (control ?? document.getElementById("passPhrase"))?.focus();
};

export const SeedWordRow = ({ word, wordsToShow, selected, index, showError, onSeedButtonClick }: Props) => {
  const labelId = useId();
  return (
    // biome-ignore lint/a11y/useSemanticElements: it is no part of a form
    <div className={styles.seedWordsForm} role="group" aria-labelledby={labelId}>
      <span id={labelId} className={styles.label}>
        <T id="confirmSeed.word.label" m="Word #{index}" values={{ index: index + 1 }} />
      </span>
      <div className={styles.buttonContainer}>
        {wordsToShow.map((candidate, position) => {
          const isSelected = position === selected;
          return (
            <button
              key={candidate}
              type="button"
              className={classNames(
                styles.candidate,
                isSelected && styles.chosen,
                isSelected && showError && candidate !== word && styles.invalid,
              )}
              disabled={isSelected}
              aria-pressed={isSelected}
              onClick={({ detail, currentTarget }) => {
                if (detail === 0) showNextRow(currentTarget);
                onSeedButtonClick(index, position);
              }}
            >
              {candidate}
            </button>
          );
        })}
      </div>
    </div>
  );
};
