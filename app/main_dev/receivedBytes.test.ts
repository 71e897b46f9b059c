/*
 * Opens a real connection within this machine and asks `receivedBytes` about both of its ends.
 */
import { once } from "node:events";
import { type AddressInfo, connect, createServer } from "node:net";
import { expect, it, onTestFinished, vi } from "vitest";
import { receivedBytes } from "./receivedBytes.ts";

it.runIf(process.platform === "linux")("tells what each end of a connection has received", async () => {
  // The server sends 5 bytes at once. Without a listener, a connection error during the cleanup
  // would be thrown.
  const server = createServer((client) => void client.on("error", () => {}).write("hello")).listen(0, "127.0.0.1");
  onTestFinished(() => void server.close());
  await once(server, "listening");
  const { port } = server.address() as AddressInfo;
  const client = connect(port, "127.0.0.1");
  onTestFinished(() => void client.destroy());
  await once(client, "connect");
  const own = { address: "127.0.0.1", port: client.localPort ?? 0 };
  const other = { address: "127.0.0.1", port };
  expect(receivedBytes(other, own)).toBe(0);
  client.write("abc");
  // The first argument is the end that is asked about: the server got the 3 bytes of "abc", the
  // client the 5 of "hello".
  await vi.waitFor(() => expect([receivedBytes(other, own), receivedBytes(own, other)]).toEqual([3, 5]));
  expect(receivedBytes({ ...own, port: 1 }, other)).toBeUndefined();
});
