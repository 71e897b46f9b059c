/**
 * The only way from the exchange's window to the exchange: a SOCKS5 server (RFC 1928) that leads nowhere else. Chromium
 * doesn't check whose program answers, and sends an unanswered request again, such as a login, to any program that has the
 * exchange's port by then. This server keeps its own port until the application exits.
 */
import { randomInt } from "node:crypto";
import { once } from "node:events";
import { type AddressInfo, createServer, type Socket } from "node:net";
import { pipeline } from "node:stream/promises";
import { connectToExchange, DEX_LOCALPAGE } from "./dex.ts";

const { hostname, port } = new URL(`http://${DEX_LOCALPAGE}`);

const GREETING = Buffer.from([5, 1, 0]);
const GREETING_ANSWER = Buffer.from([5, 0]);
const REQUEST = Buffer.concat([
  Buffer.from([5, 1, 0, 3, hostname.length]),
  Buffer.from(hostname),
  Buffer.from([Number(port) >> 8, Number(port) & 255]),
]);
const REQUEST_ANSWER = Buffer.from([5, 0, 0, 1, 0, 0, 0, 0, 0, 0]);

const expectMessage = async (client: Socket, expected: Buffer) => {
  const [message] = await once(client, "data");
  if (!expected.equals(message)) throw new Error("This proxy only leads to the exchange");
};

const serve = async (client: Socket) => {
  await expectMessage(client, GREETING);
  client.write(GREETING_ANSWER);
  await expectMessage(client, REQUEST);
  const exchange = await connectToExchange();
  client.write(REQUEST_ANSWER);
  await pipeline(client, exchange, client);
};

/** An address that no other user can guess, and occupy before the server does. macOS has only one. */
const randomLocalAddress = () =>
  process.platform === "darwin" ? "127.0.0.1" : `127.${randomInt(256)}.${randomInt(256)}.${randomInt(1, 255)}`;

/** Returns the proxy's address, as Chromium expects it. */
export const openExchangeProxy = async (): Promise<string> => {
  const server = createServer((client) => {
    // Chromium reports a failed connection to the page
    client.on("error", () => {});
    serve(client).catch(() => client.destroy());
  });
  await once(server.listen(0, randomLocalAddress()), "listening");
  const { address, port } = server.address() as AddressInfo;
  return `socks5://${address}:${port}`;
};
