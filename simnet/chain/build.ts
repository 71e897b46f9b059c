/** Creates and serializes transactions and their scripts. */
import { createBase58check } from "@scure/base";
import {
  OP_CHECKSIG,
  OP_DATA_20,
  OP_DUP,
  OP_EQUAL,
  OP_EQUALVERIFY,
  OP_HASH160,
  OP_RETURN,
  OP_SSGEN,
  OP_SSRTX,
  OP_SSTX,
  OP_SSTXCHANGE,
} from "#app/constants/opcode.ts";
import { type ChainParams, DefaultRelayFeePerKb } from "#app/constants/tavrel.ts";
import { type DecodedInput, selializeNoWitnessEncode, type TransactionPrefix } from "#app/helpers/msgTx.ts";
import { writeVarInt } from "#app/helpers/varInt.ts";
import { blake256 } from "#app/helpers/walletCryptoModule.ts";

/** A transaction with the amount of each input; the inputs' scripts are empty until they are signed. */
export type Draft = Omit<TransactionPrefix, "inputs"> & {
  inputs: Required<Omit<DecodedInput, "index">>[];
};

export const draft = (inputs: Draft["inputs"], outputs: Draft["outputs"], expiry = 0): Draft => ({
  version: 1,
  inputs,
  outputs,
  lockTime: 0,
  expiry,
});

/** An input, which is unsigned by default. */
export const input = (
  spent: { hash: string; index: number; value: number; tree?: number; height?: number; blockIndex?: number },
  sigScript: Uint8Array = new Uint8Array(),
): Draft["inputs"][number] => ({
  prevTxId: spent.hash,
  outputIndex: spent.index,
  outputTree: spent.tree ?? 0,
  sequence: 0xffffffff,
  valueIn: spent.value,
  blockHeight: Math.max(0, spent.height ?? 0),
  blockIndex: spent.blockIndex ?? 0,
  sigScript,
});

export const output = (value: number, script: Uint8Array): Draft["outputs"][number] => ({ value, version: 0, script });

const WITNESS_SIZE = 16;

/** Serializes a transaction completely: prefix and witness. */
export const serialize = (transaction: Draft): Buffer => {
  const prefix = selializeNoWitnessEncode(transaction);
  // the upper half of the first word is the serialization type; 0 means prefix and witness
  prefix[2] = 0;
  const parts: Uint8Array[] = [prefix, writeVarInt(transaction.inputs.length)];
  for (const { valueIn, blockHeight, blockIndex, sigScript } of transaction.inputs) {
    const witness = Buffer.alloc(WITNESS_SIZE);
    witness.writeBigUInt64LE(BigInt(valueIn));
    witness.writeUInt32LE(blockHeight, 8);
    witness.writeUInt32LE(blockIndex, 12);
    parts.push(witness, writeVarInt(sigScript.length), sigScript);
  }
  return Buffer.concat(parts);
};

/** The lowest fee for which the network relays a transaction of this size. */
export const feeOf = (size: number, feePerKb = DefaultRelayFeePerKb): number => Math.ceil((size * feePerKb) / 1000);

// ---- Scripts

export const payToKey = (keyHash: Uint8Array): Uint8Array =>
  Uint8Array.of(OP_DUP, OP_HASH160, OP_DATA_20, ...keyHash, OP_EQUALVERIFY, OP_CHECKSIG);

const payToScript = (scriptHash: Uint8Array): Uint8Array =>
  Uint8Array.of(OP_HASH160, OP_DATA_20, ...scriptHash, OP_EQUAL);

const STAKE_TAGS = { ticket: OP_SSTX, vote: OP_SSGEN, revocation: OP_SSRTX, change: OP_SSTXCHANGE };

/** A standard payment script, marked as part of a ticket, a vote or a revocation. */
export const staked = (tag: keyof typeof STAKE_TAGS, script: Uint8Array): Uint8Array =>
  Uint8Array.of(STAKE_TAGS[tag], ...script);

export const note = (bytes: Uint8Array): Uint8Array => Uint8Array.of(OP_RETURN, bytes.length, ...bytes);

// The fee limits in a ticket's commitment: votes and revocations must not take a fee from the ticket.
const FEE_LIMITS = Uint8Array.of(0, 0);

/** The script of the output that determines the address to which a ticket's coins return. */
export const commitment = (keyHash: Uint8Array, atoms: number): Uint8Array => {
  const amount = Buffer.alloc(8);
  amount.writeBigUInt64LE(BigInt(atoms));
  return note(Uint8Array.of(...keyHash, ...amount, ...FEE_LIMITS));
};

/** The payment script in a ticket's commitment. */
export const returnScript = (commitmentScript: Uint8Array): Uint8Array => {
  const hash = commitmentScript.subarray(2, 22);
  return (commitmentScript[29] & 0x80) === 0 ? payToKey(hash) : payToScript(hash);
};

const coinText = createBase58check(blake256);

/** The script that pays to an address of the network. Throws for any other text. */
export const addressScript = (address: string, params: ChainParams): Uint8Array => {
  let bytes: Uint8Array;
  try {
    bytes = coinText.decode(address);
  } catch {
    throw new Error(`"${address}" is not an address`);
  }
  const isKind = ([first, second]: readonly [number, number]): boolean => bytes[0] === first && bytes[1] === second;
  if (bytes.length === 22 && isKind(params.PubKeyHashAddrID)) return payToKey(bytes.subarray(2));
  if (bytes.length === 22 && isKind(params.ScriptHashAddrID)) return payToScript(bytes.subarray(2));
  throw new Error(`"${address}" is not an address of this network`);
};
