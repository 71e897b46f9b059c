/** What the wallet daemon says of a seed that it could not read, for whoever typed it. */
import { SEED_LENGTH, SEED_WORDS } from "#app/constants/seed.ts";
import { errorCode, hasReason, rejectedSeedWord } from "#app/helpers/errors.ts";

export type ExistingSeedWord = { word: string; index: number; error: boolean };

const entryOf = (word: string, index: number): ExistingSeedWord => ({ word, index, error: false });

export const getEmptySeedWords = (): ExistingSeedWord[] =>
  Array.from({ length: SEED_LENGTH.WORDS }, (_, index) => entryOf("", index));

/** The entries joined as the daemon wants them. An empty one leaves its place. */
export const seedTextOf = (entries: readonly ExistingSeedWord[]): string => entries.map(({ word }) => word).join(" ");

const known = new Set(SEED_WORDS.map((word) => word.toLowerCase()));

/** All words of a seed in a text, whatever numbers and signs stand between them; nothing when there are more or fewer. */
export const wordsInText = (text: string): ExistingSeedWord[] | undefined => {
  const words = (text.match(/\w+/g) ?? []).filter((word) => known.has(word.toLowerCase()));
  return words.length === SEED_LENGTH.WORDS ? words.map(entryOf) : undefined;
};

export const isHexSeed = (text: string): boolean =>
  /^([0-9a-f]{2})+$/i.test(text) && text.length >= SEED_LENGTH.HEX_MIN && text.length <= SEED_LENGTH.HEX_MAX;

const INVALID_ARGUMENT = 3;

/** Whether the daemon has read the seed and found a fault in it; any other failure is the daemon's own. */
export const isSeedFault = (error: unknown): boolean =>
  errorCode(error) === INVALID_ARGUMENT || hasReason(error, "SEED_MISMATCH") || rejectedSeedWord(error) !== undefined;

/** `position`, counted from 0, of a word that doesn't belong where it stands; else whether all of them don't fit. */
export type SeedFault = { position?: number; isMismatch?: boolean };

/** The daemon counts the words that it was given: the empty entries are none. */
export const faultOf = (error: unknown, entries: readonly ExistingSeedWord[]): SeedFault => {
  const filled = entries.filter(({ word }) => word);
  if (filled.length <= 1) return {};
  if (hasReason(error, "SEED_MISMATCH")) return { isMismatch: filled.length === entries.length };
  const rejected = rejectedSeedWord(error);
  return { position: rejected === undefined ? undefined : filled[rejected]?.index };
};
