/**
 * The coin's transaction serialization: a word with version and serialization type, then the prefix (inputs without
 * signatures, outputs, lock time, expiry) and the witness (per input its value, block position and signature script),
 * either or both. All integers are little-endian.
 *
 * `decodeRawTransaction` is called for every transaction of a wallet. To be fast, it only creates one record per input
 * and output: amounts are plain numbers, and scripts are views of the caller's bytes.
 */
import { putUint8, putUint16, putUint32, putUint64, rawHashToHex, strHashToRaw } from "./byteActions.ts";
import { hashTextAt } from "./hexText.ts";
import { VarIntSerializeSize, writeVarInt } from "./varInt.ts";
import { blake256 } from "./walletCryptoModule.ts";

const SERTYPE_NOWITNESS = 1;
const SERTYPE_ONLYWITNESS = 2;

/** Bytes of one input in the prefix: hash, output index, tree and sequence. */
const serializeSizePrefix = 32 + 4 + 1 + 4;

export type DecodedInput = {
  /** The previous transaction's hash in display order. */
  prevTxId: string;
  outputIndex: number;
  outputTree: number;
  sequence: number;
  index: number;
  /** In atoms. This and the next three fields are present only if the serialization has a witness for the input. */
  valueIn?: number;
  blockHeight?: number;
  blockIndex?: number;
  sigScript?: Uint8Array;
};

export type DecodedOutput = {
  /** In atoms. */
  value: number;
  /** The script version. */
  version: number;
  script: Uint8Array;
  index: number;
};

/** A witness without a prefix, which no daemon sends, is decoded to `version` and `serType` alone. */
export type DecodedTransaction = {
  version: number;
  serType: number;
  numInputs: number;
  inputs: DecodedInput[];
  numOutputs: number;
  outputs: DecodedOutput[];
  lockTime: number;
  expiry: number;
};

/** The fields of a transaction in the form without witness. */
export type TransactionPrefix = {
  version: number;
  inputs: Pick<DecodedInput, "prevTxId" | "outputIndex" | "outputTree" | "sequence">[];
  outputs: Pick<DecodedOutput, "value" | "version" | "script">[];
  lockTime: number;
  expiry: number;
};

type Cursor = { readonly bytes: Uint8Array; at: number };

/** Advances the cursor by `length` bytes and returns their start; throws if there are fewer bytes left. */
const skip = (cursor: Cursor, length: number): number => {
  const start = cursor.at;
  if (start + length > cursor.bytes.length) throw new RangeError(`transaction ends early: ${length} bytes at ${start}`);
  cursor.at = start + length;
  return start;
};

const uint32At = (bytes: Uint8Array, at: number): number =>
  (bytes[at] | (bytes[at + 1] << 8) | (bytes[at + 2] << 16) | (bytes[at + 3] << 24)) >>> 0;

const readUint16 = (cursor: Cursor): number => {
  const at = skip(cursor, 2);
  return cursor.bytes[at] | (cursor.bytes[at + 1] << 8);
};

const readUint32 = (cursor: Cursor): number => uint32At(cursor.bytes, skip(cursor, 4));

/** Exact up to 2^53, far above any amount of the coin. */
const readUint64 = (cursor: Cursor): number => {
  const at = skip(cursor, 8);
  return uint32At(cursor.bytes, at) + uint32At(cursor.bytes, at + 4) * 0x100000000;
};

const readVarInt = (cursor: Cursor): number => {
  const first = cursor.bytes[skip(cursor, 1)];
  if (first < 0xfd) return first;
  if (first === 0xfd) return readUint16(cursor);
  return first === 0xfe ? readUint32(cursor) : readUint64(cursor);
};

/** If the length exceeds the end, returns the remaining bytes; reading the next field then fails. */
const readScript = (cursor: Cursor): Uint8Array => {
  const length = readVarInt(cursor);
  const start = cursor.at;
  cursor.at = start + length;
  return cursor.bytes.subarray(start, cursor.at);
};

const readOutputs = (cursor: Cursor, count: number): DecodedOutput[] => {
  // The list grows while outputs are read: allocating it from the count would let a wrong count exhaust the memory.
  const outputs: DecodedOutput[] = [];
  for (let index = 0; index < count; index++) {
    outputs.push({ value: readUint64(cursor), version: readUint16(cursor), script: readScript(cursor), index });
  }
  return outputs;
};

