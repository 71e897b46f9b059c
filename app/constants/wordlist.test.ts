/*
 * Checks the word list's spelling, its order and one known encoding. The list alternates the even
 * and the odd word of each byte, so the filters below split it by index; a word's position in its
 * half is then its byte value. The order matters as much as the words, because a moved word would
 * stand for another byte.
 */
import { expect, it } from "vitest";
import { wordlist } from "./wordlist.ts";

const even = wordlist.filter((_, i) => i % 2 === 0);
const odd = wordlist.filter((_, i) => i % 2 === 1);
const capitalised = (words: string[]) => words.filter((word) => /^[A-Z]/.test(word));
const sorted = (words: string[]) => words.toSorted((a, b) => (a.toLowerCase() < b.toLowerCase() ? -1 : 1));

it("holds 256 pairs of words, all distinct, with their capitals", () => {
  expect(wordlist).toHaveLength(512);
  expect(new Set(wordlist.map((word) => word.toLowerCase())).size).toBe(512);
  expect(wordlist.every((word) => /^[A-Za-z][a-z]+$/.test(word))).toBe(true);
  expect(capitalised(even)).toHaveLength(16);
  expect(capitalised(odd)).toHaveLength(34);
});

it("has the order of the byte values, which is alphabetical except for one pair", () => {
  expect(wordlist.slice(0, 4)).toEqual(["aardvark", "adroitness", "absurd", "adviser"]);
  expect(wordlist.slice(510)).toEqual(["Zulu", "Yucatan"]);
  expect(even).toEqual(sorted(even));
  expect(odd.slice(9, 11)).toEqual(["applicant", "Apollo"]);
  // Swapping bytes 9 and 10 gives the sorted list, so no other odd word is out of order.
  expect(odd.with(9, "Apollo").with(10, "applicant")).toEqual(sorted(odd));
});

// Byte E5 is 229 at position 0, so index 458, "topmost"; 82 is 130 at position 1, so index 261,
// "Istanbul".
it("encodes a published fingerprint correctly", () => {
  const fingerprint = "E58294F2E9A227486E8B061B31CC528FD7FA3F19".match(/../g) ?? [];
  expect(fingerprint.map((byte, i) => wordlist[2 * Number.parseInt(byte, 16) + (i % 2)]).join(" ")).toBe(
    "topmost Istanbul Pluto vagabond treadmill Pacific brackish dictator goldfish Medusa " +
      "afflict bravado chatter revolver Dupont midsummer stopwatch whimsical cowbell bottomless",
  );
});
