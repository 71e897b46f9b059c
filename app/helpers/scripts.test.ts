/*
 * Fixes by example what the decoder reports for a script and how large a transaction is estimated
 * to be. The scripts are hex texts, mostly put together from a few shared pieces, and pass through
 * one helper that reads them as version 0 on the main network. The tables go from recognised
 * payments to near misses, then to the text form and the errors, and end with the size estimate,
 * which needs no script at all.
 */
import { expect, it } from "vitest";
import { MainNetParams } from "#app/constants/tavrel.ts";
import { hexToBytes } from "./byteActions.ts";
import { EstimateSerializeSizeFromScriptSizes, extractPkScriptAddrs } from "./scripts.ts";

const zeros = "00".repeat(20);
/**
 * The hash inside TreasuryAddress: a script built from it must lead back to that address.
 */
const treasuryHash = "f5916158e3e2c4551c1796708db8367207ed13bb";
const toKey = `76a914${zeros}88ac`;
const toScript = `a914${treasuryHash}87`;
const keyAddress = "DsQxuVRvS4eaJ42dhQEsCXauMWjvopWgrVg";
const scriptAddress = MainNetParams.TreasuryAddress;

const decode = (hex: string) => extractPkScriptAddrs(0, hexToBytes(hex), MainNetParams);

it.each([
  { form: "a public-key hash", script: toKey, scriptClass: 2, address: keyAddress },
  { form: "a script hash", script: toScript, scriptClass: 3, address: scriptAddress },
  { form: "a ticket", script: `ba${toKey}`, scriptClass: 6, address: keyAddress },
  { form: "a ticket of a script", script: `ba${toScript}`, scriptClass: 6, address: scriptAddress },
  { form: "a vote", script: `bb${toScript}`, scriptClass: 7, address: scriptAddress },
  { form: "a revocation", script: `bc${toKey}`, scriptClass: 8, address: keyAddress },
  { form: "ticket change", script: `bd${toKey}`, scriptClass: 9, address: keyAddress },
  {
    form: "an Ed25519 key",
    script: `76a914${zeros}8851be`,
    scriptClass: 11,
    address: "DeY9byxPDLskFtAAvcpD11aCBNbgd9FLGRQ",
  },
  {
    form: "a Schnorr key",
    script: `76a914${zeros}8852be`,
    scriptClass: 11,
    address: "DSU1WShSa3TqyM9zKtEDSTp2aVTxKmffZzC",
  },
])("recognises a payment to $form", ({ script, scriptClass, address }) => {
  // A leading tag such as ba changes the class alone; the address is that of the script behind it.
  expect(decode(script)).toMatchObject({ scriptClass, address, requiredSig: 1 });
});

it.each([
  ["a signature type that is none", `76a914${zeros}8853be`],
  ["a signature type of zero", `76a914${zeros}8800be`],
  ["a commitment", `6a1e${"07".repeat(30)}`],
  ["a bare public key", `2102${"07".repeat(32)}ac`],
  ["a tag alone", "ba"],
  ["a tag before another tag", `baba${toKey}`],
  ["a key hash with a byte more", `${toKey}00`],
])("returns no address for %s", (_, script) => {
  // An unknown form is no error: it has class 0 and still its text.
  expect(decode(script)).toMatchObject({ scriptClass: 0, address: null, requiredSig: 0 });
});

it.each([
  ["", ""],
  [toKey, `OP_DUP OP_HASH160 OP_DATA_20 ${zeros} OP_EQUALVERIFY OP_CHECKSIG`],
  ["4c02aabb51", "OP_PUSHDATA1 aabb OP_1"],
  ["4d0100ff", "OP_PUSHDATA2 ff"],
  ["4e01000000ff", "OP_PUSHDATA4 ff"],
  ["4c00", "OP_PUSHDATA1 "],
])("shows the script '%s' as '%s'", (script, asm) => {
  // In the last case, an empty push still prints the blank after its name, because an empty array
  // is truthy.
  expect(decode(script)).toMatchObject({ asm });
});

it.each([
  ["1401", "opcode OP_DATA_20 requires 21 bytes, but script only has 2 remaining."],
  ["4c", "opcode OP_PUSHDATA1 requires 1 bytes, but script only has 0 remaining."],
  ["514d01", "opcode OP_PUSHDATA2 requires 2 bytes, but script only has 1 remaining."],
  ["4c05aa", "opcode OP_PUSHDATA1 pushes 5 bytes, but script only has 1 remaining"],
  ["4effffffff", "opcode OP_PUSHDATA4 pushes -1 bytes, but script only has 0 remaining"],
])("explains why the script %s cannot be decoded", (script, error) => {
  // A plain push counts its own opcode, hence 21 for 20 bytes of data; OP_PUSHDATA counts just its
  // length bytes.
  expect(decode(script)).toEqual({ error });
});

it("decodes scripts of version 0 only", () => {
  expect(extractPkScriptAddrs(1, hexToBytes(toKey), MainNetParams)).toEqual({ error: "invalid script version" });
});

it.each([
  [[108], [26, 32, 26], 0, 298],
  [[108], [26, 32, 26], 25, 334],
  [[], [252], 0, 15 + 263],
  [[], [253], 0, 15 + 266],
])("estimates the size for inputs %j, outputs %j and change %i", (inputs, outputs, change, size) => {
  // The first case is 15 + 166 for the input + 37 + 43 + 37 for the outputs = 298; change of 25
  // bytes adds 36. From 253 bytes on, a script's length takes 3 bytes instead of 1.
  expect(EstimateSerializeSizeFromScriptSizes(inputs, outputs, change)).toBe(size);
});
