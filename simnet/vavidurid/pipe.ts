/** The frames by which the daemon tells its parent where it listens and which client certificate it issued. */
import { write } from "node:fs";

const VERSION = 1;

export const frame = (name: string, payload: string): Buffer => {
  const nameBytes = Buffer.from(name);
  const payloadBytes = Buffer.from(payload);
  const length = Buffer.alloc(4);
  length.writeUInt32LE(payloadBytes.length);
  return Buffer.concat([Buffer.of(VERSION, nameBytes.length), nameBytes, length, payloadBytes]);
};

/** A parent that no longer reads does not stop the daemon. */
export const tellParent = (descriptor: number, name: string, payload: string): Promise<void> =>
  new Promise((resolve) => write(descriptor, frame(name, payload), () => resolve()));
