/*
 * Sends HTTP/2 requests through a real proxy to a small HTTP server that plays the exchange. Of
 * the proxy's own modules, only `./dex.ts` is replaced, so the checks, headers and forwarding are
 * the real ones. The test depends on its order: `startExchange` sets the connection before the
 * first request, orders and a tunnel follow while the exchange can be reached, and the connection
 * is made to fail only at the end.
 */
import { once } from "node:events";
import { createServer } from "node:http";
import { type ClientHttp2Session, connect as connectHttp2, type OutgoingHttpHeaders } from "node:http2";
import { type AddressInfo, connect, type Socket } from "node:net";
import { text } from "node:stream/consumers";
import type { TLSSocket } from "node:tls";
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
  // The system chooses the port, while the proxy still compares requests with the address in the
  // mock above.
  vi.mocked(connectToExchange).mockImplementation(async () =>
    connect((server.address() as AddressInfo).port, "127.0.0.1"),
  );
};

/** Returns the answer's headers and its text, or nothing if there is none. */
const ask = async (proxy: ClientHttp2Session, headers: OutgoingHttpHeaders, body?: string) => {
  const stream = proxy.request(headers, { endStream: body === undefined });
  const answered = once(stream, "response");
  const received = text(stream);
  if (body !== undefined) stream.end(body);
  const [[answer], content] = await Promise.all([answered, received]);
  return {
    status: answer[":status"],
    policy: answer["content-security-policy"],
    cookies: answer["set-cookie"],
    content,
  };
};

it("leads to the exchange only, over an encrypted connection whose certificate is known", async () => {
  await startExchange();
  const { address, hasCertificate } = await openExchangeProxy();
  // The usual check of the certificate is off, since its fingerprint is compared below.
  const proxy = connectHttp2(address, { rejectUnauthorized: false });
  onTestFinished(() => proxy.destroy());
  await once(proxy, "connect");
  const certificate = (proxy.socket as TLSSocket).getPeerX509Certificate();
  expect(hasCertificate(certificate?.toString() ?? "")).toBe(true);

  const page = { ":scheme": "http", ":authority": "127.0.0.1:5760", ":path": "/order?x=%20" };
  const createOrder = () => ({ ...page, ":method": "POST", cookie: "id=7", ...numberRequest() });
  // Kept in a variable because the same id must be sent twice: the first request enters it in
  // `forwardedChanges`, and the second gets a 502 without reaching the exchange.
  const order = createOrder();
  const posted = await ask(proxy, order, "sell");
  expect(posted).toMatchObject({ status: 418, cookies: ["a=1", "b=2"], content: "POST /order?x=%20 id=7 sell" });
  expect(posted.policy).toContain("img-src 'self', sandbox allow-downloads");
  expect(await ask(proxy, order, "sell")).toMatchObject({ status: 502, content: "" });
  const late = createOrder();
  const { now } = performance;
  // The proxy runs in this process and reads the same clock, so the id made just before seems
  // 60,000 ms old, where 5,000 are allowed. The original `now` is taken beforehand, as the mock
  // would otherwise call itself.
  const clock = vi.spyOn(performance, "now").mockImplementation(() => now.call(performance) + 60_000);
  expect(await ask(proxy, late, "sell")).toMatchObject({ status: 502, content: "" });
  clock.mockRestore();
  const upgrade = "GET /ws HTTP/1.1\r\nHost: 127.0.0.1:5760\r\nConnection: Upgrade\r\nUpgrade: websocket\r\n\r\n";
  const tunnel = { ":method": "CONNECT", ":authority": "127.0.0.1:5760" };
  expect(await ask(proxy, tunnel, upgrade)).toMatchObject({
    status: 200,
    content: expect.stringMatching(/^HTTP\/1\.1 101 .*hello$/s),
  });

  const isRefused = (headers: OutgoingHttpHeaders) =>
    new Promise((resolve) => {
      const stream = proxy.request(headers);
      // Only the first call of `resolve` counts, so a response that is followed by a close is no
      // refusal. Refused GET and CONNECT requests get no response at all, and `ask` would wait for
      // one.
      stream.on("response", () => resolve(false)).on("close", () => resolve(true));
    });
  for (const elsewhere of [
    { ...page, ":authority": "127.0.0.1:5761" },
    { ...page, ":scheme": "https" },
    { ":method": "CONNECT", ":authority": "127.0.0.1:9110" },
  ]) {
    expect(await isRefused(elsewhere)).toBe(true);
  }
  vi.mocked(connectToExchange).mockRejectedValue(new Error("The exchange is not running"));
  expect(await isRefused(page)).toBe(true);
  // A new id, so that the 502 comes from the failed connection and not from the check for repeated
  // requests.
  const failed = await ask(proxy, createOrder(), "sell");
  expect(failed).toMatchObject({ status: 502, policy: expect.stringContaining("sandbox") });
});
