/**
 * The leader's work: validates transactions, mines blocks, selects tickets to vote and sends coins from the faucet. Its
 * public methods are the requests that every program may send; arguments and results are JSON.
 */
import { randomBytes } from "node:crypto";
import { concatBytes } from "@noble/hashes/utils.js";
import { type ChainParams, RedeemP2PKHSigScriptSize, UNIT_DIVISOR } from "#app/constants/tavrel.ts";
import { hexToBytes, putUint16, putUint32, rawHashToHex, strHashToRaw } from "#app/helpers/byteActions.ts";
import type { DecodedTransaction } from "#app/helpers/msgTx.ts";
import { decodeRawTransaction, transactionHash } from "#app/helpers/msgTx.ts";
import { blake256 } from "#app/helpers/walletCryptoModule.ts";
import type { Draft } from "./build.ts";
import { draft, feeOf, input, note, output, payToKey, returnScript, serialize, staked } from "./build.ts";
import type { Block, Chain, ChainTransaction, Entry, Order, RecordedCall, Settings, VspTicket } from "./chain.ts";
import { BLOCK_REWARD, VOTE_REWARD, voteVersion, votingHeight } from "./economy.ts";
import { Faucet } from "./faucet.ts";
import { transactionGenerator } from "./fill.ts";
import { isSignedBy, signatureHashes, signInput } from "./keys.ts";
import { NO_HASH, outpoint } from "./transactions.ts";

/** The initial blocks: enough for a wallet to synchronise, and for two ticket prices. */
const FIRST_BLOCKS = 200;

const NO_INDEX = 0xffffffff;
const EMPTY = new Uint8Array();

/** The vote bits of a ticket without choices: approves the previous block and abstains on all agendas. */
const DEFAULT_VOTE_BITS = 1;

/**
 * The signature in votes of tickets whose key is unknown here, such as those of generated histories: votes are not
 * validated.
 */
const unknownSignature = new Uint8Array(107).fill(0x30);

/** An output script, as hexadecimal text, and the amount that it receives. */
export type Payment = { script: string; atoms: number };

/** Without `before` the note must not exist; without `after` it is removed. */
export type NoteChange = { key: string; before?: string; after?: string };

export type Filling = {
  /** As hexadecimal text. */
  seed: string;
  transactions: number;
  days?: number;
  perBlock?: number;
  /** One in this many transactions buys a ticket, if the wallet has a large enough coin. */
  ticketEvery?: number;
};

export class Miner {
  private readonly chain: Chain;
  private readonly params: ChainParams;
  private readonly write: (entries: readonly Entry[]) => void;
  private readonly faucet: Faucet;
  private timer?: NodeJS.Timeout;

  constructor(chain: Chain, params: ChainParams, write: (entries: readonly Entry[]) => void) {
    this.chain = chain;
    this.params = params;
    this.write = write;
    this.faucet = new Faucet(chain);
  }

  start(): void {
    if (this.chain.blocks.length > 0 && !this.faucet.ownsChain()) this.write([{ type: "restart" }]);
    if (this.chain.blocks.length === 0) this.begin(FIRST_BLOCKS * this.params.TargetTimePerBlock);
    this.setTimer();
  }

  stop(): void {
    clearTimeout(this.timer);
  }

  // ---- Requests

  /** Accepts a transaction and returns its hash; a known one is accepted again. */
  publish(raw: string): string {
    const bytes = Buffer.from(hexToBytes(raw));
    const transaction = decodeRawTransaction(bytes);
    const hash = transactionHash(transaction);
    if (this.chain.transactions.has(hash)) return hash;
    this.judge(transaction, bytes.length);
    this.take(hash, bytes);
    return hash;
  }

  /** Removes an unmined transaction and those that spend it. */
  drop(hash: string): void {
    const transaction = this.chain.unmined.get(hash);
    if (!transaction) return;
    const { numOutputs } = decodeRawTransaction(transaction.raw);
    for (let index = 0; index < numOutputs; index++) {
      const spender = this.chain.spenders.get(outpoint(hash, index));
      if (spender) this.drop(spender.hash);
    }
    this.write([{ type: "drop", hash }]);
  }

