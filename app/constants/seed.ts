import { wordlist } from "./wordlist.ts";

export const SEED_LENGTH = {
  /** 32 seed words and the checksum word. */
  WORDS: 33,
  // Digits of a seed typed in hexadecimal.
  HEX_MAX: 128,
  HEX_MIN: 32,
};

const byLowerCase = (a: string, b: string): number => (a.toLowerCase() < b.toLowerCase() ? -1 : 1);

/** The seed words as choices for typing: alphabetical, whatever their capitals. */
export const SEED_WORDS: readonly string[] = [...wordlist].sort(byLowerCase);
