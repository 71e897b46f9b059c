/**
 * The variable-length integers in the coin's serializations: one byte, or a marker byte and 2, 4 or 8 little-endian
 * bytes.
 */
import { putUint8, putUint16, putUint32, putUint64 } from "./byteActions.ts";

export const MaxUint16 = 0xffff;
export const MaxUint32 = 0xffffffff;

/** The size of a value's shortest encoding. */
export const VarIntSerializeSize = (value: number): 1 | 3 | 5 | 9 => {
  if (value < 0xfd) return 1;
  if (value <= MaxUint16) return 3;
  return value <= MaxUint32 ? 5 : 9;
};

export const writeVarInt = (value: number): Uint8Array => {
  if (value < 0xfd) return putUint8(value);
  if (value <= MaxUint16) return Uint8Array.of(0xfd, ...putUint16(value));
  return value <= MaxUint32 ? Uint8Array.of(0xfe, ...putUint32(value)) : Uint8Array.of(0xff, ...putUint64(value));
};
