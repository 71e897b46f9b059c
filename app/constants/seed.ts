import { wordlist } from "./wordlist.ts";

export const SEED_LENGTH = {
  /** 32 seed words and the checksum word. */
  WORDS: 33,
  // The number of digits of a seed in hexadecimal.
  HEX_MAX: 128,
  HEX_MIN: 32,
};

const byLowerCase = (a: string, b: string): number => (a.toLowerCase() < b.toLowerCase() ? -1 : 1);

/** The seed words as suggestions while typing: in alphabetical order, ignoring capitals. */
export const SEED_WORDS: readonly string[] = [...wordlist].sort(byLowerCase);
