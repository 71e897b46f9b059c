/** The wallet's transactions, outputs and tickets, read from the chain up to the wallet's height. */
import { OP_DUP, OP_SSTXCHANGE } from "#app/constants/opcode.ts";
import type { ChainParams } from "#app/constants/tavrel.ts";
import { decodeRawTransaction } from "#app/helpers/msgTx.ts";
import type { Chain, ChainTransaction } from "#simnet/chain/chain.ts";
import { votingHeight } from "#simnet/chain/economy.ts";
import { isMature } from "#simnet/chain/miner.ts";
import { outpoint } from "#simnet/chain/transactions.ts";
import type { Owner } from "./addressBook.ts";
import { hashKey } from "./addressBook.ts";

export type Debit = { index: number; account: number; amount: number };

export type OwnOutput = {
  transaction: ChainTransaction;
  index: number;
  value: number;
  script: Uint8Array;
  owner: Owner;
};

export type WalletTransaction = {
  chain: ChainTransaction;
  debits: Debit[];
  credits: OwnOutput[];
  /** 0 when others paid part of it. */
  fee: number;
  /** The height of its block, once the wallet has read that block. */
  listed?: number;
};

export type TicketStatus = "unmined" | "immature" | "live" | "voted" | "missed" | "expired" | "revoked";

/** The hash of the key to which a script pays, whether or not the script is marked as part of a ticket. */
export const payeeOf = (script: Uint8Array): string | undefined => {
  const start = script.length === 26 ? 1 : 0;
  return script.length - start === 25 && script[start] === OP_DUP
    ? hashKey(script.subarray(start + 3, start + 23))
    : undefined;
};

export class History {
  /** In block order, followed by the unmined ones. */
  readonly transactions = new Map<string, WalletTransaction>();
  readonly unspent = new Set<OwnOutput>();
  private readonly chain: Chain;
  private readonly params: ChainParams;
  private readonly find: (keyHash: string) => Owner | undefined;
  private readonly byHeight = new Map<number, WalletTransaction[]>();

  /** `find` returns the owner of a key's hash, and marks the address as used. */
  constructor(chain: Chain, params: ChainParams, find: (keyHash: string) => Owner | undefined) {
    this.chain = chain;
    this.params = params;
    this.find = find;
  }

  at(height: number): readonly WalletTransaction[] {
    return this.byHeight.get(height) ?? [];
  }

  unmined(): WalletTransaction[] {
    return [...this.chain.unmined.keys()].flatMap((hash) => this.transactions.get(hash) ?? []);
  }

  output(hash: string, index: number): OwnOutput | undefined {
    return this.transactions.get(hash)?.credits.find((credit) => credit.index === index);
  }

  /** Adds a transaction if it concerns the wallet, or moves an unmined one to its block. */
  add(transaction: ChainTransaction): WalletTransaction | undefined {
    const known = this.transactions.get(transaction.hash) ?? this.read(transaction);
    if (!known) return undefined;
    if (transaction.height >= 0 && known.listed !== transaction.height) {
      known.listed = transaction.height;
      const block = this.byHeight.get(transaction.height);
      if (block) block.push(known);
      else this.byHeight.set(transaction.height, [known]);
    }
    return known;
  }

  /** The transactions of a removed block become unmined again, or are removed. */
  detach(height: number): void {
    for (const transaction of this.at(height)) {
      transaction.listed = undefined;
      if (!this.chain.transactions.has(transaction.chain.hash)) this.remove(transaction.chain.hash);
    }
    this.byHeight.delete(height);
  }

  remove(hash: string): void {
    const transaction = this.transactions.get(hash);
    if (!transaction) return;
    this.transactions.delete(hash);
    for (const credit of transaction.credits) this.unspent.delete(credit);
    const { inputs } = decodeRawTransaction(transaction.chain.raw);
    for (const { prevTxId, outputIndex } of inputs) {
      const output = this.output(prevTxId, outputIndex);
      if (output) this.unspent.add(output);
    }
  }

  private read(transaction: ChainTransaction): WalletTransaction | undefined {
    const { hash } = transaction;
    const { inputs, outputs } = decodeRawTransaction(transaction.raw);
    const debits: Debit[] = [];
    for (const { prevTxId, outputIndex, index } of inputs) {
      const spent = this.output(prevTxId, outputIndex);
      if (!spent) continue;
      debits.push({ index, account: spent.owner.account, amount: spent.value });
      this.unspent.delete(spent);
    }
    const credits: OwnOutput[] = [];
    for (const { script, value, index } of outputs) {
      const payee = payeeOf(script);
      const owner = payee === undefined ? undefined : this.find(payee);
      if (owner) credits.push({ transaction, index, value, script, owner });
    }
    if (debits.length === 0 && credits.length === 0) return undefined;
    for (const credit of credits) this.unspent.add(credit);
    const paidAll = debits.length === inputs.length;
    const sum = (amounts: readonly number[]): number => amounts.reduce((total, amount) => total + amount, 0);
    const fee = paidAll ? sum(debits.map(({ amount }) => amount)) - sum(outputs.map(({ value }) => value)) : 0;
    const known = { chain: transaction, debits, credits, fee };
    this.transactions.set(hash, known);
    return known;
  }

  // ---- Outputs

  confirmations({ height }: ChainTransaction, tip: number): number {
    return height < 0 ? 0 : tip - height + 1;
  }

  isTicketOutput({ transaction, index }: OwnOutput): boolean {
    return transaction.kind === "ticket" && index === 0;
  }

  /** Whether the next block may spend the output. */
  isMature({ transaction, script }: OwnOutput, tip: number): boolean {
    return isMature(transaction, script, tip + 1, this.params);
  }

  isTicketChange({ script }: OwnOutput): boolean {
    return script[0] === OP_SSTXCHANGE;
  }

  // ---- Tickets

  /** The vote or revocation that spent a ticket. */
  spenderOf(ticket: string): ChainTransaction | undefined {
    const spender = this.chain.spenders.get(outpoint(ticket, 0));
    return spender && this.transactions.has(spender.hash) ? spender : undefined;
  }

  ticketStatus({ hash, height }: ChainTransaction, tip: number): TicketStatus {
    const { TicketMaturity, TicketExpiry } = this.params;
    const spender = this.spenderOf(hash);
    if (spender) return spender.kind === "vote" ? "voted" : "revoked";
    if (height < 0) return "unmined";
    if (tip - height < TicketMaturity) return "immature";
    if (tip - height >= TicketMaturity + TicketExpiry) return "expired";
    return this.chain.missing.has(hash) && tip >= votingHeight(hash, height, this.params) ? "missed" : "live";
  }
}
