/*
 * Draws one numbered cell of a seed, as plain text if `show` is set and as an editable entry
 * otherwise. A chosen word goes to the parent together with its cell. The cell keeps no copy, so
 * it changes only when the parent passes a new `seedWord`.
 */
import type { ClipboardEvent } from "react";
import { classNames } from "#app/du-do/index.ts";
import { SeedWordEntry } from "../SeedWordEntry/SeedWordEntry.tsx";
import styles from "./SeedWord.module.css";

export type ShownSeedWord = {
  /** Counted from 0. */
  index: number;
  word: string;
  /** Read-only. */
  show?: boolean;
  /** The wallet's daemon rejects the word at this position. */
  error?: boolean;
};

type Props = {
  seedWord: ShownSeedWord;
  onChangeSeedWord?: (seedWord: ShownSeedWord, word: string) => void;
  onPaste?: (event: ClipboardEvent) => void;
  autoFocus?: boolean;
};

/**
 * The order matters: a read-only word looks filled even with an error, and an empty entry is not
 * marked as wrong.
 */
const lookOf = ({ show, word, error }: ShownSeedWord) => {
  if (show) return styles.filled;
  if (!word) return classNames(styles.empty, styles.restore);
  return error ? styles.error : styles.populated;
};

export const SeedWord = ({ seedWord, onChangeSeedWord, onPaste, autoFocus }: Props) => {
  const number = `${seedWord.index + 1}.`;
  return (
    <div className={classNames(styles.seedWord, lookOf(seedWord))}>
      <span className={styles.number}>{number}</span>
      {seedWord.show ? (
        <span className={styles.word}>{seedWord.word}</span>
      ) : (
        <SeedWordEntry
          label={number}
          word={seedWord.word}
          onChange={(word) => onChangeSeedWord?.(seedWord, word)}
          onPaste={(event) => onPaste?.(event)}
          autoFocus={autoFocus}
        />
      )}
    </div>
  );
};
