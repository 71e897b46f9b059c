/**
 * What Lightning nodes know in common: the balances of the wallets' channels, open invoices and settled payments. It lies
 * in the network's notes, so a payment changes all that it touches at once, and reaches wallets that aren't running.
 */
import type { Network } from "#simnet/chain/client.ts";
import type { Outpoint } from "#simnet/chain/transactions.ts";

/** A channel that a wallet's node opened with a peer. Capacity = local + remote + commitment fee. */
export type Channel = {
  point: Outpoint;
  /** Keys of the wallet's node and of the peer, in hexadecimal. */
  node: string;
  peer: string;
  capacity: number;
  /** Kept back for the closing transaction. */
  commitFee: number;
  /** The wallet's part, and what the peer got at the opening. */
  local: number;
  pushed: number;
  /** What the key of the funding output is derived from. */
  keyName: string;
  openedAt: number;
  sent: number;
  received: number;
  updates: number;
  closing?: Closing;
};

export type Closing = {
  by: "both" | "node" | "peer";
  /** Transactions by hash, and as hexadecimal text until they are in the chain. */
  hash: string;
  raw: string;
  /** Pays the wallet's part to its account after a closing by force. */
  sweep?: { hash: string; raw: string };
};

export type Invoice = {
  /** The payee's key. */
  node: string;
  preimage: string;
  atoms: number;
  state: "open" | "settled" | "canceled";
  payment?: { atoms: number; time: number; height: number; chanId: string; index: number };
};

export type SettledPayment = { node: string; preimage: string; time: number };

const PREFIX = { channel: "lightning/channel/", invoice: "lightning/invoice/", payment: "lightning/payment/" };
type Kinds = { channel: Channel; invoice: Invoice; payment: SettledPayment };

/** One record's new content. */
export type Change = {
  [Kind in keyof Kinds]: [kind: Kind, name: string, content: Kinds[Kind] | undefined];
}[keyof Kinds];

export class Ledger {
  private readonly network: Network;
  /** What was read of each note, until it changes. */
  private readonly contents = new Map<string, { text: string; content: unknown }>();

  constructor(network: Network) {
    this.network = network;
  }

  private read(key: string): unknown {
    const text = this.network.chain.notes.get(key);
    if (text === undefined) return undefined;
    const known = this.contents.get(key);
    if (known?.text === text) return known.content;
    const content = JSON.parse(text);
    this.contents.set(key, { text, content });
    return content;
  }

  find<Kind extends keyof Kinds>(kind: Kind, name: string): Kinds[Kind] | undefined {
    return this.read(PREFIX[kind] + name) as Kinds[Kind] | undefined;
  }

  /** The channels of all wallets. */
  channels(): Channel[] {
    const keys = [...this.network.chain.notes.keys()].filter((key) => key.startsWith(PREFIX.channel));
    return keys.map((key) => this.read(key) as Channel);
  }

  /** The names of a kind's records among the keys of changed notes. */
  namesIn(kind: keyof Kinds, keys: readonly string[]): string[] {
    return keys.filter((key) => key.startsWith(PREFIX[kind])).map((key) => key.slice(PREFIX[kind].length));
  }

  /** Makes the changes that `plan` finds, all at once. It is asked anew when others were quicker. */
  async change(plan: () => readonly Change[]): Promise<void> {
    const { network } = this;
    for (;;) {
      network.refresh();
      const changes = plan().map(([kind, name, content]) => ({
        key: PREFIX[kind] + name,
        before: network.chain.notes.get(PREFIX[kind] + name),
        after: content && JSON.stringify(content),
      }));
      if (await network.ask("changeNotes", changes)) return;
      // the answer to a first asking may have been lost with the program that gave it
      if (changes.every(({ key, after }) => network.chain.notes.get(key) === after)) return;
    }
  }
}
