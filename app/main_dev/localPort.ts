/** Ports of this machine, which all its users share. */
import { randomInt } from "node:crypto";
import { once } from "node:events";
import { type AddressInfo, createServer, type Server, Socket } from "node:net";
import { requireOwnPeer } from "#app/config/ownPeer.ts";
import { required } from "#app/helpers/required.ts";
import { loadKoffi } from "./libtradec.ts";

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

const loadSystem = () => {
  const system = loadKoffi().load(null);
  return {
    openSocket: system.func("socket", "int", ["int", "int", "int"]),
    bind: system.func("bind", "int", ["int", "const uint8_t *", "uint32_t"]),
  };
};
let system: ReturnType<typeof loadSystem> | undefined;

const [INTERNET, STREAM, WITHOUT_WAITING, CLOSE_ON_EXEC] = [2, 1, 0o4000, 0o2000000];

/**
 * Returns a socket at a random address of this machine. Node's own ones let everybody bind another socket to the same address and
 * port before they connect: another user could write into our connection, and be gone before we look.
 */
const bindAlone = (): Socket => {
  system ??= loadSystem();
  const fd = system.openSocket(INTERNET, STREAM | WITHOUT_WAITING | CLOSE_ON_EXEC, 0);
  // reading would fail before it is connected
  const socket = new Socket({ fd, manualStart: true } as { fd: number });
  const address = Buffer.alloc(16);
  address.set([INTERNET, 0, 0, 0, 127, randomInt(256), randomInt(256), randomInt(1, 255)]);
  if (system.bind(fd, address, address.length) === 0) return socket;
  socket.destroy();
  throw new Error("There is no free port");
};

/**
 * Another user can keep the system from connecting for a minute. By then, the user of this application may have repeated what he
 * wanted, and an order would be placed twice.
 */
const PATIENCE_MS = 2_000;

/**
 * Connects to a program of this user. On Linux, another user can take a connection over although the right program listens:
 * he connects from its port to ours at the same time. So nothing may be sent before the other end is checked.
 */
export const connectToOwnProgram = async (port: number): Promise<Socket> => {
  const unconnected = process.platform === "linux" ? bindAlone() : new Socket();
  // an error also closes the connection, which is all that the caller needs to see
  const socket = unconnected.on("error", () => {}).connect({ port, host: "127.0.0.1" });
  // also limits the check, since he can make the system's list of connections very long
  const timer = setTimeout(() => socket.destroy(new Error(`No program answers at port ${port}`)), PATIENCE_MS);
  try {
    await once(socket, "connect");
    await requireOwnPeer(socket);
    return socket;
  } catch (error) {
    socket.destroy();
    throw error;
  } finally {
    clearTimeout(timer);
  }
};

/** More than Chromium opens to a proxy. */
const MAX_CONNECTIONS = 100;

/**
 * Passes the connections from programs of this user to a server, and returns its port. Another user could send so many requests that
 * the whole application stands still for seconds, and its user would repeat an order.
 */
export const listenToOwnPrograms = async (server: Server): Promise<number> => {
  const door = createServer({ pauseOnConnect: true }, async (client) => {
    client.on("error", () => {});
    const timer = setTimeout(() => client.destroy(), PATIENCE_MS);
    try {
      // the check looks for this address: with another one, he could use the port of a connection of this user
      if (client.remoteAddress !== "127.0.0.1") throw new Error("Chromium has another address");
      await requireOwnPeer(client);
      server.emit("connection", client);
      client.resume();
    } catch {
      client.destroy();
    } finally {
      clearTimeout(timer);
    }
  });
  door.maxConnections = MAX_CONNECTIONS;
  await once(door.listen(0, "127.0.0.1"), "listening");
  return (door.address() as AddressInfo).port;
};
