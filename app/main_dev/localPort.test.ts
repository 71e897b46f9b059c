import { once } from "node:events";
import { type AddressInfo, createServer } from "node:net";
import { expect, it, onTestFinished } from "vitest";
import { connectToOwnProgram } from "./localPort.ts";

it.runIf(process.platform === "linux")("refuses a program that sends something before it is asked", async () => {
  let greeting = "";
  const server = createServer((client) => client.on("error", () => {}).end(greeting)).listen(0, "127.0.0.1");
  onTestFinished(() => void server.close());
  await once(server, "listening");
  const { port } = server.address() as AddressInfo;
  greeting = "HTTP/1.1 200 OK";
  await expect(connectToOwnProgram(port)).rejects.toThrow(`No program of this user has answered at port ${port}`);
});
