/**
 * The format in which the bridge program passes a message to or from a Trezor: hexadecimal text of the type (2 bytes),
 * the length (4 bytes) and the message itself.
 */

import type { DescMessage, MessageInitShape, MessageShape } from "@bufbuild/protobuf";
import { create, fromBinary, toBinary } from "@bufbuild/protobuf";
import { hexToBytes, rawToHex } from "#app/helpers/byteActions.ts";
import { required } from "#app/helpers/required.ts";
import { ReplySchema, RequestSchema } from "./gen/trezor_pb.ts";

// These numbers are not used by devices on sale, so that none of them mistakes our messages for its own commands.
const types = new Map<DescMessage, number>([
  [RequestSchema, 60000],
  [ReplySchema, 60001],
]);

const HEAD = 6;

export const writeFrame = <Schema extends typeof RequestSchema | typeof ReplySchema>(
  schema: Schema,
  message: MessageInitShape<Schema>,
): string => {
  const body = toBinary(schema, create(schema, message));
  const frame = new Uint8Array(HEAD + body.length);
  const head = new DataView(frame.buffer);
  head.setUint16(0, required(types.get(schema), "number of this message"));
  head.setUint32(2, body.length);
  frame.set(body, HEAD);
  return rawToHex(frame);
};

/** Throws unless the text is one complete message of this type. */
export const readFrame = <Schema extends typeof RequestSchema | typeof ReplySchema>(
  schema: Schema,
  text: string,
): MessageShape<Schema> => {
  const frame = hexToBytes(text.trim());
  const head = new DataView(frame.buffer);
  if (frame.length < HEAD || frame.length - HEAD !== head.getUint32(2)) throw new Error("damaged message");
  if (head.getUint16(0) !== types.get(schema)) throw new Error("unknown message: the device doesn't know this coin");
  return fromBinary(schema, frame.subarray(HEAD));
};
