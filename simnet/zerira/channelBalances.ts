/**
 * The shared data of all Lightning nodes: the balances of the wallets' channels, invoices and settled payments. It
 * is stored in the network's notes, so a payment changes everything at once, and also reaches wallets that aren't
 * running.
 */
import type { Network } from "#simnet/chain/client.ts";
import type { Outpoint } from "#simnet/chain/transactions.ts";

/** A channel that a wallet's node opened with a peer. Capacity = local + remote + commitment fee. */
export type Channel = {
  point: Outpoint;
  /** Public keys of the wallet's node and of the peer, in hexadecimal. */
  node: string;
  peer: string;
  capacity: number;
  /** Reserved for the closing transaction. */
  commitFee: number;
  /** The wallet's current balance, and the amount that the peer received when the channel was opened. */
  local: number;
  pushed: number;
  /** The value from which the funding output's key is derived. */
  keyName: string;
  openedAt: number;
  sent: number;
  received: number;
  updates: number;
  closing?: Closing;
};

export type Closing = {
  by: "both" | "node" | "peer";
  /** The closing transaction's hash, and the transaction as hexadecimal text. */
  hash: string;
  raw: string;
  /** The transaction that pays the wallet's balance to its account after a force-close. */
  sweep?: { hash: string; raw: string };
};

export type Invoice = {
  /** The payee's public key. */
  node: string;
  preimage: string;
  atoms: number;
  state: "open" | "settled" | "canceled";
  payment?: { atoms: number; time: number; height: number; chanId: string; index: number };
};

export type SettledPayment = { node: string; preimage: string; time: number };

const PREFIX = { channel: "lightning/channel/", invoice: "lightning/invoice/", payment: "lightning/payment/" };
type Kinds = { channel: Channel; invoice: Invoice; payment: SettledPayment };

/** The new content of one record. */
export type Change = {
  [Kind in keyof Kinds]: [kind: Kind, name: string, content: Kinds[Kind] | undefined];
}[keyof Kinds];

export class ChannelBalances {
  private readonly network: Network;
  /** Cache of the parsed notes, until they change. */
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

  /** The names of this kind's records among the keys of changed notes. */
  namesIn(kind: keyof Kinds, keys: readonly string[]): string[] {
    return keys.filter((key) => key.startsWith(PREFIX[kind])).map((key) => key.slice(PREFIX[kind].length));
  }

  /**
   * Writes the changes that `plan` returns, all at once. `plan` is called again if another program has changed the same
   * notes meanwhile.
   */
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
      // the answer to an earlier attempt may have been lost when the leader was killed
      if (changes.every(({ key, after }) => network.chain.notes.get(key) === after)) return;
    }
  }
}
