/**
 * The only converter from the daemons' messages to the records that the page uses.
 *
 * It decodes the bytes directly into the record, guided by the generated schema: one key per field in lower camel case,
 * `…List` for repeated fields, `…Map` for maps as lists of pairs, `pb_private` for a field `private`; enumerations and
 * 64-bit integers as numbers, except ids that the schema marks as text; absent scalars as zero values, absent messages
 * as absent keys. Bytes become base64 text in a plain record; in a raw one they remain views of the message, for
 * callers that convert them otherwise.
 */
import type { DescField, DescMessage, MessageShape } from "@bufbuild/protobuf";
import { ScalarType } from "@bufbuild/protobuf";
import { BinaryReader, WireType } from "@bufbuild/protobuf/wire";
import { base64 } from "@scure/base";
import type { RecordOf } from "#app/constants/plainRecord.ts";

export type PlainRecord<D extends DescMessage> = RecordOf<MessageShape<D>, string>;
export type RawRecord<D extends DescMessage> = RecordOf<MessageShape<D>, Uint8Array>;

type Draft = Record<string, unknown>;
type ReadValue = (reader: BinaryReader) => unknown;
type Field = { key: string; isList: boolean; isPackable: boolean; read: ReadValue };
type Layout = { fields: (Field | undefined)[]; zeros: Draft; lists: string[] };

const scalarReader = (scalar: ScalarType): { read: ReadValue; zero: unknown } => {
  switch (scalar) {
    case ScalarType.STRING:
      return { read: (reader) => reader.string(), zero: "" };
    case ScalarType.BOOL:
      return { read: (reader) => reader.bool(), zero: false };
    case ScalarType.INT32:
      return { read: (reader) => reader.int32(), zero: 0 };
    case ScalarType.SINT32:
      return { read: (reader) => reader.sint32(), zero: 0 };
    case ScalarType.UINT32:
      return { read: (reader) => reader.uint32(), zero: 0 };
    // amounts and times: far below 2^53
    case ScalarType.INT64:
      return { read: (reader) => Number(reader.int64()), zero: 0 };
    case ScalarType.UINT64:
      return { read: (reader) => Number(reader.uint64()), zero: 0 };
    case ScalarType.DOUBLE:
      return { read: (reader) => reader.double(), zero: 0 };
    default:
      throw new TypeError(`no plain form for a field of the kind ${ScalarType[scalar]}`);
  }
};

/** Ids that use all of their 64 bits. */
const longTextReader = (scalar: ScalarType): { read: ReadValue; zero: unknown } => ({
  read: (reader) => String(scalar === ScalarType.INT64 ? reader.int64() : reader.uint64()),
  zero: "0",
});

const createReader = <Bytes>(bytesAs: (bytes: Uint8Array) => Bytes) => {
  const layouts = new Map<DescMessage, Layout>();
  const readBytes: ReadValue = (reader) => bytesAs(reader.bytes());

  const valueReader = (field: DescField): { read: ReadValue; zero: unknown } => {
    if (field.message) {
      const { message } = field;
      return { read: (reader) => readMessage(message, reader, reader.uint32() + reader.pos), zero: undefined };
    }
    if (field.enum) return { read: (reader) => reader.int32(), zero: 0 };
    if (field.scalar === ScalarType.BYTES) return { read: readBytes, zero: bytesAs(new Uint8Array(0)) };
    const isLongText = (field.fieldKind === "scalar" || field.fieldKind === "list") && field.longAsString;
    return (isLongText ? longTextReader : scalarReader)(field.scalar as ScalarType);
  };

  /** In the encoded message, each pair of a map is a message of its own, and zero values may be omitted. */
  const pairReader = (field: DescField & { fieldKind: "map" }): ReadValue => {
    const key = scalarReader(field.mapKey);
    const value = valueReader(field);
    const zero = () => (field.message ? readMessage(field.message, new BinaryReader(new Uint8Array()), 0) : value.zero);
    return (reader) => {
      const end = reader.uint32() + reader.pos;
      const pair: [key: unknown, value: unknown] = [key.zero, undefined];
      while (reader.pos < end) {
        const [number, wireType] = reader.tag();
        if (number === 1) pair[0] = key.read(reader);
        else if (number === 2) pair[1] = value.read(reader);
        else reader.skip(wireType, number);
      }
      pair[1] ??= zero();
      return pair;
    };
  };

  const keyOf = ({ fieldKind, localName }: DescField): string => {
    if (fieldKind === "list") return `${localName}List`;
    if (fieldKind === "map") return `${localName}Map`;
    return localName === "private" ? "pb_private" : localName;
  };

  const layoutOf = (schema: DescMessage): Layout => {
    const known = layouts.get(schema);
    if (known) return known;
    const layout: Layout = { fields: [], zeros: {}, lists: [] };
    for (const field of schema.fields) {
      const isMap = field.fieldKind === "map";
      const isList = isMap || field.fieldKind === "list";
      const key = keyOf(field);
      const { read, zero } = isMap ? { read: pairReader(field), zero: undefined } : valueReader(field);
      if (isList) layout.lists.push(key);
      if (isList || zero !== undefined) layout.zeros[key] = zero;
      const isPackable =
        field.fieldKind === "list" &&
        !field.message &&
        field.scalar !== ScalarType.STRING &&
        field.scalar !== ScalarType.BYTES;
      layout.fields[field.number] = { key, isList, isPackable, read };
    }
    layouts.set(schema, layout);
    return layout;
  };

  const readMessage = (schema: DescMessage, reader: BinaryReader, end: number): Draft => {
    const { fields, zeros, lists } = layoutOf(schema);
    const record: Draft = { ...zeros };
    for (const key of lists) record[key] = [];
    while (reader.pos < end) {
      const [number, wireType] = reader.tag();
      const field = fields[number];
      if (!field) reader.skip(wireType, number);
      else if (!field.isList) record[field.key] = field.read(reader);
      else if (field.isPackable && wireType === WireType.LengthDelimited) {
        const values = record[field.key] as unknown[];
        for (const stop = reader.uint32() + reader.pos; reader.pos < stop; ) values.push(field.read(reader));
      } else (record[field.key] as unknown[]).push(field.read(reader));
    }
    if (reader.pos > end) throw new RangeError(`${schema.typeName} ends early`);
    return record;
  };

  return <D extends DescMessage>(schema: D, bytes: Uint8Array) =>
    readMessage(schema, new BinaryReader(bytes), bytes.length) as RecordOf<MessageShape<D>, Bytes>;
};

export const readPlain = createReader(base64.encode);

/** The byte fields are views: copy them before passing them on, or the whole message is sent along. */
export const readRaw = createReader((bytes) => bytes);
