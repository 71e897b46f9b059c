/**
 * Connects a program to the local network of this machine: `joinNetwork` returns the chain, which stays up to date, and
 * sends requests to the leader. No server has to be started before.
 *
 * The network's data are in one directory, `QUELMONT_SIMNET` or `.quelmont-simnet` in the user's home; programs with
 * another directory use another network.
 */

import { mkdirSync } from "node:fs";
import type { AddressInfo, Server, Socket } from "node:net";
import { createServer, connect as openSocket } from "node:net";
import { homedir } from "node:os";
import { join } from "node:path";
import { createInterface } from "node:readline";
import { MAINNET, TESTNET } from "#app/constants/quelmont.ts";
import { type ChainParams, MainNetParams, TestNetParams } from "#app/constants/tavrel.ts";
import { required } from "#app/helpers/required.ts";
import type { Change, Entry } from "./chain.ts";
import { Chain } from "./chain.ts";
import type { Leader } from "./leader.ts";
import { becomeLeader, readLeader } from "./leader.ts";
import { Log } from "./log.ts";
import type { Requests } from "./miner.ts";
import { isRequest, Miner } from "./miner.ts";

export type Network = {
  readonly name: typeof MAINNET | typeof TESTNET;
  readonly params: ChainParams;
  readonly chain: Chain;
  /** Calls the listener for every later change, after the chain was updated. Returns a function that unsubscribes. */
  follow(listener: (change: Change) => void): () => void;
  /**
   * Reads new log entries immediately. They would also arrive by themselves, but perhaps after a call that depends on
   * them.
   */
  refresh(): void;
  /** Sends a request to the leader. When it resolves, the chain already contains the result. */
  ask<R extends keyof Requests>(request: R, ...args: Parameters<Requests[R]>): Promise<ReturnType<Requests[R]>>;
  leave(): void;
};

export type JoinOptions = { testnet?: boolean; directory?: string };

export const networkDirectory = (): string => process.env.QUELMONT_SIMNET || join(homedir(), ".quelmont-simnet");

export const joinNetwork = async ({ testnet = true, directory }: JoinOptions = {}): Promise<Network> => {
  const name = testnet ? TESTNET : MAINNET;
  const member = new Member(join(directory ?? networkDirectory(), name), name, testnet ? TestNetParams : MainNetParams);
  await member.connect();
  return member;
};

type Question = { id: number; request: string; args: readonly unknown[] };
type Answer = { id: number; result?: unknown; error?: string };
type Pending = { question: Question; resolve: (result: unknown) => void; reject: (error: Error) => void };

const send = (socket: Socket, message: object): void => {
  if (socket.writable) socket.write(`${JSON.stringify(message)}\n`);
};

const onMessage = (socket: Socket, listener: (line: string) => void): void => {
  const lines = createInterface({ input: socket });
  lines.on("line", listener);
  // after an error the "close" event follows, which is handled elsewhere
  lines.on("error", () => {});
  socket.on("error", () => {});
};

class Member implements Network {
  readonly chain = new Chain();
  private readonly log: Log;
  private readonly listeners = new Set<(change: Change) => void>();
  private readonly undelivered: Change[] = [];
  private readonly pending = new Map<number, Pending>();
  private lastId = 0;
  private left = false;
  /** Set if this program is the leader; otherwise `connection` leads to the program that is. */
  private leader?: { miner: Miner; server: Server };
  private connection?: Socket;
  private readonly followers = new Set<Socket>();

  private readonly directory: string;
  readonly name: Network["name"];
  readonly params: ChainParams;

  constructor(directory: string, name: Network["name"], params: ChainParams) {
    this.directory = directory;
    this.name = name;
    this.params = params;
    mkdirSync(directory, { recursive: true });
    this.log = new Log(join(directory, "chain.log"));
  }

  async connect(): Promise<void> {
    while (!this.left) {
      const { leader, next } = readLeader(this.directory);
      if (leader && (await this.connectTo(leader))) return;
      if (await this.tryToLead(next)) return;
    }
  }

  follow(listener: (change: Change) => void): () => void {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  }

  refresh(): void {
    // listeners are called while the log is being read: a second reader would apply the remaining entries twice
    if (!this.left && !this.isNotifying) this.readLog();
  }

