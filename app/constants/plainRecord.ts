/**
 * The types of the daemons' messages in the page, derived from the generated types of the schemas; the converter is
 * `app/middleware/plainRecord.ts`.
 */
import type { Message } from "@bufbuild/protobuf";

type IsMap<V> = V extends Uint8Array | Message | unknown[] ? false : V extends object ? true : false;

type KeyOf<M, K extends keyof M> = K extends "$typeName" | "$unknown"
  ? never
  : K extends "private"
    ? "pb_private"
    : NonNullable<M[K]> extends unknown[]
      ? `${K & string}List`
      : IsMap<NonNullable<M[K]>> extends true
        ? `${K & string}Map`
        : K;

type ValueOf<V, Bytes> = V extends Uint8Array
  ? Bytes
  : V extends bigint | number
    ? number
    : V extends (infer E)[]
      ? ValueOf<E, Bytes>[]
      : V extends Message
        ? RecordOf<V, Bytes>
        : V extends object
          ? [key: keyof V extends number ? number : string, value: ValueOf<V[keyof V], Bytes>][]
          : V;

/** A message `M` with its byte fields as `Bytes`. */
export type RecordOf<M, Bytes> = { [K in keyof M as KeyOf<M, K>]: ValueOf<M[K], Bytes> };

/** With byte fields as base64 text. */
export type PlainMessage<M extends Message> = RecordOf<M, string>;
