/*
 * Checks the seed's words against a checksum calculated separately with Node's crypto module: the
 * first byte of a double SHA-256.
 */
import { createHash } from "node:crypto";
import { expect, it } from "vitest";
import { wordlist } from "#app/constants/wordlist.ts";
import { encodeMnemonic } from "./mnemonic.ts";

const checksumOf = (seed: Uint8Array): number => {
  const once = createHash("sha256").update(seed).digest();
  return createHash("sha256").update(once).digest()[0];
};

it("alternates between two- and three-syllable words, also for the checksum", async () => {
  const seed = new Uint8Array(32);
  const pairs = Array.from({ length: 16 }, () => ["aardvark", "adroitness"]).flat();
  // The 32 seed bytes take positions 0 to 31, so the checksum at 32 is even and uses the first
  // word of its pair.
  expect(await encodeMnemonic("00".repeat(32))).toEqual([...pairs, wordlist[2 * checksumOf(seed)]]);
});

it("continues the alternation for the checksum of a seed with an odd number of bytes", async () => {
  // After a single byte, the checksum is at position 1, hence the + 1.
  const odd = wordlist[2 * checksumOf(Uint8Array.of(0xff)) + 1];
  expect(await encodeMnemonic("ff")).toEqual(["Zulu", odd]);
});
