/**
 * The binary form of a value: a header of three numbers (the total length, the length of the text, the number of
 * placeholders), the value as JSON text, and the bytes of its arrays.
 *
 * Functions and promises are not copied but sent as names; `Handles` assigns the names and resolves them.
 */

export type Callable = (...args: unknown[]) => unknown;

export type Handles = {
  /** Assigns a name to a local function, and tells whether it always returns a promise. */
  give: (work: Callable) => [number: number, answersLater: boolean];
  /** Returns a function that calls the other side's function with that name. */
  hold: (number: number, answersLater: boolean) => Callable;
  /** Assigns a name to a local promise, whose result is sent later. */
  promise: (item: unknown) => string;
  /** Returns a promise for the result of the other side's promise with that name. */
  outcome: (name: string) => Promise<unknown>;
};

// An object with this single key is a placeholder for a value that JSON does not support.
const MARK = "$$";
type Marked = { [MARK]: [kind: string, ...data: unknown[]] };

const views = { Uint8Array, Uint8ClampedArray, Int8Array, Uint16Array, Int16Array, Uint32Array, Int32Array };
const widerViews = { Float32Array, Float64Array, BigInt64Array, BigUint64Array };
const arrays: Record<string, new (buffer: ArrayBuffer) => ArrayBufferView> = { ...views, ...widerViews };

export const pack = (value: unknown, { give, promise }: Handles): Uint8Array => {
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
    if (typeof item === "function") return mark("function", ...give(item as Callable));
    if (typeof item === "symbol") throw new Error("A symbol can't cross to the other side.");
    if (Array.isArray(item)) return item.map(copy);
    if (ArrayBuffer.isView(item) || item instanceof ArrayBuffer) {
      const bytes = ArrayBuffer.isView(item)
        ? new Uint8Array(item.buffer, item.byteOffset, item.byteLength)
        : new Uint8Array(item);
      const start = size;
      pieces.push(bytes);
      size += bytes.length;
      // a Node Buffer arrives as a plain Uint8Array
      const name = item.constructor.name in arrays ? item.constructor.name : "Uint8Array";
      return mark("bytes", start, bytes.length, item instanceof ArrayBuffer ? "" : name);
    }
    if (item instanceof Error) return mark("error", String(item.message));
    if (item instanceof Date) return mark("date", item.getTime());
    if (item instanceof Map) return mark("map", [...item].map(copy));
    if (item instanceof Set) return mark("set", [...item].map(copy));
    if (typeof (item as PromiseLike<unknown>).then === "function") return mark("promise", promise(item));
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

export const unpack = (packed: Uint8Array, { hold, outcome }: Handles): unknown => {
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
    if (kind === "record") return Object.fromEntries((data[0] as [string, unknown][]).map(([k, v]) => [k, restore(v)]));
    if (kind === "promise") return outcome(data[0] as string);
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

/** Splits several packed values in a row: each begins with its length. */
export const split = function* (row: Uint8Array): Generator<Uint8Array> {
  for (let at = 0; at < row.length; ) {
    const length = new DataView(row.buffer, row.byteOffset + at).getUint32(0);
    yield row.subarray(at, at + length);
    at += length;
  }
};
