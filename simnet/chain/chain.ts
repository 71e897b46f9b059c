/**
 * The chain in the memory of every program of the local network, built from the entries of the shared log (`log.ts`).
 * Only the leader (`leader.ts`) writes entries; all others read them, in the same order.
 */
import { required } from "#app/helpers/required.ts";
import type { Outpoint, TransactionKind } from "./transactions.ts";
import { readSpends } from "./transactions.ts";

export type ChainTransaction = {
  /** In display order, like all hashes here. */
  readonly hash: string;
  readonly raw: Buffer;
  readonly kind: TransactionKind;
  /** Unix seconds: when the transaction was first seen. */
  readonly timestamp: number;
  /** -1 for an unmined transaction. */
  height: number;
  /** The index in the block. */
  index: number;
};

export type Block = {
  readonly height: number;
  readonly hash: string;
  readonly previousHash: string;
  /** Unix seconds. */
  readonly timestamp: number;
  readonly transactions: readonly ChainTransaction[];
};

/** What a VSP knows of a ticket that was registered with it. */
export type VspTicket = {
  ticket: string;
  /** Includes its scheme. */
  host: string;
  votingAddress: string;
  commitmentAddress: string;
  feeAtoms: number;
  /** Empty until the fee is paid. */
  feeHash: string;
  feeStatus: "started" | "paid" | "errored" | "confirmed";
  /** The vote bits for the ticket's vote. */
  voteBits: number;
  /** The private key of the voting address, as hexadecimal text. Missing if its account was locked. */
  votingKey?: string;
  /** Policies for treasury spending: by the key that signs it, and by the transaction's hash. */
  treasuryPolicies?: Readonly<Record<string, string>>;
  tspendPolicies?: Readonly<Record<string, string>>;
};

/**
 * A test's order for the next call or start of a program, sent with `simnet/control`. Each program's orders are listed
 * in its own code, in a comment that begins with "Orders for the program".
 */
export type Order = {
  id: number;
  program: string;
  /** A method's name in the schema, or "start". */
  call: string;
  /** Applies only to the program whose data directory or name contains this text. */
  instance?: string;
  refuse?: { message: string; code?: number };
  delayMs?: number;
  /** Fields that replace those of the real answer. */
  answer?: Readonly<Record<string, unknown>>;
  /** The call is carried out, but its answer is lost: with the connection, or the caller just never hears of it. */
  lostAnswer?: "dropped" | "silent";
  /** Aborts the running streams of the call instead of waiting for a new call. */
  lose?: boolean;
  /** The failure of a start, in a format that the program defines. */
  failure?: string;
};

export type Settings = {
  /** The time between two blocks; 0 mines only on request. */
  blockSeconds: number;
  /** Whether live tickets are selected to vote. */
  voting: boolean;
  /** Whether programs record the calls that they receive. */
  recording: boolean;
};

export type RecordedCall = { program: string; instance: string; call: string; request?: unknown };

/** One line of the log. */
export type Entry =
  | { type: "block"; hash: string; timestamp: number; transactions: (string | [hash: string, base64: string])[] }
  | { type: "detach" }
  | { type: "transaction"; hash: string; raw: string; timestamp: number }
  | { type: "drop"; hash: string }
  | { type: "vsp"; ticket: VspTicket }
  | { type: "notes"; notes: [key: string, text: string | null][] }
  | { type: "miss"; ticket: string }
  | { type: "settings"; settings: Partial<Settings> }
  | { type: "order"; order: Order }
  | { type: "ordered"; id: number }
  | { type: "call"; call: RecordedCall }
  | { type: "restart" };

/** The effect of an entry, for listeners. */
export type Change =
  | { type: "attached"; block: Block }
  | { type: "detached"; block: Block }
  | { type: "unmined"; transaction: ChainTransaction }
  | { type: "dropped"; transaction: ChainTransaction }
  | { type: "order"; order: Order }
  | { type: "notes"; keys: string[] }
  | { type: "other" };

/** Returns the ticket that a vote or a revocation spends. */
export const ticketOf = ({ raw }: Pick<ChainTransaction, "raw">): string => readSpends(raw).spends[0].split(":")[0];

const OTHER: Change = { type: "other" };

export class Chain {
  /** By height. */
  blocks: Block[] = [];
  transactions = new Map<string, ChainTransaction>();
  /** In the order of their arrival. */
  unmined = new Map<string, ChainTransaction>();
  /** The transaction that spends each output, mined or not. */
  spenders = new Map<Outpoint, ChainTransaction>();
  /** Mined tickets that have neither voted nor been revoked. */
  liveTickets = new Map<string, ChainTransaction>();
  vspTickets = new Map<string, VspTicket>();
  /** Other shared data of the network's programs, such as the balances of payment channels. */
  notes = new Map<string, string>();
  /** Tickets that will miss their vote. */
  missing = new Set<string>();
  orders = new Map<number, Order>();
  calls: RecordedCall[] = [];
  settings: Settings = { blockSeconds: 15, voting: true, recording: false };

