/*
 * Checks how a wallet's transaction becomes the request that a Trezor signs, and how a previous
 * transaction becomes the proof of its amounts. A fake validation derives ownership, branch and
 * index from the text of an address, so a row of a table decides by its addresses alone whether a
 * key path, an address or an error comes out. The signing conversion asks this validation about
 * inputs and outputs, while the conversion of previous transactions doesn't take one.
 */
import { expect, it } from "vitest";
import { MainNetParams, TestNetParams } from "#app/constants/tavrel.ts";
import { addressPath, type ValidateAddress, walletTxToBtcjsTx, walletTxToRefTx } from "./trezor.ts";

/**
 * Added to an index below 2 ** 31, this gives the same number as setting the top bit, so H alone
 * is the hardened index 0.
 */
const H = 0x80000000;

/** In these tests, the wallet owns the addresses "own 3" and "change 4", and "odd" is invalid. */
const validateAddress: ValidateAddress = async (address) => {
  // An address that doesn't match leaves branch and index undefined: it is valid unless it is
  // "odd", but not the wallet's, and its index is NaN.
  const [, branch, index] = /^(own|change) (\d+)$/.exec(address) ?? [];
  return { isValid: address !== "odd", isMine: Boolean(branch), isInternal: branch === "change", index: Number(index) };
};

const input = (outpointAddress: string | undefined) => ({
  prevTxId: "aa",
  outputIndex: 1,
  outputTree: 0,
  sequence: 9,
  index: 0,
  amountIn: 30,
  outpoint: "aa:1",
  outpointAddress,
});
const output = (value: number, address?: string) => ({
  value,
  version: 0,
  script: Uint8Array.of(0x6a),
  index: 0,
  decodedScript: { address },
});

// A key path needs both the position of the change and an address of the wallet. In the last row
// -1 equals no position, so even the wallet's own "change 4" is sent as an address. The path in
// the first row ends in 1, 4: the internal branch and the index from the address.
it.each([
  { change: "the wallet's own", address: "change 4", changeIndex: 1, sent: { address_n: [44 + H, 1 + H, H, 1, 4] } },
  { change: "somebody else's", address: "stranger", changeIndex: 1, sent: { address: "stranger" } },
  { change: "none", address: "change 4", changeIndex: -1, sent: { address: "change 4" } },
])("sends a key path only for the wallet's own change: $change", async ({ address, changeIndex, sent }) => {
  const transaction = { inputs: [input("own 3")], outputs: [output(10, "payee"), output(15, address)] };
  expect(await walletTxToBtcjsTx(validateAddress, TestNetParams, transaction, changeIndex)).toEqual({
    inputs: [
      {
        prev_hash: "aa",
        prev_index: 1,
        amount: "30",
        sequence: 9,
        address_n: [44 + H, 1 + H, H, 0, 3],
        tavrel_tree: 0,
      },
    ],
    outputs: [
      { amount: "10", script_type: "PAYTOADDRESS", address: "payee" },
      { amount: "15", script_type: "PAYTOADDRESS", ...sent },
    ],
  });
});

// Each row has a single fault. Inputs and outputs are converted concurrently and the first
// rejection wins, so with two faults the message could depend on timing.
it.each([
  { spent: undefined, paid: "payee", error: "Outpoint aa:1 does not have addresses." },
  { spent: "stranger", paid: "payee", error: "Trezor only supports signing when all inputs are from the wallet." },
  { spent: "own 3", paid: undefined, error: "Output has different number of addresses than expected" },
  { spent: "own 3", paid: "odd", error: "Not a valid address: odd" },
])("rejects a transaction that the device can't check: $error", async ({ spent, paid, error }) => {
  const transaction = { inputs: [input(spent)], outputs: [output(10, paid)] };
  await expect(walletTxToBtcjsTx(validateAddress, MainNetParams, transaction, -1)).rejects.toThrow(error);
});

it("accepts a previous transaction with any outputs, since its coins could not be spent otherwise", () => {
  const previous = {
    hash: "bb",
    version: 1,
    serType: 0,
    numInputs: 0,
    inputs: [],
    numOutputs: 2,
    lockTime: 0,
    expiry: 5,
  };
  const outputs = [output(0), output(30, "own 3"), output(1, "odd")];
  // Unlike in the signing request, amounts stay numbers here. The output to "odd" must come
  // through, although the same address makes the signing conversion throw.
  expect(walletTxToRefTx({ ...previous, outputs })).toMatchObject({
    expiry: 5,
    bin_outputs: [{ amount: 0, script_pubkey: "6a" }, { amount: 30 }, { amount: 1 }],
  });
});

it("uses the coin type of the network", () => {
  expect(addressPath(0, 0, 0, MainNetParams.HDCoinType)).toEqual([44 + H, 42 + H, H, 0, 0]);
});
