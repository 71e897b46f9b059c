/**
 * How a program takes part in the network of its machine: `joinNetwork` gives it the chain, which keeps itself up to
 * date, and answers to what only the holder of the seat may do. Nothing has to be started before.
 *
 * The network lives in one directory, `QUELMONT_SIMNET` or `.quelmont-simnet` in the user's home; programs that name
 * another directory see another network.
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
import { Log } from "./log.ts";
import type { Requests } from "./miner.ts";
import { isRequest, Miner } from "./miner.ts";
import type { Seat } from "./seat.ts";
import { readSeat, takeSeat } from "./seat.ts";

export type Network = {
  readonly name: typeof MAINNET | typeof TESTNET;
  readonly params: ChainParams;
  readonly chain: Chain;
  /** Tells of every later change, after the chain took it in. Gives what stops it. */
  follow(listener: (change: Change) => void): () => void;
  /** Takes in at once what others did before now. It would come by itself, but perhaps after a call that counts on it. */
  refresh(): void;
  /** The chain already shows the outcome when the answer comes. */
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
  // a broken connection also closes, and that is what counts
  lines.on("error", () => {});
  socket.on("error", () => {});
};

class Member implements Network {
  readonly chain = new Chain();
  private readonly log: Log;
  private readonly listeners = new Set<(change: Change) => void>();
  private readonly untold: Change[] = [];
  private readonly pending = new Map<number, Pending>();
  private lastId = 0;
  private left = false;
  /** Either the seat or a line to the program that has it. */
  private seat?: { miner: Miner; server: Server };
  private line?: Socket;
  private readonly guests = new Set<Socket>();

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
      const { holder, next } = readSeat(this.directory);
      if (holder && (await this.dial(holder))) return;
      if (await this.sit(next)) return;
    }
  }

  follow(listener: (change: Change) => void): () => void {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  }

  refresh(): void {
    // a listener is told of one change while the next ones are already read
    if (!this.left && !this.telling) this.takeNews();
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
    this.seat?.miner.stop();
    this.seat?.server.close();
    for (const guest of this.guests) guest.destroy();
    this.line?.destroy();
    for (const { reject } of this.pending.values()) reject(new Error("no longer in the network"));
    this.listeners.clear();
    this.log.close();
  }

  private put(question: Question): void {
    if (this.seat) this.settle(this.answer(question));
    // without a line, the question waits for the next one
    else if (this.line) send(this.line, question);
  }

  private settle({ id, result, error }: Answer): void {
    const waiting = this.pending.get(id);
    this.pending.delete(id);
    if (error === undefined) waiting?.resolve(result);
    else waiting?.reject(new Error(error));
  }

  private putAllAgain(): void {
    for (const { question } of [...this.pending.values()]) this.put(question);
  }

  // ---- with another program in the seat

  private dial(holder: Seat): Promise<boolean> {
    return new Promise((resolve) => {
      const socket = openSocket(holder.port, "127.0.0.1");
      socket.once("connect", () => send(socket, { key: holder.key }));
      onMessage(socket, (line) => {
        if (this.left) return;
        // whatever the message says, the log may have grown before it was sent
        this.takeNews();
        if (!this.line) {
          this.line = socket;
          this.putAllAgain();
          resolve(true);
        }
        const message: Partial<Answer> = JSON.parse(line);
        if (message.id) this.settle(message as Answer);
      });
      socket.once("close", () => {
        if (this.line !== socket) return resolve(false);
        this.line = undefined;
        // with its directory gone, there is no network to go back to
        this.connect().catch(() => this.leave());
      });
    });
  }

  private takeNews(): void {
    for (const entry of this.log.news()) this.take(entry);
  }

  /** Each change is told before the next entry is taken in: listeners look at the chain. */
  private take(entry: Entry): void {
    const change = this.chain.apply(entry);
    if (this.listeners.size === 0) return;
    this.untold.push(change);
    this.tell();
  }

  /** One change after the other, also when a listener causes the next. */
  private telling = false;
  private tell(): void {
    if (this.telling) return;
    this.telling = true;
    try {
      for (let change = this.untold.shift(); change; change = this.untold.shift()) {
        for (const listener of [...this.listeners]) listener(change);
      }
    } finally {
      this.telling = false;
    }
  }

  // ---- in the seat

  private async sit(tenure: number): Promise<boolean> {
    const server = createServer();
    await new Promise<void>((resolve, reject) => {
      server.once("error", reject);
      server.listen(0, "127.0.0.1", resolve);
    });
    const seat = this.left ? undefined : takeSeat(this.directory, tenure, (server.address() as AddressInfo).port);
    if (!seat) {
      server.close();
      return false;
    }
    this.takeNews();
    this.log.mend();
    const miner = new Miner(this.chain, this.params, (entries) => this.write(entries));
    this.seat = { miner, server };
    server.on("connection", (socket) => this.welcome(socket, seat.key));
    miner.start();
    this.putAllAgain();
    return true;
  }

  private welcome(socket: Socket, key: string): void {
    socket.once("close", () => this.guests.delete(socket));
    onMessage(socket, (line) => {
      if (this.left) return;
      if (this.guests.has(socket)) return send(socket, this.answer(JSON.parse(line)));
      if (line !== JSON.stringify({ key })) return socket.destroy();
      this.guests.add(socket);
      send(socket, {});
    });
  }

  private answer({ id, request, args }: Question): Answer {
    try {
      if (!isRequest(request)) throw new Error(`unknown request: ${request}`);
      const { miner } = required(this.seat, "seat in the network");
      const work = miner[request] as (...args: readonly unknown[]) => unknown;
      // an argument left out came as null
      return { id, result: work.call(miner, ...args.map((value) => value ?? undefined)) };
    } catch (error) {
      return { id, error: (error as Error).message };
    }
  }

  private write(entries: readonly Entry[]): void {
    this.log.append(entries);
    for (const entry of entries) this.take(entry);
    for (const guest of this.guests) send(guest, {});
  }
}
