/** Ports of this machine, which all its users share. */
import { randomInt } from "node:crypto";
import { once } from "node:events";
import { type AddressInfo, createServer } from "node:net";

/** Throws for an address such as "127.0.0.1:9110" that leads to another machine. */
export const requireLocalPort = (address: string): void => {
  if (!/^(127\.0\.0\.1|localhost|\[::1\]):\d+$/.test(address)) throw new Error(`${address} is no port of this machine`);
};

/** Whether another program has taken the port, even one that accepts no connections there. */
export const isInUse = async ({ hostname, port }: Pick<URL, "hostname" | "port">): Promise<boolean> => {
  // an IPv6 address has brackets in a URL
  const server = createServer().listen(Number(port), hostname.replace(/[[\]]/g, ""));
  try {
    await once(server, "listening");
  } catch {
    // not always EADDRINUSE: Windows denies the access to another user's port
    return true;
  }
  await once(server.close(), "close");
  return false;
};

/** Returns the given port, or any free one if another program uses it. */
export const findFreePort = async (wanted: number): Promise<number> => {
  if (wanted !== 0 && !(await isInUse({ hostname: "127.0.0.1", port: String(wanted) }))) return wanted;
  const server = createServer().listen(0, "localhost");
  await once(server, "listening");
  const { port } = server.address() as AddressInfo;
  await once(server.close(), "close");
  return port;
};

/**
 * Returns a random address of this machine for one connection or server. A user who can guess where a connection comes from
 * can take it over, although the right program listens: he connects from its port to that address at the same time. On
 * macOS, there is only one address.
 */
export const randomLocalAddress = (): string =>
  process.platform === "darwin" ? "127.0.0.1" : `127.${randomInt(256)}.${randomInt(256)}.${randomInt(1, 255)}`;
