/** What the chain must know of a transaction, read without decoding the rest: it does this for every one it holds. */
import { OP_SSRTX, OP_SSTX } from "#app/constants/opcode.ts";
import { rawHashToHex } from "#app/helpers/byteActions.ts";

export type TransactionKind = "regular" | "ticket" | "vote" | "revocation" | "coinbase";

/** An output by its transaction's hash and its index. */
export type Outpoint = `${string}:${number}`;

export const outpoint = (hash: string, index: number): Outpoint => `${hash}:${index}`;

/** The hash in the one input of a coinbase and in the first of a vote: they create coins. */
export const NO_HASH = "0".repeat(64);

const INPUT_SIZE = 41;

/** The outputs that it spends, and its kind. The wire format is that of `decodeRawTransaction`. */
export const skim = (raw: Buffer): { spends: Outpoint[]; kind: TransactionKind } => {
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
  // past the output count, a value of 8 bytes, a version of 2 and a short script's length stands the script
  const tag = raw[at + (raw[at] < 0xfd ? 1 : 3) + 11];
  return { spends, kind: tag === OP_SSTX ? "ticket" : tag === OP_SSRTX ? "revocation" : "regular" };
};