  /**
   * Mines blocks with all unmined transactions; the rewards are paid to the script if there is one. Returns the new
   * height.
   */
  mine(count = 1, rewardScript?: string): number {
    for (let i = 0; i < count; i++) this.makeBlock(rewardScript);
    this.setTimer();
    return this.chain.tip.height;
  }

  /** Removes the newest blocks. Their transactions wait for the next block. */
  detach(count = 1): number {
    for (let i = 0; i < count && this.chain.blocks.length > 2; i++) this.write([{ type: "detach" }]);
    return this.chain.tip.height;
  }

  /** Sends coins from the faucet in one transaction. Returns its hash. */
  pay(payments: readonly Payment[]): string {
    const outputs = payments.map(({ script, atoms }) => output(atoms, hexToBytes(script)));
    const total = payments.reduce((sum, { atoms }) => sum + atoms, 0);
    const { input, key } = this.faucet.take(total + UNIT_DIVISOR);
    const change = output(0, key.script);
    const payment = draft([input], [...outputs, change]);
    change.value = input.valueIn - total - feeOf(serialize(payment).length + RedeemP2PKHSigScriptSize);
    input.sigScript = signInput(signatureHashes(payment)(0, key.script), key.privateKey);
    const hash = transactionHash(payment);
    this.take(hash, serialize(payment));
    return hash;
  }

  /**
   * Generates a history for a seed. On an unused network it covers the given number of days; otherwise all transactions
   * happen now.
   */
  fill({ seed, transactions, days = 0, perBlock = 10, ticketEvery = 50 }: Filling): number {
    const isUnused = this.chain.blocks.length === FIRST_BLOCKS && this.chain.unmined.size === 0;
    if (days > 0 && isUnused) {
      this.write([{ type: "restart" }]);
      this.begin(days * 24 * 3600);
    }
    const generate = transactionGenerator(hexToBytes(seed), this.params, this.faucet, ticketEvery);
    const start = this.chain.tip.timestamp;
    const span = now() - start;
    for (let made = 0; made < transactions; made += perBlock) {
      const count = Math.min(perBlock, transactions - made);
      const invented = generate(count, this.chain.tip.height + 1);
      this.makeBlock(undefined, invented, start + Math.floor((span * (made + count)) / transactions));
    }
    return this.chain.tip.height;
  }

  /** Registers a ticket with its VSP, or updates it. */
  putVspTicket(ticket: VspTicket): void {
    this.write([{ type: "vsp", ticket: { ...this.chain.vspTickets.get(ticket.ticket), ...ticket } }]);
  }

  /**
   * Changes several notes at once. Returns false and changes none if another program has changed one of them meanwhile.
   */
  changeNotes(changes: readonly NoteChange[]): boolean {
    const { notes } = this.chain;
    if (changes.some(({ key, before }) => notes.get(key) !== before)) return false;
    this.write([{ type: "notes", notes: changes.map(({ key, after }) => [key, after ?? null]) }]);
    return true;
  }

  /** Makes a ticket miss its vote; it is revoked in the following block. */
  missVote(ticket: string): void {
    this.write([{ type: "miss", ticket }]);
  }

  change(settings: Partial<Settings>): void {
    this.write([{ type: "settings", settings }]);
    this.setTimer();
  }

  /** Returns the order's id. */
  order(order: Omit<Order, "id">): number {
    const id = Date.now() * 1000 + this.chain.orders.size;
    this.write([{ type: "order", order: { ...order, id } }]);
    return id;
  }

  finishOrder(id: number): void {
    if (this.chain.orders.has(id)) this.write([{ type: "ordered", id }]);
  }

  record(call: RecordedCall): void {
    this.write([{ type: "call", call }]);
  }

  // ---- Transactions

  private take(hash: string, raw: Buffer): void {
    const timestamp = now();
    this.write([{ type: "transaction", hash, raw: raw.toString("base64"), timestamp }]);
  }