  ask<R extends keyof Requests>(request: R, ...args: Parameters<Requests[R]>): Promise<ReturnType<Requests[R]>> {
    if (this.left) return Promise.reject(new Error("no longer in the network"));
    const question = { id: ++this.lastId, request, args };
    return new Promise<unknown>((resolve, reject) => {
      this.pending.set(question.id, { question, resolve, reject });
      this.put(question);
    }) as Promise<ReturnType<Requests[R]>>;
  }

  leave(): void {
    if (this.left) return;
    this.left = true;
    this.leader?.miner.stop();
    this.leader?.server.close();
    for (const follower of this.followers) follower.destroy();
    this.connection?.destroy();
    for (const { reject } of this.pending.values()) reject(new Error("no longer in the network"));
    this.listeners.clear();
    this.log.close();
  }

  private put(question: Question): void {
    if (this.leader) this.settle(this.answer(question));
    // without a connection, the request waits until there is one
    else if (this.connection) send(this.connection, question);
  }

  private settle({ id, result, error }: Answer): void {
    const waiting = this.pending.get(id);
    this.pending.delete(id);
    if (error === undefined) waiting?.resolve(result);
    else waiting?.reject(new Error(error));
  }

  private resendPending(): void {
    for (const { question } of [...this.pending.values()]) this.put(question);
  }

  // ---- While another program is the leader

  private connectTo(leader: Leader): Promise<boolean> {
    return new Promise((resolve) => {
      const socket = openSocket(leader.port, "127.0.0.1");
      socket.once("connect", () => send(socket, { key: leader.key }));
      onMessage(socket, (line) => {
        if (this.left) return;
        // any message means that the log may have grown before it was sent
        this.readLog();
        if (!this.connection) {
          this.connection = socket;
          this.resendPending();
          resolve(true);
        }
        const message: Partial<Answer> = JSON.parse(line);
        if (message.id) this.settle(message as Answer);
      });
      socket.once("close", () => {
        if (this.connection !== socket) return resolve(false);
        this.connection = undefined;
        // fails if the network's directory was deleted
        this.connect().catch(() => this.leave());
      });
    });
  }

  private readLog(): void {
    for (const entry of this.log.news()) this.take(entry);
  }

  /** Notifies the listeners of each change before the next entry is applied, because they read the chain. */
  private take(entry: Entry): void {
    const change = this.chain.apply(entry);
    if (this.listeners.size === 0) return;
    this.undelivered.push(change);
    this.notify();
  }

  /** Notifies of one change after the other, also when a listener causes the next. */
  private isNotifying = false;
  private notify(): void {
    if (this.isNotifying) return;
    this.isNotifying = true;
    try {
      for (let change = this.undelivered.shift(); change; change = this.undelivered.shift()) {
        for (const listener of [...this.listeners]) listener(change);
      }
    } finally {
      this.isNotifying = false;
    }
  }

  // ---- While this program is the leader

  private async tryToLead(term: number): Promise<boolean> {
    const server = createServer();
    await new Promise<void>((resolve, reject) => {
      server.once("error", reject);
      server.listen(0, "127.0.0.1", resolve);
    });
    const leader = this.left ? undefined : becomeLeader(this.directory, term, (server.address() as AddressInfo).port);
    if (!leader) {
      server.close();
      return false;
    }
    this.readLog();
    this.log.mend();
    const miner = new Miner(this.chain, this.params, (entries) => this.write(entries));
    this.leader = { miner, server };
    server.on("connection", (socket) => this.acceptConnection(socket, leader.key));
    miner.start();
    this.resendPending();
    return true;
  }

  private acceptConnection(socket: Socket, key: string): void {
    socket.once("close", () => this.followers.delete(socket));
    onMessage(socket, (line) => {
      if (this.left) return;
      if (this.followers.has(socket)) return send(socket, this.answer(JSON.parse(line)));
      if (line !== JSON.stringify({ key })) return socket.destroy();
      this.followers.add(socket);
      send(socket, {});
    });
  }

  private answer({ id, request, args }: Question): Answer {
    try {
      if (!isRequest(request)) throw new Error(`unknown request: ${request}`);
      const { miner } = required(this.leader, "leader in the network");
      const work = miner[request] as (...args: readonly unknown[]) => unknown;
      // JSON turns a missing argument into null
      return { id, result: work.call(miner, ...args.map((value) => value ?? undefined)) };
    } catch (error) {
      return { id, error: (error as Error).message };
    }
  }

  private write(entries: readonly Entry[]): void {
    this.log.append(entries);
    for (const entry of entries) this.take(entry);
    for (const follower of this.followers) send(follower, {});
  }
}
