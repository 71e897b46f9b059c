/**
 * A message to or from a Trezor as the bridge program carries it: hexadecimal text of its type (2 bytes), its length (4
 * bytes) and the message itself.
 */

import type { DescMessage, MessageInitShape, MessageShape } from "@bufbuild/protobuf";
import { create, fromBinary, toBinary } from "@bufbuild/protobuf";
import { hexToBytes, rawToHex } from "#app/helpers/byteActions.ts";
import { required } from "#app/helpers/required.ts";
import { ReplySchema, RequestSchema } from "./gen/trezor_pb.ts";

// Far from the numbers of the commands that devices on sale know: none of them can take our messages for one of its own.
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

/** Fails on whatever is not a whole message of this type. */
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
