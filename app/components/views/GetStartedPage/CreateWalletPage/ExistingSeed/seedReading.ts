/** Converts the wallet daemon's errors about a seed to messages for the user. */
import { SEED_LENGTH, SEED_WORDS } from "#app/constants/seed.ts";
import { errorCode, hasReason, rejectedSeedWord } from "#app/helpers/errors.ts";

export type ExistingSeedWord = { word: string; index: number; error: boolean };

const entryOf = (word: string, index: number): ExistingSeedWord => ({ word, index, error: false });

export const getEmptySeedWords = (): ExistingSeedWord[] =>
  Array.from({ length: SEED_LENGTH.WORDS }, (_, index) => entryOf("", index));

/** The entries in the daemon's format. An empty one is kept as an empty word. */
export const seedTextOf = (entries: readonly ExistingSeedWord[]): string => entries.map(({ word }) => word).join(" ");

const known = new Set(SEED_WORDS.map((word) => word.toLowerCase()));

/**
 * Finds all words of a seed in a text, ignoring numbers and punctuation; returns undefined if there are more or fewer.
 */
export const wordsInText = (text: string): ExistingSeedWord[] | undefined => {
  const words = (text.match(/\w+/g) ?? []).filter((word) => known.has(word.toLowerCase()));
  return words.length === SEED_LENGTH.WORDS ? words.map(entryOf) : undefined;
};

export const isHexSeed = (text: string): boolean =>
  /^([0-9a-f]{2})+$/i.test(text) && text.length >= SEED_LENGTH.HEX_MIN && text.length <= SEED_LENGTH.HEX_MAX;

const INVALID_ARGUMENT = 3;

/** Whether the error is about the seed; any other one is the daemon's own failure. */
export const isSeedFault = (error: unknown): boolean =>
  errorCode(error) === INVALID_ARGUMENT || hasReason(error, "SEED_MISMATCH") || rejectedSeedWord(error) !== undefined;

/** `position` is the index of a wrong word; without it, the checksum is wrong. */
export type SeedFault = { position?: number; isMismatch?: boolean };

/** The daemon's index ignores empty entries, so they are added here. */
export const faultOf = (error: unknown, entries: readonly ExistingSeedWord[]): SeedFault => {
  const filled = entries.filter(({ word }) => word);
  if (filled.length <= 1) return {};
  if (hasReason(error, "SEED_MISMATCH")) return { isMismatch: filled.length === entries.length };
  const rejected = rejectedSeedWord(error);
  return { position: rejected === undefined ? undefined : filled[rejected]?.index };
};
