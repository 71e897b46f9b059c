import { classNames } from "#app/du-do/index.ts";
import styles from "./SeedWord.module.css";

export type ShownSeedWord = {
  /** Counted from 0. */
  index: number;
  word: string;
  /** To be read, not typed. */
  show?: boolean;
  /** The wallet's daemon does not take it at its place. */
  error?: boolean;
};

const lookOf = ({ show, word, error }: ShownSeedWord) => {
  if (show) return styles.filled;
  if (!word) return classNames(styles.empty, styles.restore);
  return error ? styles.error : styles.populated;
};

export const SeedWord = ({ seedWord }: { seedWord: ShownSeedWord }) => (
  <div className={classNames(styles.seedWord, lookOf(seedWord))}>
    <span className={styles.number}>{seedWord.index + 1}.</span>
    <span className={styles.word}>{seedWord.word}</span>
  </div>
);
