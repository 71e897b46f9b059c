/*
 * Checks the conversions for a Ledger with keys and transactions built here. The keys get a
 * SHA-256 checksum like those of the device, and `fixPubKeyChecksum` must exchange it without
 * touching the rest. The transactions use values whose byte order is visible in the expected hex.
 */
import { sha256 } from "@noble/hashes/sha2.js";
import { createBase58check } from "@scure/base";
import { expect, it } from "vitest";
import { isValidMasterPubKey } from "./addresses.ts";
import { rawToHex } from "./byteActions.ts";
import { createPrefix, fixPubKeyChecksum, inputToTx } from "./ledger.ts";

const ledgerText = createBase58check(sha256);
/**
 * Four version bytes and 74 filler bytes give the 78 bytes of an extended key. The version
 * determines whether the text begins with "dpub" or "tpub".
 */
const keyOf = (version: number[]) => ledgerText.encode(Uint8Array.of(...version, ...new Uint8Array(74).fill(7)));
const mainNetKey = keyOf([0x02, 0xfd, 0xa9, 0x26]);
const testNetKey = keyOf([0x04, 0x35, 0x87, 0xd1]);

it.each([
  { what: "mainnet's key", key: mainNetKey, isTestNet: false },
  { what: "testnet's key", key: testNetKey, isTestNet: true },
])("replaces the checksum of $what with the coin's own", ({ key, isTestNet }) => {
  const fixed = fixPubKeyChecksum(key, isTestNet);
  expect(isValidMasterPubKey(key)).not.toBeNull();
  expect(isValidMasterPubKey(fixed)).toBeNull();
  // The checksum is the last four of 82 bytes, so exchanging it changes only the end of the text.
  expect(fixed.slice(0, 100)).toBe(key.slice(0, 100));
});

// The damaged key has the 21st character from its end replaced. Decoding verifies the checksum
// before the network is compared, so the first two keys need a valid checksum to reach the message
// about the network.
it.each([
  { what: "another network's key", key: mainNetKey, isTestNet: true, message: "pubkey is not for testnet" },
  { what: "another network's key", key: testNetKey, isTestNet: false, message: "pubkey is not for mainnet" },
  { what: "a damaged key", key: mainNetKey.replace(/.(?=.{20}$)/, "1"), isTestNet: false, message: "checksum" },
])("refuses $what: $message", ({ key, isTestNet, message }) => {
  expect(() => fixPubKeyChecksum(key, isTestNet)).toThrow(message);
});

const output = (value: number) => ({ value, version: 0, script: Uint8Array.of(0xaa, 0xbb), index: 0 });
const transaction = (...values: number[]) => ({
  version: 1,
  inputs: [{ prevTxId: `${"00".repeat(31)}ff`, outputIndex: 3, outputTree: 1, sequence: 0xffffffff, index: 0 }],
  outputs: values.map((value) => ({
    ...output(value),
    decodedScript: { address: null, scriptClass: 0, requiredSig: 0 },
  })),
  lockTime: 5,
  expiry: 6,
});

// The amount 2^32 + 5 fills both halves of the 64-bit field: 05000000, then 01000000. The hash
// ends in "ff" as text and therefore begins with it in `prevout`.
it("serializes a transaction for the device in little-endian order", () => {
  expect(rawToHex(createPrefix(transaction(2 ** 32 + 5, 1)))).toBe(
    "02" + "0500000001000000" + "0000" + "02aabb" + "0100000000000000" + "0000" + "02aabb",
  );
  const { version, inputs, outputs, locktime, nExpiryHeight } = inputToTx(transaction(2 ** 32 + 5));
  expect(
    [version, inputs[0]!.prevout, inputs[0]!.tree, outputs[0]!.amount, locktime, nExpiryHeight].map(rawToHex),
  ).toEqual(["01000000", `ff${"00".repeat(31)}03000000`, "01", "0500000001000000", "05000000", "06000000"]);
});

it("refuses more outputs than a payment and its change", () => {
  expect(() => createPrefix(transaction(1, 2, 3))).toThrow("more than two outputs is not expected");
});
