/** Sends messages to the parent process: the gRPC server's port, and the issued client certificate. */
import { write } from "node:fs";

const VERSION = 1;

const frame = (name: string, payload: string): Buffer => {
  const nameBytes = Buffer.from(name);
  const payloadBytes = Buffer.from(payload);
  const length = Buffer.alloc(4);
  length.writeUInt32LE(payloadBytes.length);
  return Buffer.concat([Buffer.of(VERSION, nameBytes.length), nameBytes, length, payloadBytes]);
};

/** If the parent has stopped reading, the daemon continues. */
export const tellParent = (descriptor: number, name: string, payload: string): Promise<void> =>
  new Promise((resolve) => write(descriptor, frame(name, payload), () => resolve()));