  /** Throws an error with the reason if the network rejects the transaction. */
  private judge(transaction: DecodedTransaction, size: number): void {
    const { inputs, outputs, expiry } = transaction;
    const height = this.chain.tip.height + 1;
    if (!inputs?.length || !outputs.length) throw new Error("transaction has no inputs or no outputs");
    if (expiry !== 0 && expiry <= height) throw new Error("transaction is expired");
    const hashOfInput = signatureHashes(transaction);
    const places = new Set<string>();
    let spent = 0;
    for (const { index, prevTxId, outputIndex, sigScript, valueIn } of inputs) {
      const place = outpoint(prevTxId, outputIndex);
      if (places.has(place)) throw new Error(`transaction spends output ${place} twice`);
      places.add(place);
      const previous = this.chain.transactions.get(prevTxId);
      const output = previous && decodeRawTransaction(previous.raw).outputs[outputIndex];
      if (!output) throw new Error(`orphan transaction: output ${place} is unknown`);
      const other = this.chain.spenders.get(place);
      if (other) throw new Error(`output ${place} already spent by transaction ${other.hash}`);
      if (!isMature(previous, output.script, height, this.params)) {
        throw new Error(`tried to spend immature output ${place}`);
      }
      if (valueIn !== output.value) throw new Error(`input ${place} names a wrong value`);
      const isSigned = isSignedFor(output.script, sigScript ?? EMPTY, hashOfInput(index, output.script));
      if (!isSigned) throw new Error(`input ${place} is not signed by its key`);
      spent += output.value;
    }
    const fee = spent - outputs.reduce((sum, { value }) => sum + value, 0);
    if (fee < 0) throw new Error("transaction spends more than its inputs hold");
    if (fee < feeOf(size)) throw new Error(`transaction fee of ${fee} atoms is under the required ${feeOf(size)}`);
  }

  // ---- Blocks

  /** The first blocks are in the past, at the network's usual interval. */
  private begin(ageSeconds: number): void {
    const start = now() - ageSeconds;
    const entries: Entry[] = [];
    let hash = "";
    for (let height = 0; height < FIRST_BLOCKS; height++) {
      const timestamp = start + height * this.params.TargetTimePerBlock;
      const rewards = height === 1 ? this.faucet.firstOutputs() : [output(BLOCK_REWARD, payToKey(randomBytes(20)))];
      const entry = blockEntry(hash, height, timestamp, [coinbase(height, rewards)]);
      entries.push(entry);
      hash = entry.hash;
    }
    this.write(entries);
  }

  private makeBlock(rewardScript?: string, invented: readonly Draft[] = [], timestamp = now()): void {
    const { tip, unmined } = this.chain;
    const height = tip.height + 1;
    const reward = output(BLOCK_REWARD, rewardScript ? hexToBytes(rewardScript) : payToKey(randomBytes(20)));
    const made = [coinbase(height, [reward]), ...this.votesAndRevocations(tip), ...invented];
    const waiting = [...unmined.values()].map((transaction) => transaction.hash);
    this.write([blockEntry(tip.hash, height, Math.max(timestamp, tip.timestamp), made, waiting)]);
  }

  private votesAndRevocations(tip: Block): Draft[] {
    const { chain, params } = this;
    const height = tip.height + 1;
    const made: Draft[] = [];
    for (const ticket of chain.liveTickets.values()) {
      const age = height - ticket.height;
      if (age > params.TicketMaturity + params.TicketExpiry) made.push(revocation(ticket));
      else if (chain.settings.voting && height >= votingHeight(ticket.hash, ticket.height, params)) {
        // the ticket is selected in one block, its vote is missing in the next, and it is revoked in the third
        if (!chain.missing.has(ticket.hash)) made.push(this.vote(ticket, tip));
        else if (height > votingHeight(ticket.hash, ticket.height, params)) made.push(revocation(ticket));
      }
    }
    return made;
  }

  private vote(ticket: ChainTransaction, tip: Block): Draft {
    const { outputs } = decodeRawTransaction(ticket.raw);
    const { voteBits: bits = DEFAULT_VOTE_BITS, votingKey } = this.chain.vspTickets.get(ticket.hash) ?? {};
    const price = outputs[0].value;
    const vote = draft(
      [
        input({ hash: NO_HASH, index: NO_INDEX, value: VOTE_REWARD }, Uint8Array.of(0, 0)),
        input({ ...place(ticket), value: price }, unknownSignature),
      ],
      [
        output(0, note(concatBytes(strHashToRaw(tip.hash), putUint32(tip.height)))),
        output(0, note(concatBytes(putUint16(bits), putUint32(voteVersion(this.params))))),
        ...returned(outputs, price + VOTE_REWARD, "vote"),
      ],
    );
    if (votingKey) {
      vote.inputs[1].sigScript = signInput(signatureHashes(vote)(1, outputs[0].script), hexToBytes(votingKey));
    }
    return vote;
  }

