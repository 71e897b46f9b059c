/**
 * Sends values between a page and its preload script, in both directions: data as copies, functions and promises as
 * handles that remain callable, an error as its message alone. Runs on both sides.
 */

import { type Callable, type Handles, pack as packWith, split, unpack as unpackWith } from "./packing.ts";

type Message =
  /** Calls the receiver's function; the result is sent back under the name `reply`. */
  | { call: number; args: unknown[]; reply: string }
  /** The result of a call or of a promise. */
  | { settle: string; value: unknown; failed: boolean }
  /** Functions that the sender no longer uses, and how often each had been passed to it. */
  | { release: [number, number][] };

type Outcome = { value: unknown; failed: boolean };

export type Crossing = {
  pack: (value: unknown) => Uint8Array;
  unpack: (packed: Uint8Array) => unknown;
  /** Handles the other side's posted messages: any number of packed ones in a row. */
  receive: (packed: Uint8Array) => void;
  /** Runs a packed call synchronously and returns its packed result. */
  answer: (packed: Uint8Array) => Uint8Array;
};

const isAsync = (work: Callable): boolean => work.constructor.name === "AsyncFunction";

/**
 * @param post sends a packed message, in order, without waiting
 * @param ask  sends a packed call and waits for its packed result; omit it on a side that can't block: every function
 *             that it receives then returns a promise
 */
export const openCrossing = (
  post: (packed: Uint8Array) => void,
  ask?: (packed: Uint8Array) => Uint8Array,
): Crossing => {
  const given = new Map<number, { work: Callable; times: number }>();
  const numbers = new WeakMap<Callable, number>();
  const held = new Map<number, { work: WeakRef<Callable>; times: number }>();
  const waiting = new Map<string, { resolve: (value: unknown) => void; reject: (error: unknown) => void }>();
  let last = 0;

  const forgotten = new FinalizationRegistry<number>((number) => {
    const entry = held.get(number);
    if (!entry || entry.work.deref()) return;
    held.delete(number);
    tell({ release: [[number, entry.times]] });
  });

  const tell = (message: Message) => post(pack(message));

  const give: Handles["give"] = (work) => {
    const number = numbers.get(work) ?? ++last;
    numbers.set(work, number);
    given.set(number, { work, times: (given.get(number)?.times ?? 0) + 1 });
    return [number, isAsync(work)];
  };

  const hold: Handles["hold"] = (number, answersLater) => {
    const entry = held.get(number);
    const known = entry?.work.deref();
    if (entry && known) {
      entry.times += 1;
      return known;
    }
    const askLater: Callable = (...args) => {
      const reply = `call ${++last}`;
      const answer = outcome(reply);
      tell({ call: number, args, reply });
      return answer;
    };
    // a function that has returned a promise once is assumed to always do so: later calls need not block
    let isAsynchronous = answersLater;
    const work: Callable = (...args) => {
      if (!ask || isAsynchronous) return askLater(...args);
      const { value, failed } = unpack(ask(pack({ call: number, args }))) as Outcome;
      if (failed) throw value;
      isAsynchronous = value instanceof Promise;
      return value;
    };
    held.set(number, { work: new WeakRef(work), times: (entry?.times ?? 0) + 1 });
    forgotten.register(work, number);
    return work;
  };

  const outcome: Handles["outcome"] = (name) =>
    new Promise((resolve, reject) => waiting.set(name, { resolve, reject }));

  const settleLater = (reply: string, work: unknown) => {
    Promise.resolve(work)
      .then((value) => tell({ settle: reply, value, failed: false }))
      .catch((error) => tell({ settle: reply, value: error, failed: true }));
  };

  const promise: Handles["promise"] = (item) => {
    const name = `promise ${++last}`;
    settleLater(name, item);
    return name;
  };

  const handles: Handles = { give, hold, promise, outcome };
  const pack: Crossing["pack"] = (value) => packWith(value, handles);
  const unpack: Crossing["unpack"] = (packed) => unpackWith(packed, handles);

  const run = ({ call, args }: { call: number; args: unknown[] }): unknown => {
    const entry = given.get(call);
    if (!entry) throw new Error("This function is gone.");
    return entry.work(...args);
  };

  const take = (message: Message) => {
    if ("settle" in message) {
      const { settle, value, failed } = message;
      const waiter = waiting.get(settle);
      waiting.delete(settle);
      if (failed) waiter?.reject(value);
      else waiter?.resolve(value);
    } else if ("release" in message) {
      for (const [number, times] of message.release) {
        const entry = given.get(number);
        if (entry) entry.times -= times;
        if (entry && entry.times <= 0) given.delete(number);
      }
    } else {
      settleLater(message.reply, new Promise((resolve) => resolve(run(message))));
    }
  };

  return {
    pack,
    unpack,
    receive: (row) => {
      for (const packed of split(row)) take(unpack(packed) as Message);
    },
    answer: (packed) => {
      try {
        return pack({ value: run(unpack(packed) as { call: number; args: unknown[] }), failed: false });
      } catch (error) {
        return pack({ value: error, failed: true });
      }
    },
  };
};
