/** Assigns ports to the tests, which run in parallel on one machine and must not use the same one. */
import { randomInt } from "node:crypto";
import { mkdir, writeFile } from "node:fs/promises";
import { createServer, type Server } from "node:net";
import { join } from "node:path";
import { setTimeout as pause } from "node:timers/promises";

// below those of the local network's services, and those that systems assign to outgoing connections
const [LOWEST_PORT, HIGHEST_PORT] = [11_000, 19_000];

/** A lock: a test occupies this port while it uses the exchange. */
const EXCHANGE_TURN_PORT = 5761;

/** Returns undefined when the port is in use. */
const occupy = (port: number): Promise<Server | undefined> =>
  new Promise((resolve, reject) => {
    const server = createServer().listen(port, "127.0.0.1", () => resolve(server));
    server.on("error", (error: NodeJS.ErrnoException) =>
      error.code === "EADDRINUSE" ? resolve(undefined) : reject(error),
    );
  });

const vacate = (server: Server) => new Promise<void>((closed) => server.close(() => closed()));

/** Returns a free port for a program that will be started later. */
export const freePort = async (): Promise<number> => {
  const port = randomInt(LOWEST_PORT, HIGHEST_PORT);
  const server = await occupy(port);
  if (!server) return freePort();
  await vacate(server);
  return port;
};

/** Configures another port than the default one for the full node in this directory. */
export const giveNodeOwnPort = async (directory: string): Promise<void> => {
  await mkdir(directory, { recursive: true });
  await writeFile(join(directory, "vava.conf"), `rpcuser=a\nrpcpass=b\nrpclisten=127.0.0.1:${await freePort()}\n`);
};

/** Waits until no other test uses the exchange's page, whose port is fixed, and returns a function that releases it. */
export const lockExchangePort = async (): Promise<() => Promise<void>> => {
  for (;;) {
    const turn = await occupy(EXCHANGE_TURN_PORT);
    if (turn) return () => vacate(turn);
    await pause(100);
  }
};