  private setTimer(): void {
    clearTimeout(this.timer);
    const { blockSeconds } = this.chain.settings;
    if (blockSeconds > 0) this.timer = setTimeout(() => this.mine(), blockSeconds * 1000).unref();
  }
}

const REQUESTS = [
  "publish",
  "drop",
  "mine",
  "detach",
  "pay",
  "fill",
  "putVspTicket",
  "changeNotes",
  "missVote",
  "change",
  "order",
  "finishOrder",
  "record",
] as const satisfies (keyof Miner)[];

export type Requests = Pick<Miner, (typeof REQUESTS)[number]>;

export const isRequest = (name: string): name is keyof Requests => (REQUESTS as readonly string[]).includes(name);

const now = (): number => Math.floor(Date.now() / 1000);

const place = ({ hash, height, index }: ChainTransaction) => ({ hash, index: 0, tree: 1, height, blockIndex: index });

const blockEntry = (
  previous: string,
  height: number,
  timestamp: number,
  made: readonly Draft[],
  waiting: readonly string[] = [],
): Extract<Entry, { type: "block" }> => {
  const own = made.map((transaction): [string, string] => [
    transactionHash(transaction),
    serialize(transaction).toString("base64"),
  ]);
  const hashes = [...own.map(([hash]) => hash), ...waiting].map(strHashToRaw);
  const hash = blake256(concatBytes(strHashToRaw(previous), putUint32(height), putUint32(timestamp), ...hashes));
  return { type: "block", hash: rawHashToHex(hash), timestamp, transactions: [...own, ...waiting] };
};

const coinbase = (height: number, rewards: Draft["outputs"]): Draft => {
  const total = rewards.reduce((sum, { value }) => sum + value, 0);
  const unique = note(concatBytes(putUint32(height), randomBytes(8)));
  return draft(
    [input({ hash: NO_HASH, index: NO_INDEX, value: total }, Uint8Array.of(0, 0))],
    [...rewards, output(0, unique)],
  );
};

/** The outputs of a vote or revocation: each commitment of the ticket receives its share. */
const returned = (
  outputs: DecodedTransaction["outputs"],
  atoms: number,
  tag: "vote" | "revocation",
): Draft["outputs"] => {
  const commitments = outputs.filter(({ index }) => index % 2 === 1).map(({ script }) => Buffer.from(script));
  const amounts = commitments.map((script) => Number(script.readBigUInt64LE(22) & 0x7fffffffffffffffn));
  const total = amounts.reduce((sum, amount) => sum + amount, 0);
  return commitments.map((script, i) =>
    output(Math.floor((atoms * amounts[i]) / total), staked(tag, returnScript(script))),
  );
};

const revocation = (ticket: ChainTransaction): Draft => {
  const { outputs } = decodeRawTransaction(ticket.raw);
  const price = outputs[0].value;
  return draft([input({ ...place(ticket), value: price }, EMPTY)], returned(outputs, price, "revocation"));
};

/** Whether a block of this height may spend an output of the transaction. */
export const isMature = (
  { kind, height: mined }: Pick<ChainTransaction, "kind" | "height">,
  script: Uint8Array,
  height: number,
  { CoinbaseMaturity, SStxChangeMaturity }: ChainParams,
): boolean => {
  if (kind === "regular") return true;
  if (mined < 0) return false;
  // the ticket output itself can only be spent by its vote or revocation
  if (kind === "ticket") return script[0] === 0xbd && height - mined >= SStxChangeMaturity;
  return height - mined >= CoinbaseMaturity;
};

const isSignedFor = (script: Uint8Array, sigScript: Uint8Array, hash: Uint8Array): boolean => {
  const payee = script.length === 26 ? script.subarray(1) : script;
  // only signatures are checked, not the scripts behind script hashes
  if (payee.length !== 25) return sigScript.length > 0;
  return isSignedBy(payee.subarray(3, 23), sigScript, hash);
};
