/**
 * How values cross between a page and its bridge, in both directions: data as copies, functions and promises as
 * handles that stay callable, an error as its message alone. Runs on both sides.
 */

type Callable = (...args: unknown[]) => unknown;

type Message =
  /** Runs the receiver's function; the outcome is sent back under the name `reply`. */
  | { call: number; args: unknown[]; reply: string }
  /** The outcome of a call or of a promise. */
  | { settle: string; value: unknown; failed: boolean }
  /** Functions that the sender no longer holds, and how often each had been given to it. */
  | { release: [number, number][] };

type Outcome = { value: unknown; failed: boolean };

export type Crossing = {
  pack: (value: unknown) => Uint8Array;
  unpack: (packed: Uint8Array) => unknown;
  /** Takes what the other side posted: any number of packed messages in a row. */
  receive: (packed: Uint8Array) => void;
  /** Runs a packed call at once and answers its packed outcome. */
  answer: (packed: Uint8Array) => Uint8Array;
};

// A record with this one key stands for a value that JSON doesn't have.
const MARK = "$$";
type Marked = { [MARK]: [kind: string, ...data: unknown[]] };

const views = { Uint8Array, Uint8ClampedArray, Int8Array, Uint16Array, Int16Array, Uint32Array, Int32Array };
const widerViews = { Float32Array, Float64Array, BigInt64Array, BigUint64Array };
const arrays: Record<string, new (buffer: ArrayBuffer) => ArrayBufferView> = { ...views, ...widerViews };

const isAsync = (work: Callable): boolean => work.constructor.name === "AsyncFunction";

/** Cuts a row of packed values apart: each begins with its length. */
const split = function* (row: Uint8Array): Generator<Uint8Array> {
  for (let at = 0; at < row.length; ) {
    const length = new DataView(row.buffer, row.byteOffset + at).getUint32(0);
    yield row.subarray(at, at + length);
    at += length;
  }
};

/**
 * @param post sends a packed message, in order, without waiting
 * @param ask  sends a packed call and waits for its packed outcome; a side that can't wait leaves it out, and every
 *             function it is given answers with a promise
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

  const give = (work: Callable): Marked => {
    const number = numbers.get(work) ?? ++last;
    numbers.set(work, number);
    given.set(number, { work, times: (given.get(number)?.times ?? 0) + 1 });
    return { [MARK]: ["function", number, isAsync(work)] };
  };

  const hold = (number: number, answersLater: boolean): Callable => {
    const entry = held.get(number);
    const known = entry?.work.deref();
    if (entry && known) {
      entry.times += 1;
      return known;
    }
    const askLater: Callable = (...args) => {
      const reply = `call ${++last}`;
      const outcome = new Promise((resolve, reject) => waiting.set(reply, { resolve, reject }));
      tell({ call: number, args, reply });
      return outcome;
    };
    // a function that answered with a promise once is taken to do so always: nobody needs to stand still for it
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

  const settleLater = (reply: string, outcome: unknown) => {
    Promise.resolve(outcome)
      .then((value) => tell({ settle: reply, value, failed: false }))
      .catch((error) => tell({ settle: reply, value: error, failed: true }));
  };

  const pack = (value: unknown): Uint8Array => {
    const pieces: Uint8Array[] = [];
    let size = 0;
    let marks = 0;
    const mark = (kind: string, ...data: unknown[]): Marked => {
      marks += 1;
      return { [MARK]: [kind, ...data] };
    };
    const copy = (item: unknown): unknown => {
      if (item === null || typeof item === "string" || typeof item === "boolean") return item;
      if (typeof item === "number")
        return Number.isFinite(item) && !Object.is(item, -0)
          ? item
          : mark("number", `${Object.is(item, -0) ? "-0" : item}`);
      if (typeof item === "undefined") return mark("undefined");
      if (typeof item === "bigint") return mark("bigint", String(item));
      if (typeof item === "function") {
        marks += 1;
        return give(item as Callable);
      }
      if (typeof item === "symbol") throw new Error("A symbol can't cross to the other side.");
      if (Array.isArray(item)) return item.map(copy);
      if (ArrayBuffer.isView(item) || item instanceof ArrayBuffer) {
        const bytes = ArrayBuffer.isView(item)
          ? new Uint8Array(item.buffer, item.byteOffset, item.byteLength)
          : new Uint8Array(item);
        const start = size;
        pieces.push(bytes);
        size += bytes.length;
        // Node's Buffer arrives as what it extends
        const name = item.constructor.name in arrays ? item.constructor.name : "Uint8Array";
        return mark("bytes", start, bytes.length, item instanceof ArrayBuffer ? "" : name);
      }
      if (item instanceof Error) return mark("error", String(item.message));
      if (item instanceof Date) return mark("date", item.getTime());
      if (item instanceof Map) return mark("map", [...item].map(copy));
      if (item instanceof Set) return mark("set", [...item].map(copy));
      if (typeof (item as PromiseLike<unknown>).then === "function") {
        const reply = `promise ${++last}`;
        settleLater(reply, item);
        return mark("promise", reply);
      }
      const record: Record<string, unknown> = {};
      for (const key of Object.keys(item)) record[key] = copy((item as Record<string, unknown>)[key]);
      return MARK in record ? mark("record", Object.entries(record)) : record;
    };
    const text = new TextEncoder().encode(JSON.stringify(copy(value)));
    const packed = new Uint8Array(12 + text.length + size);
    const head = new DataView(packed.buffer);
    head.setUint32(0, packed.length);
    head.setUint32(4, text.length);
    head.setUint32(8, marks);
    packed.set(text, 12);
    let at = 12 + text.length;
    for (const piece of pieces) {
      packed.set(piece, at);
      at += piece.length;
    }
    return packed;
  };

  const unpack = (packed: Uint8Array): unknown => {
    const head = new DataView(packed.buffer, packed.byteOffset);
    const textEnd = 12 + head.getUint32(4);
    const value: unknown = JSON.parse(new TextDecoder().decode(packed.subarray(12, textEnd)));
    const restored = ([kind, ...data]: Marked[typeof MARK]): unknown => {
      if (kind === "undefined") return undefined;
      if (kind === "number") return Number(data[0]);
      if (kind === "bigint") return BigInt(data[0] as string);
      if (kind === "function") return hold(data[0] as number, data[1] as boolean);
      if (kind === "error") return new Error(data[0] as string);
      if (kind === "date") return new Date(data[0] as number);
      if (kind === "map") return new Map(restore(data[0]) as [unknown, unknown][]);
      if (kind === "set") return new Set(restore(data[0]) as unknown[]);
      if (kind === "record")
        return Object.fromEntries((data[0] as [string, unknown][]).map(([k, v]) => [k, restore(v)]));
      if (kind === "promise") {
        return new Promise((resolve, reject) => waiting.set(data[0] as string, { resolve, reject }));
      }
      const [start, length, name] = data as [number, number, string];
      const bytes = packed.slice(textEnd + start, textEnd + start + length);
      const View = arrays[name];
      return View ? new View(bytes.buffer as ArrayBuffer) : bytes.buffer;
    };
    const restore = (item: unknown): unknown => {
      if (typeof item !== "object" || item === null) return item;
      if (MARK in item) return restored((item as Marked)[MARK]);
      const record = item as Record<string, unknown>;
      for (const key in record) if (typeof record[key] === "object") record[key] = restore(record[key]);
      return record;
    };
    return head.getUint32(8) > 0 ? restore(value) : value;
  };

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
