/** The confirmation of a new seed: three candidates for each word, one of which is right. */
import { SEED_WORDS } from "#app/constants/seed.ts";
import { shuffle } from "#app/helpers/arrays.ts";

export type ConfirmSeedRow = {
  word: string;
  wordsToShow: readonly string[];
  /** The index of the chosen candidate; undefined until then. */
  selected?: number;
};

export const getSeedWordsArr = (mnemonic: string): ConfirmSeedRow[] =>
  mnemonic.split(" ").map((word) => {
    const wrong = shuffle(SEED_WORDS.filter((other) => other.toLowerCase() !== word.toLowerCase())).slice(-2);
    return { word, wordsToShow: shuffle([word, ...wrong]) };
  });

const chosenWord = ({ wordsToShow, selected }: ConfirmSeedRow) => (selected === undefined ? "" : wordsToShow[selected]);

export const verifySeedWordsArr = (mnemonic: string, rows: readonly ConfirmSeedRow[]): boolean =>
  rows.map(chosenWord).join(" ") === mnemonic;

export const selectedSeedWordsCount = (rows: readonly ConfirmSeedRow[]): number =>
  rows.filter(({ selected }) => selected !== undefined).length;
