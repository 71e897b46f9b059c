/**
 * How a program of the network obeys a test (`client.ts` has the test's side): every call that it receives enters
 * through its player, which records it, delays it or refuses it as ordered, and breaks running streams off.
 */
import { setTimeout as pause } from "node:timers/promises";
import type { Order } from "#simnet/chain/chain.ts";
import type { Network } from "#simnet/chain/client.ts";

/** A refusal that a test ordered. */
export class OrderedRefusal extends Error {
  readonly code?: number;

  constructor({ message, code }: { message: string; code?: number }) {
    super(message);
    this.code = code;
  }
}

export type Player = {
  /**
   * Takes note of a call and its request, as JSON, then goes on, waits or fails with an `OrderedRefusal`. Gives the
   * fields of the answer that were ordered.
   */
  enter(call: string, request: () => unknown): Promise<Order["answer"]>;
  /** Keeps a stream that an order may break off with `fail`. Gives what to call at its end. */
  running(call: string, fail: (error: OrderedRefusal) => void): () => void;
  /** How the program's start is to fail, in words that the program understands. */
  startFailure(): Promise<string | undefined>;
};

/** `instance` tells copies of a program apart: the data directory, or another name that orders can hold a part of. */
export const createPlayer = (network: Network, program: string, instance: string): Player => {
  const { chain } = network;
  const streams = new Set<{ call: string; fail: (error: OrderedRefusal) => void }>();

  const concerns = (order: Order): boolean =>
    order.program === program && (!order.instance || instance.includes(order.instance));

  const take = async (call: string): Promise<Order | undefined> => {
    if (chain.orders.size === 0) return undefined;
    const order = [...chain.orders.values()].find((order) => order.call === call && !order.lose && concerns(order));
    if (order) await network.ask("finishOrder", order.id);
    return order;
  };

  network.follow((change) => {
    if (change.type !== "order" || !change.order.lose || !concerns(change.order)) return;
    const { id, call, refuse } = change.order;
    const lost = [...streams].filter((stream) => stream.call === call);
    if (lost.length === 0) return;
    // the program may end before the answer comes
    network.ask("finishOrder", id).catch(() => {});
    for (const { fail } of lost) fail(new OrderedRefusal(refuse ?? { message: "Stream removed" }));
  });

  return {
    async enter(call, request) {
      network.refresh();
      if (chain.settings.recording) await network.ask("record", { program, instance, call, request: request() });
      const order = await take(call);
      if (order?.delayMs) await pause(order.delayMs);
      if (order?.refuse) throw new OrderedRefusal(order.refuse);
      return order?.answer;
    },
    running(call, fail) {
      const stream = { call, fail };
      streams.add(stream);
      return () => streams.delete(stream);
    },
    startFailure: async () => (await take("start"))?.failure,
  };
};
