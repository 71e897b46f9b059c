/**
 * The ports and the certificate of a network's services, which stay the same, since wallets remember the hosts. If
 * several programs want to serve one network, the first one does, and the next one takes over when it exits.
 */
import { randomBytes, randomInt } from "node:crypto";
import { linkSync, mkdirSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import type { RequestListener } from "node:http";
import { createServer, type Server } from "node:https";
import { join } from "node:path";
import { setTimeout as pause } from "node:timers/promises";
import { connect, type TLSSocket } from "node:tls";
import type { Identity } from "#simnet/daemon/certificates.ts";
import { selfSigned } from "#simnet/daemon/certificates.ts";

export type Place = Identity & {
  /** The port of the first service; the others use the following ports. */
  port: number;
};

const HOST = "127.0.0.1";

// below the ports that systems assign to outgoing connections
const [LOWEST_PORT, HIGHEST_PORT] = [20_000, 32_000];

export const hostAt = ({ port }: Pick<Place, "port">, index: number): string => `${HOST}:${port + index}`;

const fileIn = (directory: string): string => join(directory, "services.json");

const read = (directory: string): Place | undefined => {
  try {
    return JSON.parse(readFileSync(fileIn(directory), "utf8"));
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === "ENOENT") return undefined;
    throw error;
  }
};

/** Returns the network's stored ports and certificate, or creates new ones. */
const findPlace = async (directory: string): Promise<Place> => {
  const known = read(directory);
  if (known) return known;
  const place: Place = { port: randomInt(LOWEST_PORT, HIGHEST_PORT), ...(await selfSigned("Services")) };
  mkdirSync(directory, { recursive: true });
  const draft = join(directory, `.${randomBytes(8).toString("hex")}`);
  writeFileSync(draft, JSON.stringify(place), { mode: 0o600 });
  try {
    // a hard link appears with its complete content, or fails when another program was faster
    linkSync(draft, fileIn(directory));
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== "EEXIST") throw error;
  } finally {
    rmSync(draft);
  }
  return read(directory) ?? findPlace(directory);
};

/** Returns undefined when one of the ports is in use. */
const listen = async (place: Place, listeners: readonly RequestListener[]): Promise<Server[] | undefined> => {
  const servers: Server[] = [];
  try {
    for (const [index, listener] of listeners.entries()) {
      const server = createServer({ cert: place.certificate, key: place.key }, listener);
      await new Promise<void>((resolve, reject) => {
        server.once("error", reject);
        server.listen(place.port + index, HOST, resolve);
      });
      servers.push(server);
    }
    return servers;
  } catch (error) {
    for (const server of servers) server.close();
    if ((error as NodeJS.ErrnoException).code !== "EADDRINUSE") throw error;
  }
};

const PATIENCE_MS = 2000;

/** Connects to the program that serves the network; returns undefined when the port belongs to another program. */
const reachServer = ({ port, certificate }: Place): Promise<TLSSocket | undefined> =>
  new Promise((resolve) => {
    const socket = connect({ host: HOST, port, ca: certificate }, () => resolve(socket.setTimeout(0)));
    socket.setTimeout(PATIENCE_MS, () => socket.destroy());
    socket.on("error", () => {});
    socket.on("close", () => resolve(undefined));
  });

const RETRY_MS = 500;

/**
 * Resolves as soon as some program serves the network. Returns its ports and certificate, and a function that stops
 * serving or waiting.
 */
export const serveAt = async (
  directory: string,
  listeners: (place: Place) => readonly RequestListener[],
): Promise<{ place: Place; leave: () => void }> => {
  let hasLeft = false;
  let servers: Server[] = [];
  let line: TLSSocket | undefined;

  /** Starts to serve, or waits until the serving program exits. */
  const tryToServe = async (place: Place): Promise<boolean> => {
    servers = (await listen(place, listeners(place))) ?? [];
    if (servers.length > 0) return true;
    line = await reachServer(place);
    line?.once("close", () => takeOver(place));
    return line !== undefined;
  };
  const takeOver = async (place: Place): Promise<void> => {
    while (!hasLeft && !(await tryToServe(place))) await pause(RETRY_MS);
  };
  const leave = (): void => {
    hasLeft = true;
    line?.destroy();
    for (const server of servers) {
      server.closeAllConnections();
      server.close();
    }
  };

  for (;;) {
    const wasKnown = read(directory) !== undefined;
    const place = await findPlace(directory);
    if (await tryToServe(place)) return { place, leave };
    // the wallet may have been started with the old ports
    if (wasKnown) console.error("Another program took the place of the local network's services: restart Quelmont.");
    rmSync(fileIn(directory), { force: true });
  }
};
