/** Test files run side by side on one machine: no two of them may count on the same port. */
import { randomInt } from "node:crypto";
import { mkdir, writeFile } from "node:fs/promises";
import { createServer, type Server } from "node:net";
import { join } from "node:path";
import { setTimeout as pause } from "node:timers/promises";

// below those of the local network's services, and those that systems give to outgoing connections
const [LOWEST_PORT, HIGHEST_PORT] = [11_000, 19_000];

/** Held by whoever runs the exchange, and by whoever runs the Lightning daemon. */
const EXCHANGE_TURN_PORT = 5761;
const LIGHTNING_TURN_PORT = 10_010;

/** Nothing when the port is taken. */
const occupy = (port: number): Promise<Server | undefined> =>
  new Promise((resolve, reject) => {
    const server = createServer().listen(port, "127.0.0.1", () => resolve(server));
    server.on("error", (error: NodeJS.ErrnoException) =>
      error.code === "EADDRINUSE" ? resolve(undefined) : reject(error),
    );
  });

const vacate = (server: Server) => new Promise<void>((closed) => server.close(() => closed()));

/** A port for a program that will listen there later. */
export const freePort = async (): Promise<number> => {
  const port = randomInt(LOWEST_PORT, HIGHEST_PORT);
  const server = await occupy(port);
  if (!server) return freePort();
  await vacate(server);
  return port;
};

/** The full node that is configured in this directory gets a port of its own, in place of the usual one. */
export const giveNodeOwnPort = async (directory: string): Promise<void> => {
  await mkdir(directory, { recursive: true });
  await writeFile(join(directory, "vava.conf"), `rpcuser=a\nrpcpass=b\nrpclisten=127.0.0.1:${await freePort()}\n`);
};

const lockPort = async (port: number): Promise<() => Promise<void>> => {
  for (;;) {
    const turn = await occupy(port);
    if (turn) return () => vacate(turn);
    await pause(100);
  }
};

/** The exchange's page has but one address: waits until no other test uses it, and answers what lets the next one in. */
export const lockExchangePort = () => lockPort(EXCHANGE_TURN_PORT);

/** The same for the port of the Lightning daemon, for tests that have the application start it. */
export const lockLightningPort = () => lockPort(LIGHTNING_TURN_PORT);
