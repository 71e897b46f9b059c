/**
 * Passes random external input to the codec: it must return or throw one of its own errors, with time and memory
 * limited by the input's length.
 */
import fc from "fast-check";
import { expect, it } from "vitest";
import { MainNetParams } from "#app/constants/tavrel.ts";
import { isValidAddress, isValidMasterPubKey } from "./addresses.ts";
import { hexToBytes, rawHashToHex, rawToHex, strHashToRaw } from "./byteActions.ts";
import {
  calculateSerializeSize,
  decodeRawTransaction,
  selializeNoWitnessEncode,
  type TransactionPrefix,
} from "./msgTx.ts";
import { extractPkScriptAddrs } from "./scripts.ts";
import { addrFromSStxPkScrCommitment, decodeVoteScript } from "./tickets.ts";
import { isMixTx } from "./transactions.ts";
import { writeVarInt } from "./varInt.ts";

const uint32 = fc.integer({ min: 0, max: 0xffffffff });
const uint16 = fc.integer({ min: 0, max: 0xffff });
/**
 * Both conversions in the codec meet here: 32 random bytes become the 64 hex digits of a
 * transaction id.
 */
const hash = fc.uint8Array({ minLength: 32, maxLength: 32 }).map(rawToHex);

/**
 * Each number stays within the width of its field, because a larger one could not survive the
 * round trip. Values end at 2^53 - 1, the largest integer up to which a JavaScript number is
 * exact.
 */
const transactions: fc.Arbitrary<TransactionPrefix> = fc.record({
  version: uint16,
  inputs: fc.array(
    fc.record({
      prevTxId: hash,
      outputIndex: uint32,
      outputTree: fc.integer({ min: 0, max: 255 }),
      sequence: uint32,
    }),
  ),
  outputs: fc.array(fc.record({ value: fc.maxSafeNat(), version: uint16, script: fc.uint8Array({ maxLength: 600 }) })),
  lockTime: uint32,
  expiry: uint32,
});

/** A whole transaction in which one count or length may be wrong and the end may be missing. */
const damaged = fc
  .record({
    transaction: transactions,
    serType: fc.integer({ min: 0, max: 3 }),
    sigScripts: fc.array(fc.uint8Array({ maxLength: 110 }), { maxLength: 12 }),
    lie: fc.option(fc.constantFrom("00", "fd0300", "fe00000080", "feffffffff", "ffffffffffffffffff")),
    place: fc.nat(),
    missing: fc.oneof(fc.constant(0), fc.nat({ max: 60 })),
  })
  .map(({ transaction: { inputs, outputs }, serType, sigScripts, lie, place, missing }) => {
    // Both helpers return separate pieces, not joined bytes, so that a count or length remains a
    // field of its own and can be replaced later.
    const counted = (items: readonly Uint8Array[]) => [writeVarInt(items.length), ...items];
    const sized = (head: number, script: Uint8Array) => [new Uint8Array(head), writeVarInt(script.length), script];
    const fields = [
      Uint8Array.of(1, 0, serType, 0),
      ...counted(inputs.map(({ prevTxId }) => hexToBytes(prevTxId.padEnd(82, "0")))),
      writeVarInt(outputs.length),
      ...outputs.flatMap(({ script }) => sized(10, script)),
      new Uint8Array(8),
      writeVarInt(sigScripts.length),
      ...sigScripts.flatMap((script) => sized(16, script)),
    ];
    // a single byte or a marker byte first: a count or length, or a plausible script
    const counts = fields.flatMap((field, at) => (field.length === 1 || field[0] === 0xfd ? [at] : []));
    // The remainder turns any number into a valid position: with 3 candidates, a place of 7 picks
    // the second. The replacement can be longer than the field, for example 9 bytes for 1, and
    // then shifts everything after it.
    if (lie) fields[counts[place % counts.length]] = hexToBytes(lie);
    const bytes = Buffer.concat(fields);
    // A negative end would count from the back: of 40 bytes with 60 missing, 20 would be left
    // instead of none.
    return bytes.subarray(0, Math.max(0, bytes.length - missing));
  });

it("decodes every transaction that it has encoded", () => {
  fc.assert(
    fc.property(transactions, (transaction) => {
      // The second comparison also covers what the first ignores, such as additional fields of the
      // decoded object.
      const written = selializeNoWitnessEncode(transaction);
      const read = decodeRawTransaction(written);
      expect(read).toMatchObject(transaction);
      expect(selializeNoWitnessEncode(read)).toEqual(written);
    }),
  );
});

