/** A wallet's seed as the words that its owner writes down: one for each byte, and one to check them by. */
import { sha256 } from "@noble/hashes/sha2.js";
import { wordlist } from "#app/constants/wordlist.ts";
import { hexToBytes } from "./byteActions.ts";

// Words of two and three syllables take turns, so that a word left out or swapped is noticed.
const seedWord = (value: number, position: number): string => wordlist[2 * value + (position % 2)];

export const encodeMnemonic = async (seedHex: string): Promise<string[]> => {
  const seed = hexToBytes(seedHex);
  const checksum = sha256(sha256(seed))[0];
  return Array.from([...seed, checksum], seedWord);
};