  get tip(): Block {
    return this.blocks[this.blocks.length - 1];
  }

  /** Finds a block by its hash with a linear search: there are few blocks, and the newest are requested most. */
  blockByHash(hash: string): Block | undefined {
    return this.blocks.findLast((block) => block.hash === hash);
  }

  apply(entry: Entry): Change {
    switch (entry.type) {
      case "block":
        return { type: "attached", block: this.attach(entry) };
      case "detach":
        return { type: "detached", block: this.detach() };
      case "transaction": {
        const transaction = this.add(entry.hash, Buffer.from(entry.raw, "base64"), entry.timestamp);
        this.unmined.set(transaction.hash, transaction);
        return { type: "unmined", transaction };
      }
      case "drop": {
        const transaction = required(this.transactions.get(entry.hash), "dropped transaction");
        this.remove(transaction);
        return { type: "dropped", transaction };
      }
      case "vsp":
        this.vspTickets.set(entry.ticket.ticket, entry.ticket);
        return OTHER;
      case "notes":
        for (const [key, text] of entry.notes) {
          if (text === null) this.notes.delete(key);
          else this.notes.set(key, text);
        }
        return { type: "notes", keys: entry.notes.map(([key]) => key) };
      case "miss":
        this.missing.add(entry.ticket);
        return OTHER;
      case "settings":
        this.settings = { ...this.settings, ...entry.settings };
        return OTHER;
      case "order":
        this.orders.set(entry.order.id, entry.order);
        return { type: "order", order: entry.order };
      case "ordered":
        this.orders.delete(entry.id);
        return OTHER;
      case "call":
        this.calls.push(entry.call);
        return OTHER;
      case "restart":
        this.blocks = [];
        this.transactions.clear();
        this.unmined.clear();
        this.spenders.clear();
        this.liveTickets.clear();
        this.notes.clear();
        return OTHER;
    }
  }

  private add(hash: string, raw: Buffer, timestamp: number): ChainTransaction {
    const { spends, kind } = readSpends(raw);
    const transaction = { hash, raw, kind, timestamp, height: -1, index: 0 };
    this.transactions.set(hash, transaction);
    for (const spent of spends) this.spenders.set(spent, transaction);
    return transaction;
  }

  private remove(transaction: ChainTransaction): void {
    this.transactions.delete(transaction.hash);
    this.unmined.delete(transaction.hash);
    for (const spent of readSpends(transaction.raw).spends) {
      if (this.spenders.get(spent) === transaction) this.spenders.delete(spent);
    }
  }

  private attach({ hash, timestamp, transactions }: Extract<Entry, { type: "block" }>): Block {
    const height = this.blocks.length;
    const block: Block = {
      height,
      hash,
      previousHash: this.tip?.hash ?? "",
      timestamp,
      transactions: transactions.map((item, index) => {
        const transaction =
          typeof item === "string"
            ? required(this.transactions.get(item), "transaction of this block")
            : this.add(item[0], Buffer.from(item[1], "base64"), timestamp);
        transaction.height = height;
        transaction.index = index;
        this.unmined.delete(transaction.hash);
        if (transaction.kind === "ticket") this.liveTickets.set(transaction.hash, transaction);
        else if (transaction.kind === "vote" || transaction.kind === "revocation") {
          this.liveTickets.delete(ticketOf(transaction));
        }
        return transaction;
      }),
    };
    this.blocks.push(block);
    return block;
  }

  /**
   * Regular transactions become unmined again, before those that spend them; the block's own rewards and votes are
   * removed.
   */
  private detach(): Block {
    const block = required(this.blocks.pop(), "block to detach");
    const later = [...this.unmined];
    this.unmined.clear();
    for (const transaction of block.transactions) {
      if (transaction.kind === "regular" || transaction.kind === "ticket") {
        transaction.height = -1;
        this.unmined.set(transaction.hash, transaction);
        this.liveTickets.delete(transaction.hash);
      } else {
        const ticket = transaction.kind === "coinbase" ? undefined : this.transactions.get(ticketOf(transaction));
        if (ticket) this.liveTickets.set(ticket.hash, ticket);
        this.remove(transaction);
      }
    }
    for (const [hash, transaction] of later) this.unmined.set(hash, transaction);
    return block;
  }
}
