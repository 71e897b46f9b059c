/**
 * Applies the orders of a test to a program of the network (`simnet/control/client.ts` sends them): every call that the
 * program receives passes through its order handler, which records, delays or rejects it as ordered, and aborts running
 * streams.
 */
import { setTimeout as pause } from "node:timers/promises";
import type { Order } from "#simnet/chain/chain.ts";
import type { Network } from "#simnet/chain/client.ts";

/** An error that a test has ordered. */
export class OrderedRefusal extends Error {
  readonly code?: number;

  constructor({ message, code }: { message: string; code?: number }) {
    super(message);
    this.code = code;
  }
}

/** The gRPC status of a daemon that can't be reached. */
const UNAVAILABLE = 14;

/** The error of a caller whose connection was dropped before the answer. */
export const connectionDropped = (): OrderedRefusal =>
  new OrderedRefusal({ message: "Connection dropped", code: UNAVAILABLE });

export type OrderHandler = {
  /**
   * Records a call with its request, as JSON, then continues, waits or throws an `OrderedRefusal`. Returns the order if
   * it concerns the answer too.
   */
  applyOrders(call: string, request: () => unknown): Promise<Pick<Order, "answer" | "lostAnswer"> | undefined>;
  /**
   * Registers a running stream, which an order can abort with `fail`. Returns a function to call when the stream ends.
   */
  trackStream(call: string, fail: (error: OrderedRefusal) => void): () => void;
  /** The ordered failure of the program's start, in a format that the program defines. */
  startFailure(): Promise<string | undefined>;
};

/**
 * `instance` distinguishes several copies of a program: its data directory, or another name, of which an order can give
 * a part.
 */
export const createOrderHandler = (network: Network, program: string, instance: string): OrderHandler => {
  const { chain } = network;
  const streams = new Set<{ call: string; fail: (error: OrderedRefusal) => void }>();

  const concerns = (order: Order): boolean =>
    order.program === program && (!order.instance || instance.includes(order.instance));

  /** Orders stay in the chain until the network has removed them; meanwhile another call must not get them. */
  const taken = new WeakSet<Order>();

  const take = async (call: string): Promise<Order | undefined> => {
    const order = [...chain.orders.values()].find(
      (order) => order.call === call && !order.lose && concerns(order) && !taken.has(order),
    );
    if (!order) return undefined;
    taken.add(order);
    await network.ask("finishOrder", order.id);
    return order;
  };

  network.follow((change) => {
    if (change.type !== "order" || !change.order.lose || !concerns(change.order)) return;
    const { id, call, refuse } = change.order;
    const lost = [...streams].filter((stream) => stream.call === call);
    if (lost.length === 0) return;
    // the program may exit before the answer arrives
    network.ask("finishOrder", id).catch(() => {});
    for (const { fail } of lost) fail(new OrderedRefusal(refuse ?? { message: "Stream removed" }));
  });

  return {
    async applyOrders(call, request) {
      network.refresh();
      if (chain.settings.recording) await network.ask("record", { program, instance, call, request: request() });
      const order = await take(call);
      if (order?.delayMs) await pause(order.delayMs);
      if (order?.refuse) throw new OrderedRefusal(order.refuse);
      return order;
    },
    trackStream(call, fail) {
      const stream = { call, fail };
      streams.add(stream);
      return () => streams.delete(stream);
    },
    startFailure: async () => (await take("start"))?.failure,
  };
};
