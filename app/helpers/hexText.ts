/** Encodes bytes as hexadecimal text, fast enough for every transaction and hash of a wallet. */

// The two digits of each byte in memory order, the first in the low half.
const digitPairs = Uint16Array.from({ length: 256 }, (_, byte) => {
  const digits = byte.toString(16).padStart(2, "0");
  return digits.charCodeAt(0) | (digits.charCodeAt(1) << 8);
});
const ascii = new TextDecoder();

// Reused for speed: allocating a buffer of more than 64 bytes would take longer than everything else here.
const pairs = new Uint16Array(4096);
const digits = new Uint8Array(pairs.buffer);
const hashPairs = new Uint16Array(32);

/** Chromium's `TextDecoder` would take several times as long for texts that are kept, like those of a wallet's history. */
export const hexText = (bytes: Uint8Array): string => {
  let text = "";
  // in parts, because a text is made from as many arguments as it has letters
  for (let start = 0; start < bytes.length; start += pairs.length) {
    const length = Math.min(pairs.length, bytes.length - start);
    for (let i = 0; i < length; i++) pairs[i] = digitPairs[bytes[start + i]];
    text += Reflect.apply(String.fromCharCode, undefined, digits.subarray(0, 2 * length));
  }
  return text;
};

/** The 32-byte hash at `start`, in display order. */
export const hashTextAt = (bytes: Uint8Array, start: number): string => {
  for (let i = 0; i < 32; i++) hashPairs[i] = digitPairs[bytes[start + 31 - i]];
  return ascii.decode(hashPairs);
};