it("for any other bytes, throws its own error or returns no more records than there are bytes for", () => {
  // Purely random bytes mostly fail early, while damaged transactions get as far as the scripts
  // and witnesses.
  fc.assert(
    fc.property(fc.oneof(damaged, fc.uint8Array({ maxLength: 300 })), (bytes) => {
      let read: ReturnType<typeof decodeRawTransaction>;
      try {
        read = decodeRawTransaction(bytes);
      } catch (error) {
        // the message matters: the engine also throws a RangeError for a list or buffer that is too long
        expect(String(error)).toMatch(/^RangeError: transaction (ends early|has \d*)/);
        return;
      }
      const { inputs = [], outputs = [] } = read;
      // A witness takes 16 fixed bytes and at least one for the script's length, so 17 never
      // overstates it. A script of 110 bytes adds 127.
      const witnesses = inputs.reduce((sum, { sigScript }) => sum + (sigScript ? 17 + sigScript.length : 0), 0);
      // A prefix without inputs and outputs already counts 4 + 1 + 1 + 8 = 14 bytes, even if fewer
      // were read. Any list longer than the input could fill breaks this limit.
      expect(calculateSerializeSize({ inputs, outputs }) + witnesses).toBeLessThanOrEqual(Math.max(14, bytes.length));
      expect(isMixTx(read).isMix).toBeTypeOf("boolean");
    }),
    { numRuns: 2000 },
  );
});

it("classifies any script or returns a readable error", () => {
  // Evenly spread bytes would seldom form a push or the start of a known script, so about half of
  // them come from this list.
  const opcodes = fc.constantFrom(0x14, 0x4c, 0x4d, 0x4e, 0x6a, 0x76, 0x88, 0xa9, 0xac, 0xba, 0xff);
  const scripts = fc.array(fc.oneof(opcodes, fc.integer({ min: 0, max: 255 })), { maxLength: 200 });
  fc.assert(
    fc.property(scripts, (bytes) => {
      const script = Uint8Array.from(bytes);
      const { error, asm = "" } = extractPkScriptAddrs(0, script, MainNetParams);
      // The count may be negative, since the four-byte length of a push is decoded as a signed
      // number.
      if (error !== undefined)
        expect(error).toMatch(/^opcode OP_\w+ (requires|pushes) -?\d+ bytes, but script only has/);
      // the longest opcode name and a blank for each byte
      expect(asm.length).toBeLessThanOrEqual(23 * script.length);
      expect(decodeVoteScript("mainnet", script.subarray(0, 8))).toSatisfy((vote) => vote === null || vote.version > 3);
      const { address, error: refusal } = addrFromSStxPkScrCommitment(script, MainNetParams);
      // Works in both directions: a missing address must have exactly this reason, and with an
      // address there must be no such refusal.
      expect(address === undefined).toBe(refusal === "pkScript must be 32 bytes");
    }),
    { numRuns: 1000 },
  );
});

it("accepts a text as an address or key only with a valid checksum", () => {
  const { TreasuryAddress } = MainNetParams;
  const texts = fc.oneof(
    fc.string({ unit: "binary", maxLength: 60 }),
    fc
      .tuple(fc.nat({ max: 34 }), fc.string({ minLength: 1, maxLength: 1 }))
      .map(([at, character]) => TreasuryAddress.slice(0, at) + character + TreasuryAddress.slice(at + 1)),
  );
  fc.assert(
    fc.property(texts, fc.constantFrom("mainnet", "testnet", "other"), (text, network) => {
      // The replaced character can be the same as before. That text is the valid address itself,
      // so the run is skipped.
      fc.pre(text !== TreasuryAddress);
      expect(isValidAddress(text, network)).toMatch(/^ERR_INVALID_ADDR_/);
      expect(isValidMasterPubKey(text)).toMatch(/^ERR_INVALID_MASTER/);
    }),
    { numRuns: 1000 },
  );
});

it("converts bytes of any length to text and back", () => {
  // By default, fast-check prefers short arrays whatever the maximum is. The size "max" makes it
  // use the whole range.
  fc.assert(
    fc.property(fc.uint8Array({ maxLength: 10_000, size: "max" }), (bytes) => {
      const hex = Buffer.from(bytes).toString("hex");
      expect(rawToHex(bytes)).toBe(hex);
      // Compares the contents alone, so it doesn't matter whether a function returns a Buffer or a
      // plain Uint8Array.
      expect(Buffer.compare(hexToBytes(hex.toUpperCase()), bytes)).toBe(0);
      expect(Buffer.compare(strHashToRaw(rawHashToHex(bytes)), bytes)).toBe(0);
    }),
  );
});
