/*
 * Runs the connecting side against a real server on a port that the system picks.
 */
import { once } from "node:events";
import { type AddressInfo, createServer } from "node:net";
import { expect, it, onTestFinished } from "vitest";
import { connectToOwnProgram } from "./localPort.ts";

it.runIf(process.platform === "linux")(
  "connects to a program of this user, but to none that sends something before it is asked",
  async () => {
    // Read at each connection, so setting it later turns the same silent server into one that
    // speaks first.
    let greeting = "";
    const server = createServer((client) => {
      client.on("error", () => {});
      if (greeting) client.end(greeting);
    }).listen(0, "127.0.0.1");
    onTestFinished(() => void server.close());
    await once(server, "listening");
    const { port } = server.address() as AddressInfo;
    const own = await connectToOwnProgram(port);
    expect(own.remotePort).toBe(port);
    // another user could write into the connection
    const second = createServer().listen(own.localPort, own.localAddress);
    // The connection must hold its local address and port exclusively: a second socket that asks
    // for the same pair has to be refused.
    expect(await once(second, "error")).toMatchObject([{ code: "EADDRINUSE" }]);
    own.destroy();
    greeting = "HTTP/1.1 200 OK";
    await expect(connectToOwnProgram(port)).rejects.toThrow(`No program of this user has answered at port ${port}`);
  },
);