/** Combines the inputs in the prefix, which begins at `start`, with their witnesses at the cursor. */
const readInputs = (cursor: Cursor, start: number, count: number, witnesses: number): DecodedInput[] => {
  const { bytes } = cursor;
  const inputs: DecodedInput[] = [];
  for (let index = 0; index < count; index++) {
    const at = start + index * serializeSizePrefix;
    const prevTxId = hashTextAt(bytes, at);
    const outputIndex = uint32At(bytes, at + 32);
    const outputTree = bytes[at + 36];
    const sequence = uint32At(bytes, at + 37);
    inputs.push(
      index < witnesses
        ? {
            prevTxId,
            outputIndex,
            outputTree,
            sequence,
            index,
            valueIn: readUint64(cursor),
            blockHeight: readUint32(cursor),
            blockIndex: readUint32(cursor),
            sigScript: readScript(cursor),
          }
        : { prevTxId, outputIndex, outputTree, sequence, index },
    );
  }
  return inputs;
};

/** Throws a RangeError when the transaction is truncated. Bytes after its end are ignored. */
export const decodeRawTransaction = (bytes: Uint8Array): DecodedTransaction => {
  // views of a Buffer are Buffers, which are slower to create
  const plain = new Uint8Array(bytes.buffer, bytes.byteOffset, bytes.length);
  const cursor: Cursor = { bytes: plain, at: 0 };
  const version = readUint16(cursor);
  const serType = readUint16(cursor);
  if (serType === SERTYPE_ONLYWITNESS) {
    if (readVarInt(cursor) > 0) throw new RangeError("transaction has witnesses without inputs");
    return { version, serType } as DecodedTransaction;
  }
  const numInputs = readVarInt(cursor);
  const inputsStart = skip(cursor, numInputs * serializeSizePrefix);
  const numOutputs = readVarInt(cursor);
  const outputs = readOutputs(cursor, numOutputs);
  const lockTime = readUint32(cursor);
  const expiry = readUint32(cursor);
  const witnesses = serType === SERTYPE_NOWITNESS ? 0 : readVarInt(cursor);
  if (witnesses > numInputs) throw new RangeError(`transaction has ${witnesses} witnesses for ${numInputs} inputs`);
  const inputs = readInputs(cursor, inputsStart, numInputs, witnesses);
  return { version, serType, numInputs, inputs, numOutputs, outputs, lockTime, expiry };
};

const serializeSize = ({ script }: { script: Uint8Array }): number =>
  8 + 2 + VarIntSerializeSize(script.length) + script.length;

/** The number of bytes that `selializeNoWitnessEncode` returns. */
export const calculateSerializeSize = ({ inputs, outputs }: Pick<TransactionPrefix, "inputs" | "outputs">): number =>
  12 +
  VarIntSerializeSize(inputs.length) +
  VarIntSerializeSize(outputs.length) +
  serializeSizePrefix * inputs.length +
  outputs.reduce((size, output) => size + serializeSize(output), 0);

/** Serializes only the prefix, without witness: the bytes from which a transaction's hash is calculated. */
export const selializeNoWitnessEncode = (tx: TransactionPrefix): Uint8Array<ArrayBuffer> => {
  const bytes = new Uint8Array(calculateSerializeSize(tx));
  let at = 0;
  const write = (field: Uint8Array): void => {
    bytes.set(field, at);
    at += field.length;
  };
  write(putUint16(tx.version));
  write(putUint16(SERTYPE_NOWITNESS));
  write(writeVarInt(tx.inputs.length));
  for (const input of tx.inputs) {
    const hash = strHashToRaw(input.prevTxId);
    if (hash.length !== 32) throw new RangeError(`not a transaction hash: ${input.prevTxId}`);
    write(hash);
    write(putUint32(input.outputIndex));
    write(putUint8(input.outputTree));
    write(putUint32(input.sequence));
  }
  write(writeVarInt(tx.outputs.length));
  for (const output of tx.outputs) {
    write(putUint64(output.value));
    write(putUint16(output.version));
    write(writeVarInt(output.script.length));
    write(output.script);
  }
  write(putUint32(tx.lockTime));
  write(putUint32(tx.expiry));
  return bytes;
};

/** A transaction's id: the hash of its prefix, in display order. */
export const transactionHash = (tx: TransactionPrefix): string => rawHashToHex(blake256(selializeNoWitnessEncode(tx)));
