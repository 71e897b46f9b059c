import { once } from "node:events";
import { createServer } from "node:http";
import { type AddressInfo, connect, type Socket } from "node:net";
import { text } from "node:stream/consumers";
import { connect as connectSecurely } from "node:tls";
import { expect, it, onTestFinished, vi } from "vitest";
import { connectToExchange } from "./dex.ts";
import { numberRequest, openExchangeProxy } from "./exchangeProxy.ts";

vi.mock("./dex.ts", () => ({ DEX_LOCALPAGE: "127.0.0.1:5760", connectToExchange: vi.fn() }));

/** Answers with the request, and with everything that arrives after an upgrade. */
const startExchange = async () => {
  const server = createServer(async (request, response) => {
    response.writeHead(418, { "Set-Cookie": ["a=1", "b=2"], "Content-Security-Policy": "img-src 'self'" });
    response.end(`${request.method} ${request.url} ${request.headers.cookie} ${await text(request)}`);
  });
  server.on("upgrade", (_request, socket: Socket) => socket.end("HTTP/1.1 101 Switching Protocols\r\n\r\nhello"));
  await once(server.listen(0, "127.0.0.1"), "listening");
  onTestFinished(() => void server.close());
  vi.mocked(connectToExchange).mockImplementation(async () =>
    connect((server.address() as AddressInfo).port, "127.0.0.1"),
  );
};

it("leads to the exchange only, over an encrypted connection whose certificate is known", async () => {
  await startExchange();
  const { address, hasCertificate } = await openExchangeProxy();
  const ask = async (...messages: string[]) => {
    const client = connectSecurely({ port: Number(new URL(address).port), rejectUnauthorized: false });
    onTestFinished(() => void client.destroy());
    await once(client, "secureConnect");
    expect(hasCertificate(client.getPeerX509Certificate()?.toString() ?? "")).toBe(true);
    let answer = "";
    client.on("data", (data) => (answer += data)).on("error", () => {});
    for (const message of messages) {
      const before = answer.length;
      client.write(message);
      await vi.waitFor(() => expect(answer.length > before || client.destroyed).toBe(true));
    }
    await vi.waitFor(() => expect(client.destroyed).toBe(true));
    return answer;
  };

  const makeOrder = () =>
    [
      "POST http://127.0.0.1:5760/order?x=%20 HTTP/1.1",
      "Host: 127.0.0.1:5760",
      "Cookie: id=7",
      ...Object.entries(numberRequest()).map((header) => header.join(": ")),
      "Content-Length: 4\r\n\r\nsell",
    ].join("\r\n");
  const order = makeOrder();
  const posted = await ask(order);
  expect(posted).toMatch(/^HTTP\/1\.1 418 .*Set-Cookie: a=1\r\nSet-Cookie: b=2\r\n.*POST \/order\?x=%20 id=7 sell/is);
  expect(posted).toContain("content-security-policy: img-src 'self', sandbox allow-downloads");
  expect(await ask(order)).toMatch(/^HTTP\/1\.1 502 /);
  vi.spyOn(performance, "now").mockReturnValueOnce(performance.now() - 10_000);
  expect(await ask(makeOrder())).toMatch(/^HTTP\/1\.1 502 /);
  const upgrade = "GET /ws HTTP/1.1\r\nHost: 127.0.0.1:5760\r\nConnection: Upgrade\r\nUpgrade: websocket\r\n\r\n";
  expect(await ask("CONNECT 127.0.0.1:5760 HTTP/1.1\r\nHost: 127.0.0.1:5760\r\n\r\n", upgrade)).toMatch(
    /^HTTP\/1\.1 200 OK\r\n\r\nHTTP\/1\.1 101 .*hello$/s,
  );

  for (const elsewhere of ["GET http://127.0.0.1:5761/", "GET /", "CONNECT 127.0.0.1:9110"]) {
    expect(await ask(`${elsewhere} HTTP/1.1\r\nHost: a\r\n\r\n`)).toBe("");
  }
  vi.mocked(connectToExchange).mockRejectedValue(new Error("The exchange is not running"));
  expect(await ask("GET http://127.0.0.1:5760/ HTTP/1.1\r\nHost: a\r\n\r\n")).toBe("");
  const failed = await ask("POST http://127.0.0.1:5760/order HTTP/1.1\r\nHost: a\r\nContent-Length: 4\r\n\r\nsell");
  expect(failed).toMatch(/^HTTP\/1\.1 502 .*sandbox/s);
});
