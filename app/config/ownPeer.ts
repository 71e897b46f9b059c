import { readFile } from "node:fs/promises";
import type { Socket } from "node:net";
import { setTimeout as pause } from "node:timers/promises";

const toHex = (port = 0) => port.toString(16).toUpperCase().padStart(4, "0");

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
  // the fifth column after the addresses is the user id, which only counts while the seventh, the inode, is not 0
  const line = new RegExp(`${ends} (?:\\S+ +){4}(\\d+) +\\d+ +[1-9]`);
  for (let tries = 0; tries < 100 && !socket.destroyed; tries++) {
    const owner = line.exec(await readFile("/proc/net/tcp", "latin1"))?.[1];
    if (owner === String(process.getuid?.()) && !socket.destroyed && socket.bytesRead === 0) return;
    if (owner) break;
    await pause(20);
  }
  throw new Error(`No program of this user has answered at port ${port}`);
};
