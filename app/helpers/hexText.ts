/** Encodes bytes as hexadecimal text, fast enough for every transaction and hash of a wallet. */

// The two digits of each byte in memory order, the first in the low half.
const digitPairs = Uint16Array.from({ length: 256 }, (_, byte) => {
  const digits = byte.toString(16).padStart(2, "0");
  return digits.charCodeAt(0) | (digits.charCodeAt(1) << 8);
});
const ascii = new TextDecoder();

// Reused for speed: allocating a buffer of more than 64 bytes would take longer than everything else here.
const pairs = new Uint16Array(4096);
const hashPairs = new Uint16Array(32);

export const hexText = (bytes: Uint8Array): string => {
  const { length } = bytes;
  const text = length <= pairs.length ? pairs.subarray(0, length) : new Uint16Array(length);
  for (let i = 0; i < length; i++) text[i] = digitPairs[bytes[i]];
  return ascii.decode(text);
};

/** The 32-byte hash at `start`, in display order. */
export const hashTextAt = (bytes: Uint8Array, start: number): string => {
  for (let i = 0; i < 32; i++) hashPairs[i] = digitPairs[bytes[start + 31 - i]];
  return ascii.decode(hashPairs);
};
