/*
 * Checks addresses in both directions: validation, by damaging a valid address in one way at a
 * time, and creation, by comparing with known results. The treasury address links the two, as it
 * is validated and also rebuilt from its hash.
 */
import { expect, it } from "vitest";
import { MainNetParams, TestNetParams } from "#app/constants/tavrel.ts";
import {
  checkEncode,
  isValidAddress,
  isValidMasterPubKey,
  newAddressPubKeyHash,
  newAddressScriptHashFromHash,
} from "./addresses.ts";
import { hexToBytes } from "./byteActions.ts";

const { TreasuryAddress } = MainNetParams;

// The order of the checks decides the code. 24 and 37 characters lie just outside the range of 25
// to 36 and are reported before the wrong first letter. A leading blank is not trimmed, so it
// counts as that letter. "0" is not a Base58 digit, but this too is reported as a checksum error.
it.each([
  [TreasuryAddress, "mainnet", null],
  [TreasuryAddress, "simnet", null],
  [TestNetParams.TreasuryAddress, "testnet", null],
  [TreasuryAddress, "testnet", "ERR_INVALID_ADDR_NETWORKPREFIX"],
  [` ${TreasuryAddress}`, "mainnet", "ERR_INVALID_ADDR_NETWORKPREFIX"],
  [`${TreasuryAddress.slice(0, -1)}y`, "mainnet", "ERR_INVALID_ADDR_CHECKSUM"],
  [`${TreasuryAddress.slice(0, -1)}0`, "mainnet", "ERR_INVALID_ADDR_CHECKSUM"],
  [undefined, "mainnet", "ERR_INVALID_ADDR_EMPTY"],
  ["   ", "mainnet", "ERR_INVALID_ADDR_EMPTY"],
  ["x".repeat(24), "mainnet", "ERR_INVALID_ADDR_TOOSHORT"],
  ["x".repeat(37), "mainnet", "ERR_INVALID_ADDR_TOOLONG"],
])("the address '%s' on %s: %s", (address, network, code) => {
  expect(isValidAddress(address, network)).toBe(code);
});

// An address passes as a key because only the checksum is examined. "1" decodes to a single byte,
// too few for a checksum of four.
it.each([
  [TreasuryAddress, null],
  ["", "ERR_INVALID_MASTER_PUB_KEY"],
  [" ", "ERR_INVALID_MASTER_PUB_KEY"],
  ["1", "ERR_INVALID_MASTERPUB_CHECKSUM"],
  [TreasuryAddress.replace("u", "v"), "ERR_INVALID_MASTERPUB_CHECKSUM"],
  // A long text: decoding it fully would take minutes.
  ["z".repeat(1_000_000), "ERR_INVALID_MASTERPUB_CHECKSUM"],
])("the extended key '%.40s': %s", (key, code) => {
  expect(isValidMasterPubKey(key)).toBe(code);
});

/**
 * `subarray(1)` of this gives 19 bytes, one too few for a hash.
 */
const zeros = new Uint8Array(20);
const treasuryHash = hexToBytes("f5916158e3e2c4551c1796708db8367207ed13bb");

// The same hash gives a different address for each signature type, through its prefix. Type 3 with
// a short hash is wrong twice, and the type is reported first.
it.each([
  [newAddressPubKeyHash(zeros, MainNetParams, 0), "DsQxuVRvS4eaJ42dhQEsCXauMWjvopWgrVg"],
  [newAddressPubKeyHash(zeros, MainNetParams, 1), "DeY9byxPDLskFtAAvcpD11aCBNbgd9FLGRQ"],
  [newAddressPubKeyHash(zeros, MainNetParams, 2), "DSU1WShSa3TqyM9zKtEDSTp2aVTxKmffZzC"],
  [newAddressPubKeyHash(zeros, TestNetParams, 0), "TsR28UZRprhgQQhzWns2M6cAwchrNVvbYq2"],
  [newAddressPubKeyHash(zeros.subarray(1), MainNetParams, 3), { error: "unknown signature algorithm" }],
  [newAddressPubKeyHash(zeros.subarray(1), MainNetParams, 0), { error: "pkHash must be 20 bytes" }],
  [newAddressScriptHashFromHash(treasuryHash, MainNetParams), TreasuryAddress],
  [newAddressScriptHashFromHash(zeros.subarray(1), MainNetParams), "pkHash must be 20 bytes"],
  [checkEncode(zeros, [7, 63]), "DsQxuVRvS4eaJ42dhQEsCXauMWjvopWgrVg"],
])("builds the address of a hash (case %#)", (made, expected) => {
  expect(made).toEqual(expected);
});
