/**
 * The protocol between the exchange library (`libtradec.c`) and its program: one call at a time, each preceded by its
 * length as a little-endian number.
 */
import type { Duplex } from "node:stream";

/** Returns the answer, which is sent as JSON; undefined gives an empty reply. */
export type Call = (name: string, params: unknown) => Promise<unknown>;

const LENGTH_BYTES = 4;

const replyTo = async (request: string, call: Call): Promise<{ result: number; text: string }> => {
  try {
    const { function: name, params } = JSON.parse(request);
    const answer = await call(name, params);
    return { result: 0, text: answer === undefined ? "" : JSON.stringify(answer) };
  } catch (error) {
    return { result: 1, text: JSON.stringify({ error: (error as Error).message }) };
  }
};

/** Answers calls until the connection closes. */
export const answerCalls = async (line: Duplex, call: Call): Promise<void> => {
  let received = Buffer.alloc(0);
  for await (const piece of line) {
    received = Buffer.concat([received, piece]);
    if (received.length < LENGTH_BYTES) continue;
    const end = LENGTH_BYTES + received.readUInt32LE();
    if (received.length < end) continue;
    const { result, text } = await replyTo(received.toString("utf8", LENGTH_BYTES, end), call);
    received = received.subarray(end);
    const head = Buffer.alloc(2 * LENGTH_BYTES);
    head.writeInt32LE(result);
    head.writeUInt32LE(Buffer.byteLength(text), LENGTH_BYTES);
    line.write(Buffer.concat([head, Buffer.from(text)]));
  }
};
