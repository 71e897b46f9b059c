/** Decodes the words of the application's `encodeMnemonic`, with the error messages that the application recognises. */
import { wordlist } from "#app/constants/wordlist.ts";
import { rawToHex } from "#app/helpers/byteActions.ts";
import { encodeMnemonic } from "#app/helpers/mnemonic.ts";

const places = new Map(wordlist.map((word, place) => [word.toLowerCase(), place]));

/** Returns the seed for its words, whatever their case. The last word is a checksum. */
export const decodeMnemonic = async (words: readonly string[]): Promise<Uint8Array> => {
  const bytes = Uint8Array.from(words, (word, position) => {
    const place = places.get(word.toLowerCase());
    if (place === undefined || place % 2 !== position % 2) {
      throw new Error(`a word is not valid at position ${position}`);
    }
    return place >> 1;
  });
  const seed = bytes.subarray(0, -1);
  const checked = await encodeMnemonic(rawToHex(seed));
  if (checked.at(-1)?.toLowerCase() !== words.at(-1)?.toLowerCase()) throw new Error("checksum mismatch");
  return seed;
};
