/*
 * Builds small raw transactions byte by byte and decodes them, to check which outputs are given a
 * commitment's address. The same commitment script is placed at an odd and an even index, behind a
 * first output that does or does not mark a ticket. Unusable arguments must be refused before any
 * byte is decoded.
 */
import { expect, it } from "vitest";
import { MainNetParams } from "#app/constants/tavrel.ts";
import { decodeRawTransaction } from "./decodedTransaction.ts";

/** Outputs with these scripts, serialized without witness and without inputs. */
const withScripts = (...scripts: number[][]) => {
  // The script's length is written as a single byte, which suffices for these scripts of at most
  // 32 bytes.
  const outputs = scripts.flatMap((script) => [...Array(8).fill(1), 0, 0, script.length, ...script]);
  return Uint8Array.from([1, 0, 1, 0, 0, scripts.length, ...outputs, ...Array(8).fill(0)]);
};

const COMMITMENT = [0x6a, 0x1e, ...Array(30).fill(0)];
const key = [0x76, 0xa9, 0x14, ...Array(20).fill(0), 0x88, 0xac];

it.each([
  { transaction: "a ticket", first: [0xba, ...key], addresses: ["DsQxuVRvS4eaJ42dhQEsCXauMWjvopWgrVg", null] },
  { transaction: "a payment", first: key, addresses: [null, null] },
])("recognises the commitments of $transaction, at odd output indexes only", ({ first, addresses }) => {
  // The commitments are at positions 1 and 2; only position 1 is odd.
  const { outputs } = decodeRawTransaction(withScripts(first, COMMITMENT, COMMITMENT), MainNetParams);
  expect(outputs.slice(1).map(({ decodedScript }) => decodedScript.address)).toEqual(addresses);
});

it.each([
  { given: ["00", MainNetParams], text: "rawtx requested for decoding is not an acceptable object" },
  { given: [withScripts([]), undefined], text: "chainParams can not be undefined" },
])("refuses to decode: $text", ({ given, text }) => {
  expect(() => decodeRawTransaction(...(given as Parameters<typeof decodeRawTransaction>))).toThrow(text);
});
