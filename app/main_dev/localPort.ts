/** Ports of this machine, which all its users share. */
import { randomInt } from "node:crypto";
import { once } from "node:events";
import { readFile } from "node:fs/promises";
import { type AddressInfo, connect, createServer, type Socket } from "node:net";
import { setTimeout as pause } from "node:timers/promises";
import { required } from "#app/helpers/required.ts";
import { type End, receivedBytes } from "./receivedBytes.ts";

/** Throws for an address such as "127.0.0.1:9110" that leads to another machine. */
export const requireLocalPort = (address: string): void => {
  if (!/^(127\.0\.0\.1|localhost|\[::1\]):\d+$/.test(address)) throw new Error(`${address} is no port of this machine`);
};

/** Returns the port if it is free, and for 0 any free one. */
const probe = async (port: number, host = "127.0.0.1"): Promise<number | undefined> => {
  const server = createServer().listen(port, host);
  try {
    await once(server, "listening");
  } catch {
    // not always EADDRINUSE: Windows denies the access to another user's port
    return undefined;
  }
  const found = server.address() as AddressInfo;
  await once(server.close(), "close");
  return found.port;
};

/** Whether another program has taken the port, even one that accepts no connections there. */
export const isInUse = async ({ hostname, port }: Pick<URL, "hostname" | "port">): Promise<boolean> =>
  // an IPv6 address has brackets in a URL
  (await probe(Number(port), hostname.replace(/[[\]]/g, ""))) === undefined;

/** Returns the given port, or any free one if another program uses it. */
export const findFreePort = async (wanted: number): Promise<number> =>
  (await probe(wanted)) ?? required(await probe(0), "free port");

/** An end of a connection as Linux lists it: the bytes of the address in reverse order, also in an IPv6 address. */
const listed = ({ address, port }: End): string => {
  const number = Buffer.from(address.split(".").map(Number)).reverse().toString("hex");
  return `(?:0{16}FFFF0000)?${number}:${port.toString(16).padStart(4, "0")}`;
};

/**
 * Throws unless a program of this user has accepted the connection, and nobody else has one with the same ends, or had one and
 * has written into ours. Linux lists both ends of each connection.
 */
const requireOwnPeer = async (socket: Socket, port: number) => {
  const own = { address: required(socket.localAddress, "address"), port: required(socket.localPort, "port") };
  const peer = { address: "127.0.0.1", port };
  // the fifth column after the addresses is the user id, which only counts while the seventh, the inode, is not 0
  const linesOf = (from: End, to: End) =>
    new RegExp(`: ${listed(from)} ${listed(to)} (?:\\S+ +){4}(\\d+) +\\d+ +(\\d+)`, "gi");
  const lists = () =>
    Promise.all(["tcp", "tcp6"].map((name) => readFile(`/proc/net/${name}`, "latin1").catch(() => "")));
  for (let tries = 0; tries < 250 && !socket.destroyed; tries++) {
    const list = (await lists()).join("\n");
    const [accepted, ...others] = list.matchAll(linesOf(peer, own));
    const isOnlyOne = others.length === 0 && [...list.matchAll(linesOf(own, peer))].length === 1;
    const [, owner, inode = "0"] = accepted ?? [];
    if (inode !== "0" && owner !== String(process.getuid?.())) break;
    if (inode !== "0" && isOnlyOne) {
      // our programs never send anything first, and we haven't
      if (receivedBytes(own, peer) || receivedBytes(peer, own) || socket.destroyed) break;
      return;
    }
    await pause(20);
  }
  throw new Error(`No program of this user has answered at port ${port}`);
};

/**
 * Connects to a program of this user. On Linux, another user can take a connection over although the right program listens:
 * he connects from its port to ours at the same time. So nothing may be sent before the other end is checked. He could also
 * write into the connection if he had prepared one with the same ends, and can hardly foresee ours.
 */
export const connectToOwnProgram = async (port: number): Promise<Socket> => {
  const localAddress =
    process.platform === "linux" ? `127.${randomInt(256)}.${randomInt(256)}.${randomInt(1, 255)}` : undefined;
  // an error also closes the connection, which is all that the caller needs to see
  const socket = connect({ port, host: "127.0.0.1", localAddress }).on("error", () => {});
  await once(socket, "connect");
  try {
    if (process.platform === "linux") await requireOwnPeer(socket, port);
    return socket;
  } catch (error) {
    socket.destroy();
    throw error;
  }
};
