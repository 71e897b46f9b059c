/**
 * Encodes the blocks of `GetTransactions`, the one message that is sent by the hundred thousand, several times faster
 * than the library: otherwise a benchmark of the application's history would measure this daemon. A test compares the
 * result with the library's.
 */

import { TYPES } from "./details.ts";
import type { WalletTransaction } from "./history.ts";
import type { Wallet } from "./wallet.ts";

const VARINT = 0;
const LENGTH_DELIMITED = 2;

/**
 * A nested message's length is written into this reserved space after its content; the variable-length integer may be
 * padded.
 */
const LENGTH_ROOM = 4;

class Writer {
  private readonly buffer: Buffer;
  private at = 0;

  constructor(size: number) {
    this.buffer = Buffer.allocUnsafe(size);
  }

  number(field: number, value: number): void {
    if (value === 0) return;
    this.buffer[this.at++] = (field << 3) | VARINT;
    this.varint(value);
  }

  bytes(field: number, value: Uint8Array): void {
    this.buffer[this.at++] = (field << 3) | LENGTH_DELIMITED;
    this.varint(value.length);
    this.buffer.set(value, this.at);
    this.at += value.length;
  }

  text(field: number, value: string): void {
    this.buffer[this.at++] = (field << 3) | LENGTH_DELIMITED;
    this.varint(value.length);
    this.at += this.buffer.write(value, this.at, "latin1");
  }

  /** Writes a hash from display order as bytes in wire order. */
  hash(field: number, value: string): void {
    const length = value.length / 2;
    this.buffer[this.at++] = (field << 3) | LENGTH_DELIMITED;
    this.buffer[this.at++] = length;
    this.buffer.write(value, this.at, "hex");
    this.buffer.subarray(this.at, this.at + length).reverse();
    this.at += length;
  }

  nested(field: number, write: () => void): void {
    this.buffer[this.at++] = (field << 3) | LENGTH_DELIMITED;
    const start = this.at + LENGTH_ROOM;
    this.at = start;
    write();
    let length = this.at - start;
    for (let i = start - LENGTH_ROOM; i < start - 1; i++, length >>>= 7) this.buffer[i] = (length & 0x7f) | 0x80;
    this.buffer[start - 1] = length;
  }

  finish(): Buffer {
    return this.buffer.subarray(0, this.at);
  }

  private varint(value: number): void {
    let rest = value;
    for (; rest >= 0x80; rest = Math.floor(rest / 0x80)) this.buffer[this.at++] = (rest % 0x80) | 0x80;
    this.buffer[this.at++] = rest;
  }
}

/** The maximum sizes of a transaction's message without its raw bytes, debits and credits, and of a debit or credit. */
const TRANSACTION_ROOM = 128;
const PART_ROOM = 128;

const room = ({ chain, debits, credits }: WalletTransaction): number =>
  TRANSACTION_ROOM + chain.raw.length + PART_ROOM * (debits.length + credits.length);

const writeTransaction = (writer: Writer, { chain, debits, credits, fee }: WalletTransaction): void => {
  writer.hash(1, chain.hash);
  writer.bytes(2, chain.raw);
  for (const { index, account, amount } of debits) {
    writer.nested(3, () => {
      writer.number(1, index);
      writer.number(2, account);
      writer.number(3, amount);
    });
  }
  for (const { index, owner, value, script } of credits) {
    writer.nested(4, () => {
      writer.number(1, index);
      writer.number(2, owner.account);
      writer.number(3, owner.branch);
      writer.number(4, value);
      writer.text(5, owner.address);
      writer.bytes(6, script);
    });
  }
  writer.number(5, fee);
  writer.number(6, chain.timestamp);
  writer.number(7, TYPES[chain.kind]);
};

/** Encodes a `GetTransactionsResponse` with the wallet's transactions of one block. */
export const encodeBlock = ({ network, history }: Wallet, height: number): Buffer => {
  const { hash, previousHash, timestamp } = network.chain.blocks[height];
  const transactions = history.at(height);
  const writer = new Writer(transactions.reduce((sum, transaction) => sum + room(transaction), TRANSACTION_ROOM));
  writer.nested(1, () => {
    writer.hash(1, hash);
    writer.number(2, height);
    writer.number(3, timestamp);
    for (const transaction of transactions) writer.nested(4, () => writeTransaction(writer, transaction));
    writer.number(5, 1);
    writer.hash(6, previousHash);
  });
  return writer.finish();
};
