/**
 * Converts between bytes and text. A hash is transmitted in wire order, in which it was calculated; for display, input,
 * logs and keys it is the hexadecimal text of the reversed bytes.
 */
import { base64 } from "@scure/base";
import { hexText } from "./hexText.ts";

export const rawToHex = (bytes: Uint8Array): string => hexText(bytes);

/** Stops at the first invalid pair of digits and returns the bytes before it. */
export const hexToBytes = (hex: string): Uint8Array<ArrayBuffer> => {
  const bytes = new Uint8Array(hex.length >> 1);
  for (let i = 0; i < bytes.length; i++) {
    const high = digitValue(hex.charCodeAt(2 * i));
    const low = digitValue(hex.charCodeAt(2 * i + 1));
    if (high < 0 || low < 0) return bytes.slice(0, i);
    bytes[i] = (high << 4) | low;
  }
  return bytes;
};

const digitValue = (code: number): number => {
  if (code >= 48 && code <= 57) return code - 48;
  const letter = code | 32;
  return letter >= 97 && letter <= 102 ? letter - 87 : -1;
};

/** Reverses the order of character pairs, whatever the characters; a text of odd length first gets a leading "0". */
export const reverseHash = (hex: string): string => {
  const even = hex.length % 2 ? `0${hex}` : hex;
  let reversed = "";
  for (let i = even.length - 2; i >= 0; i -= 2) reversed += even[i] + even[i + 1];
  return reversed;
};

export const rawHashToHex = (bytes: Uint8Array): string => rawToHex(Uint8Array.from(bytes).reverse());
export const reverseRawHash = rawHashToHex;

export const strHashToRaw = (hex: string): Uint8Array<ArrayBuffer> => hexToBytes(hex).reverse();
export const hexReversedHashToArray = strHashToRaw;

export const str2utf8hex = (text: string): string => rawToHex(new TextEncoder().encode(text));

/** Throws on invalid base64, where common decoders return what they could read. */
export const base64ToHex = (text: string): string => rawToHex(base64.decode(text));

export const putUint8 = (value: number): Uint8Array<ArrayBuffer> => Uint8Array.of(value);
export const putUint16 = (value: number): Uint8Array<ArrayBuffer> => Uint8Array.of(value, value >> 8);
export const putUint32 = (value: number): Uint8Array<ArrayBuffer> =>
  Uint8Array.of(value, value >> 8, value >> 16, value >> 24);

export const putUint64 = (value: number | bigint): Uint8Array<ArrayBuffer> => {
  const bytes = new Uint8Array(8);
  new DataView(bytes.buffer).setBigUint64(0, BigInt(value), true);
  return bytes;
};
