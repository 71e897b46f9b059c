/**
 * The client for the coin's application on a Ledger. The vendor's own client does not support the coin; this one has
 * the same calls, so that it can be replaced in this file alone.
 */

import { create, fromBinary, type MessageInitShape, toBinary } from "@bufbuild/protobuf";
import { sha256 } from "@noble/hashes/sha2.js";
import { concatBytes } from "@noble/hashes/utils.js";
import { createBase58check } from "@scure/base";
import { rawToHex } from "#app/helpers/byteActions.ts";
import { required } from "#app/helpers/required.ts";
import { writeVarInt } from "#app/helpers/varInt.ts";
import { type Key, type Reply, ReplySchema, RequestSchema } from "#proto/gen/ledger_pb.ts";
import { COMMAND_CLASS, LAST, MORE, PIECE_SIZE, piecesOf, READ, WRITE } from "#proto/ledgerCommands.ts";

export type Transport = {
  /** Throws an error with the device's `statusCode` unless the answer reports success. */
  send: (commandClass: number, command: number, p1: number, p2: number, data?: Buffer) => Promise<Uint8Array>;
};

/** A transaction that an input spends. All integers are little-endian. */
export type LedgerPrevTx = {
  version: Uint8Array;
  inputs: {
    /** Hash in wire order and index of the spent output. */
    prevout: Uint8Array;
    script: Uint8Array;
    sequence: Uint8Array;
    tree: Uint8Array;
  }[];
  outputs: { amount: Uint8Array; version: Uint8Array; script: Uint8Array }[];
  locktime: Uint8Array;
  nExpiryHeight: Uint8Array;
};

export type LedgerSignArg = {
  inputs: [previous: LedgerPrevTx, outputIndex: number][];
  /** Key paths, one for each input. */
  associatedKeysets: string[];
  changePath: string | null;
  outputScriptHex: Uint8Array;
  lockTime: number;
  sigHashType: 1;
  segwit: false;
  expiryHeight: Uint8Array;
  useTrustedInputForSegwit: false;
  additionals: [coin: string];
};

const HARDENED = 0x80000000;

/** Parses a path such as 44'/42'/0'/1/5. */
const readPath = (path: string): number[] =>
  path.split("/").map((element) => Number.parseInt(element, 10) + (element.endsWith("'") ? HARDENED : 0));

const STATUS_SIZE = 2;

const ask = async (
  transport: Transport,
  kind: MessageInitShape<typeof RequestSchema>["kind"],
): Promise<Reply["kind"]> => {
  const pieces = piecesOf(toBinary(RequestSchema, create(RequestSchema, { kind })));
  const send = async (command: number, step = 0, data: Uint8Array = new Uint8Array()): Promise<Uint8Array> =>
    (await transport.send(COMMAND_CLASS, command, step, 0, Buffer.from(data))).slice(0, -STATUS_SIZE);
  for (const piece of pieces.slice(0, -1)) await send(WRITE, MORE, piece);
  let piece = await send(WRITE, LAST, pieces.at(-1));
  const reply = [piece];
  while (piece.length === PIECE_SIZE) {
    piece = await send(READ);
    reply.push(piece);
  }
  return fromBinary(ReplySchema, concatBytes(...reply)).kind;
};

const unexpected = (): Error => new Error("unexpected answer of the Ledger");

const getKey = async (transport: Transport, path: string): Promise<Key> => {
  const reply = await ask(transport, { case: "getKey", value: { path: readPath(path) } });
  if (reply.case !== "key") throw unexpected();
  return reply.value;
};

const WITHOUT_WITNESS = 1;

const serialize = ({ version, inputs, outputs, locktime, nExpiryHeight }: LedgerPrevTx): Uint8Array =>
  concatBytes(
    version.subarray(0, 2),
    Uint8Array.of(WITHOUT_WITNESS, 0),
    writeVarInt(inputs.length),
    ...inputs.flatMap(({ prevout, tree, sequence }) => [prevout, tree, sequence]),
    writeVarInt(outputs.length),
    ...outputs.flatMap(({ amount, version, script }) => [amount, version, writeVarInt(script.length), script]),
    locktime,
    nExpiryHeight,
  );

const readUint32 = (bytes: Uint8Array): number => new DataView(bytes.buffer, bytes.byteOffset).getUint32(0, true);

const keyText = createBase58check(sha256);

export class CoinClient {
  private readonly transport: Transport;

  constructor({ transport }: { transport: Transport; currency: string }) {
    this.transport = transport;
  }

  /** `verify` shows the address on the device. */
  async getWalletPublicKey(path: string, _options: { verify: false }): Promise<{ bitcoinAddress: string }> {
    return { bitcoinAddress: (await getKey(this.transport, path)).address };
  }

  /** The text ends in a SHA-256 checksum, not in that of the coin's own hash. */
  async getWalletXpub({ path, xpubVersion }: { path: string; xpubVersion: number }): Promise<string> {
    const key = await getKey(this.transport, path);
    const head = new DataView(new ArrayBuffer(13));
    head.setUint32(0, xpubVersion);
    head.setUint8(4, key.depth);
    head.setUint32(5, key.parentFingerprint);
    head.setUint32(9, key.index);
    return keyText.encode(concatBytes(new Uint8Array(head.buffer), key.chainCode, key.publicKey));
  }
}

/** Returns the signed transaction as hexadecimal text, once the user has confirmed it on the device. */
export const createTransaction = async (transport: Transport, argument: LedgerSignArg): Promise<string> => {
  const { inputs, associatedKeysets, changePath, outputScriptHex, lockTime, expiryHeight } = argument;
  // several inputs may spend the same transaction
  const previous = [...new Set(inputs.map(([transaction]) => transaction))];
  const reply = await ask(transport, {
    case: "signTransaction",
    value: {
      previousTransactions: previous.map(serialize),
      inputs: inputs.map(([transaction, outputIndex], i) => ({
        previous: previous.indexOf(transaction),
        outputIndex,
        path: readPath(required(associatedKeysets[i], "path of a spent coin")),
      })),
      outputs: outputScriptHex,
      changePath: changePath === null ? [] : readPath(changePath),
      lockTime,
      expiry: readUint32(expiryHeight),
    },
  });
  if (reply.case !== "signedTransaction") throw unexpected();
  return rawToHex(reply.value);
};
