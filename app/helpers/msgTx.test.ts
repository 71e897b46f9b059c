/*
 * Checks decoding, serializing and size calculation of transactions against bytes written out by
 * hand. The fragments below are combined into whole transactions, prefixes and faulty variants,
 * with spaces between fields that `bytes` removes. Each test puts the version and serialization
 * type in front, and the type decides which parts the decoder reads.
 */
import { expect, it } from "vitest";
import { hexToBytes, rawToHex } from "./byteActions.ts";
import { calculateSerializeSize, decodeRawTransaction, selializeNoWitnessEncode } from "./msgTx.ts";
import { VarIntSerializeSize, writeVarInt } from "./varInt.ts";

/**
 * The bytes count up from 00 to 1f, so the reversal to display order is visible in `prevTxId`.
 */
const hash = Array.from({ length: 32 }, (_, i) => i.toString(16).padStart(2, "0")).join("");
const input = `${hash}07000000 01 feffffff`;
const output = "0040075af0750700 0000 03 6a0102";
const inputs = `01 ${input}`;
const outputs = `02 ${output} 0500000001000000 0100 00`;
const tail = "0a000000 0b000000";
const prefix = `${inputs} ${outputs} ${tail}`;
/**
 * One witness: value, block height 16, block index 3, and a signature script of two bytes.
 */
const witness = "01 00e1f50500000000 10000000 03000000 02 5152";
const bytes = (text: string) => hexToBytes(text.replaceAll(" ", ""));

it("decodes a whole transaction", () => {
  expect(decodeRawTransaction(bytes(`0100 0000 ${prefix} ${witness}`))).toEqual({
    version: 1,
    serType: 0,
    numInputs: 1,
    inputs: [
      {
        prevTxId: "1f1e1d1c1b1a191817161514131211100f0e0d0c0b0a09080706050403020100",
        outputIndex: 7,
        outputTree: 1,
        sequence: 0xfffffffe,
        index: 0,
        valueIn: 100_000_000,
        blockHeight: 16,
        blockIndex: 3,
        sigScript: bytes("5152"),
      },
    ],
    numOutputs: 2,
    outputs: [
      { value: 2_100_000_000_000_000, version: 0, script: bytes("6a0102"), index: 0 },
      { value: 2 ** 32 + 5, version: 1, script: bytes(""), index: 1 },
    ],
    lockTime: 10,
    expiry: 11,
  });
});

it("decodes a prefix without witness, whatever follows it", () => {
  const tx = decodeRawTransaction(bytes(`0100 0100 ${prefix} 0102030405`));
  expect(tx).toMatchObject({ version: 1, serType: 1, lockTime: 10, expiry: 11 });
  // Comparing the keys shows that the witness fields are absent, not merely undefined.
  expect(Object.keys(tx.inputs[0])).toEqual(["prevTxId", "outputIndex", "outputTree", "sequence", "index"]);
});

it("treats an unknown serialization type as a whole transaction", () => {
  // Only types 1 and 2 are handled separately; 3 is read like 0, with prefix and witness.
  expect(decodeRawTransaction(bytes(`0100 0300 ${prefix} ${witness}`)).inputs[0].valueIn).toBe(100_000_000);
});

it("decodes a witness without a prefix only when it is empty", () => {
  expect(decodeRawTransaction(bytes("0100 0200 00"))).toEqual({ version: 1, serType: 2 });
  expect(() => decodeRawTransaction(bytes(`0100 0200 ${witness}`))).toThrow(RangeError);
});

it("accepts a count that is encoded longer than necessary", () => {
  // The prefixes fd, fe and ff announce a count of 2, 4 or 8 bytes; all three encode 1 here.
  for (const count of ["fd0100", "fe01000000", "ff0100000000000000"]) {
    const tx = decodeRawTransaction(bytes(`0100 0100 ${count} ${input} ${outputs} ${tail}`));
    expect(tx).toMatchObject({ numInputs: 1, numOutputs: 2, expiry: 11 });
  }
});

it("keeps inputs without a witness unchanged, and rejects a witness without an input", () => {
  expect(decodeRawTransaction(bytes(`0100 0000 ${prefix} 00`)).inputs[0]).not.toHaveProperty("valueIn");
  // Without the leading "01 " this is a single witness entry, which can be repeated behind a count
  // of 2.
  const second = witness.slice(3);
  expect(() => decodeRawTransaction(bytes(`0100 0000 ${prefix} 02 ${second} ${second}`))).toThrow(RangeError);
});

it("rejects a transaction that is truncated anywhere except in its last signature script", () => {
  const whole = bytes(`0100 0000 ${prefix} ${witness}`);
  // The last two bytes are the signature script. Without them its length byte is still there, and
  // `readScript` returns what remains, so only shorter lengths must throw.
  for (let length = 0; length < whole.length - 2; length++) {
    expect(() => decodeRawTransaction(whole.subarray(0, length)), `${length} bytes`).toThrow(RangeError);
  }
  expect(decodeRawTransaction(whole.subarray(0, -1)).inputs[0].sigScript).toEqual(bytes("51"));
});

it("serializes the decoded prefix again, without witness", () => {
  const tx = decodeRawTransaction(bytes(`0100 0000 ${prefix} ${witness}`));
  // The type changes from 0 to 1, because the serializer writes its own type and not the `serType`
  // of the decoded transaction.
  expect(rawToHex(selializeNoWitnessEncode(tx))).toBe(rawToHex(bytes(`0100 0100 ${prefix}`)));
});

it("rejects an invalid hash when serializing", () => {
  const tx = decodeRawTransaction(bytes(`0100 0100 ${prefix}`));
  tx.inputs[0].prevTxId = "ab";
  expect(() => selializeNoWitnessEncode(tx)).toThrow("not a transaction hash: ab");
});

it("calculates the size of a payment with one input and two outputs", () => {
  const script = new Uint8Array(25);
  const spent = { prevTxId: "", outputIndex: 0, outputTree: 0, sequence: 0 };
  const paid = { value: 1, version: 0, script };
  // 12 fixed bytes, 1 for each of the two counts, 41 for the input and 2 × 36 for the outputs make
  // 127. An output has 8 + 2 + 1 + 25 bytes.
  expect(calculateSerializeSize({ inputs: [spent], outputs: [paid, paid] })).toBe(127);
});

// The values lie on both sides of each change of form: up to 0xfc one byte is enough, then 3, 5
// and 9 bytes are needed.
it.each([
  [0xfc, "fc"],
  [0xfd, "fdfd00"],
  [0xffff, "fdffff"],
  [0x10000, "fe00000100"],
  [2 ** 32 - 1, "feffffffff"],
  [2 ** 32, "ff0000000001000000"],
])("encodes the count %d in its shortest form", (value, hex) => {
  expect(rawToHex(writeVarInt(value))).toBe(hex);
  expect(VarIntSerializeSize(value)).toBe(hex.length / 2);
});
