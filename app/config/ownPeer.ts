import { readFile } from "node:fs/promises";
import type { Socket } from "node:net";
import { setTimeout as pause } from "node:timers/promises";

const toHex = (port = 0) => port.toString(16).toUpperCase().padStart(4, "0");

let reading: Promise<unknown> = Promise.resolve();
let next: Promise<string> | undefined;

/**
 * The system's list of connections, read after this call. One at a time, for all who wait: another user can make it very long, and
 * have many connections checked.
 */
const readConnections = (): Promise<string> => {
  next ??= reading.then(() => {
    next = undefined;
    const list = readFile("/proc/net/tcp", "latin1");
    reading = list.catch(() => {});
    return list;
  });
  return next;
};

/** The fifth column after the addresses is the user id, which only counts while the seventh, the inode, is not 0. */
const OWNER = /^ (?:\S+ +){4}(\d+) +\d+ +[1-9]/;

const findOwner = (list: string, ends: string): string | undefined => {
  for (let at = list.indexOf(ends); at >= 0; at = list.indexOf(ends, at + 1)) {
    const owner = OWNER.exec(list.slice(at + ends.length, at + 200))?.[1];
    if (owner) return owner;
  }
};

/**
 * Throws unless a program of this user has accepted the connection to 127.0.0.1. Only Linux lets another user take it over
 * although the right program listens, and lists both ends.
 *
 * Also throws if it has already sent something, which our programs never do first: another user could have sent that, closed
 * the connection, and opened one with the same two ports to the right program, which is then listed instead.
 */
export const requireOwnPeer = async (socket: Socket): Promise<void> => {
  if (process.platform !== "linux") return;
  const port = socket.remotePort;
  const own = Buffer.from((socket.localAddress ?? "").split(".").map(Number)).reverse();
  const ends = `0100007F:${toHex(port)} ${own.toString("hex").toUpperCase()}:${toHex(socket.localPort)}`;
  for (let tries = 0; tries < 100 && !socket.destroyed; tries++) {
    const owner = findOwner(await readConnections(), ends);
    if (owner === String(process.getuid?.()) && !socket.destroyed && socket.bytesRead === 0) return;
    if (owner) break;
    await pause(20);
  }
  throw new Error(`No program of this user has answered at port ${port}`);
};
