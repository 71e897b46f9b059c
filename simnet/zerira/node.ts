/**
 * One wallet's Lightning node while it is unlocked: its keys, its record, and its listeners. The modules for channels,
 * invoices and payments all use this class.
 */
import { join } from "node:path";
import { sha256 } from "@noble/hashes/sha2.js";
import { concatBytes, utf8ToBytes } from "@noble/hashes/utils.js";
import { rawToHex } from "#app/helpers/byteActions.ts";
import type { Chain } from "#simnet/chain/chain.ts";
import type { Network } from "#simnet/chain/client.ts";
import { publicKeyOf } from "#simnet/chain/keys.ts";
import type { OrderHandler } from "#simnet/chain/orderHandler.ts";
import type { Print } from "#simnet/program.ts";
import { type Channel, ChannelBalances } from "./channelBalances.ts";
import type { ChannelState } from "./channelState.ts";
import { type NodeRecord, readRecord, replaceFile } from "./record.ts";
import type { WalletDaemon } from "./walletDaemon.ts";

/** The node's events. `isActive` means that the channel can be used for payments now. */
export type Event =
  | { type: "channel"; channel: Channel; state: ChannelState; isActive: boolean; wasActive: boolean }
  | { type: "invoice"; paymentHash: string };

export class LightningNode {
  readonly network: Network;
  readonly wallet: WalletDaemon;
  readonly orderHandler: OrderHandler;
  readonly print: Print;
  readonly channelBalances: ChannelBalances;
  /** The directory of the record and the channel backup. */
  readonly directory: string;
  readonly record: NodeRecord;
  /** The node's public key, in hexadecimal. */
  readonly key: string;
  readonly secret: Uint8Array;
  isAutopilotActive: boolean;
  /** The connected peers. */
  readonly connections = new Set<string>();
  private readonly listeners = new Set<(event: Event) => void>();
  private spending: Promise<unknown> = Promise.resolve();

  constructor(given: {
    network: Network;
    wallet: WalletDaemon;
    orderHandler: OrderHandler;
    print: Print;
    directory: string;
    secret: Uint8Array;
    isAutopilotActive: boolean;
  }) {
    this.network = given.network;
    this.wallet = given.wallet;
    this.orderHandler = given.orderHandler;
    this.print = given.print;
    this.directory = given.directory;
    this.secret = given.secret;
    this.isAutopilotActive = given.isAutopilotActive;
    this.channelBalances = new ChannelBalances(given.network);
    this.key = rawToHex(publicKeyOf(given.secret));
    this.record = readRecord(this.file);
  }

  private get file(): string {
    return join(this.directory, `node-${this.key.slice(0, 16)}.json`);
  }

  get chain(): Chain {
    return this.network.chain;
  }

  save(): void {
    replaceFile(this.file, JSON.stringify(this.record));
  }

  /** Derives a secret for one purpose. */
  derive(purpose: string): Uint8Array {
    return sha256(concatBytes(this.secret, utf8ToBytes(purpose)));
  }

  /** The node's own channels from `ChannelBalances`. */
  channels(): Channel[] {
    return this.record.channels.flatMap((point) => this.channelBalances.find("channel", point) ?? []);
  }

  on(listener: (event: Event) => void): () => void {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  }

  tell(event: Event): void {
    for (const listener of [...this.listeners]) listener(event);
  }

  /** Queues transactions, so that two never select the same coins. */
  spendInTurn<T>(work: () => Promise<T>): Promise<T> {
    const result = this.spending.then(work);
    this.spending = result.catch(() => {});
    return result;
  }
}
