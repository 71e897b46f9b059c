import { expect, it } from "vitest";
import { encodeMnemonic } from "#app/helpers/mnemonic.ts";
import { decodeMnemonic } from "./seed.ts";

const seed = Uint8Array.from({ length: 32 }, (_, i) => 255 - 7 * i);
const words = await encodeMnemonic(Buffer.from(seed).toString("hex"));

it("decodes the words of an encoded seed, whatever their case", async () => {
  expect([...(await decodeMnemonic(words))]).toEqual([...seed]);
  expect([...(await decodeMnemonic(words.map((word) => word.toUpperCase())))]).toEqual([...seed]);
});

it.each([
  ["an unknown word", words.with(5, "wallets"), "not valid at position 5"],
  ["a word at another's place", words.with(4, words[5]), "not valid at position 4"],
  ["two words swapped for two others", words.with(0, words[2]).with(2, words[0]), "checksum mismatch"],
  ["a missing end", words.slice(0, 20), "checksum mismatch"],
  ["no words", [], "checksum mismatch"],
])("refuses %s", async (_, wrong, complaint) => {
  await expect(decodeMnemonic(wrong)).rejects.toThrow(complaint);
});
