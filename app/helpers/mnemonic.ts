/** Encodes a wallet's seed as words that its owner can write down: one for each byte, and one as a checksum. */
import { sha256 } from "@noble/hashes/sha2.js";
import { wordlist } from "#app/constants/wordlist.ts";
import { hexToBytes } from "./byteActions.ts";

// Words of two and three syllables alternate, so that a missing or swapped word is detected.
const seedWord = (value: number, position: number): string => wordlist[2 * value + (position % 2)];

export const encodeMnemonic = async (seedHex: string): Promise<string[]> => {
  const seed = hexToBytes(seedHex);
  const checksum = sha256(sha256(seed))[0];
  return Array.from([...seed, checksum], seedWord);
};
