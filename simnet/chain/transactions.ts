/**
 * Reads only the inputs and the kind of a transaction, without decoding the rest, because the chain needs them for
 * every transaction.
 */
import { OP_SSRTX, OP_SSTX } from "#app/constants/opcode.ts";
import { rawHashToHex } from "#app/helpers/byteActions.ts";

export type TransactionKind = "regular" | "ticket" | "vote" | "revocation" | "coinbase";

/** An output, identified by its transaction's hash and its index. */
export type Outpoint = `${string}:${number}`;

export const outpoint = (hash: string, index: number): Outpoint => `${hash}:${index}`;

/** The hash in the single input of a coinbase and in the first input of a vote, which create coins. */
export const NO_HASH = "0".repeat(64);

const INPUT_SIZE = 41;

/** Returns the spent outputs and the transaction's kind. `decodeRawTransaction` describes the format. */
export const readSpends = (raw: Buffer): { spends: Outpoint[]; kind: TransactionKind } => {
  // counts of 253 and above take three bytes; a transaction here never has more than 65535 inputs
  const inputs = raw[4] < 0xfd ? raw[4] : raw.readUInt16LE(5);
  let at = raw[4] < 0xfd ? 5 : 7;
  const spends: Outpoint[] = [];
  let creates = false;
  for (let i = 0; i < inputs; i++, at += INPUT_SIZE) {
    const hash = rawHashToHex(raw.subarray(at, at + 32));
    if (hash === NO_HASH) creates = true;
    else spends.push(outpoint(hash, raw.readUInt32LE(at + 32)));
  }
  if (creates) return { spends, kind: inputs === 1 ? "coinbase" : "vote" };
  // the first output's script begins after the output count (1 or 3 bytes), a value of 8 bytes, a version of 2 and a
  // length of 1
  const tag = raw[at + (raw[at] < 0xfd ? 1 : 3) + 11];
  return { spends, kind: tag === OP_SSTX ? "ticket" : tag === OP_SSRTX ? "revocation" : "regular" };
};
