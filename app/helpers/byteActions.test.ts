/*
 * Tests the conversions between bytes, text and integers, mostly at their edges: odd lengths,
 * invalid digits, empty input and numbers too large for their width.
 */
import { expect, it } from "vitest";
import {
  base64ToHex,
  hexReversedHashToArray,
  hexToBytes,
  putUint8,
  putUint16,
  putUint32,
  putUint64,
  rawHashToHex,
  rawToHex,
  reverseHash,
  reverseRawHash,
  str2utf8hex,
  strHashToRaw,
} from "./byteActions.ts";

// Decoding stops at the first pair that isn't hexadecimal and keeps what came before; a single
// last digit is dropped.
it.each([
  ["0a0B", [0x0a, 0x0b]],
  ["abc", [0xab]],
  ["01zz02", [0x01]],
  ["010g02", [0x01]],
  ["", []],
])("the hexadecimal text '%s' decodes to the bytes %j", (hex, bytes) => {
  expect([...hexToBytes(hex)]).toEqual(bytes);
});

it("encodes bytes as lower-case text, two digits per byte", () => {
  expect(rawToHex(Uint8Array.of(5, 0xab))).toBe("05ab");
  expect(rawToHex(new Uint8Array())).toBe("");
  expect(rawToHex(new Uint8Array(5000).fill(0xab))).toBe("ab".repeat(5000));
  expect(str2utf8hex("éabc")).toBe("c3a9616263");
});

it("reverses a hash between wire order and display order", () => {
  const wire = Uint8Array.of(1, 2, 0xff);
  expect(rawHashToHex(wire)).toBe("ff0201");
  expect(reverseRawHash(wire)).toBe("ff0201");
  expect([...wire], "the caller's bytes stay").toEqual([1, 2, 0xff]);
  expect([...strHashToRaw("ff0201")]).toEqual([...wire]);
  expect([...hexReversedHashToArray("ff0201")]).toEqual([...wire]);
});

// An odd length is filled up in front, unlike in `hexToBytes`: "abc" is read as "0abc", whose
// pairs swap to "bc0a".
it.each([
  ["0102ff", "ff0201"],
  ["abc", "bc0a"],
  ["", ""],
])("reverses the pairs of '%s' to '%s'", (hex, reversed) => {
  expect(reverseHash(hex)).toBe(reversed);
});

it("decodes base64 and rejects invalid text", () => {
  expect(base64ToHex("AQID")).toBe("010203");
  expect(base64ToHex("BQ==")).toBe("05");
  expect(base64ToHex("")).toBe("");
  // In turn: a foreign character, missing padding, a lone character, surplus padding, and the URL
  // variant of the alphabet.
  for (const bad of ["AQ!D", "AQI", "A", "AQID=", "-_-_"]) expect(() => base64ToHex(bad), bad).toThrow();
});

// Larger numbers lose their upper bits: 0x12345 in 16 bits leaves 0x2345, written as 45 23. The
// largest 64-bit value is given as a bigint, since a number is exact only up to 2^53.
it.each([
  [putUint8(256), [0]],
  [putUint16(0x12345), [0x45, 0x23]],
  [putUint32(0x01020304), [4, 3, 2, 1]],
  [putUint32(2 ** 32 + 0xff000001), [1, 0, 0, 0xff]],
  [putUint64(2 ** 32 + 5), [5, 0, 0, 0, 1, 0, 0, 0]],
  [putUint64(2_100_000_000_000_000), [0x00, 0x40, 0x07, 0x5a, 0xf0, 0x75, 0x07, 0x00]],
  [putUint64(2n ** 64n - 1n), Array(8).fill(0xff)],
])("writes integers with the least significant byte first (case %#)", (bytes, expected) => {
  expect([...bytes]).toEqual(expected);
});
