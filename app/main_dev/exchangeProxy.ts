/**
 * The only way from the exchange's window to the exchange: an HTTP proxy that leads nowhere else. Chromium doesn't check whose
 * program answers, and sends an unanswered request again, such as a login, to any program that has the exchange's port by then.
 *
 * The connections to this proxy are encrypted, because another user can write into others: on Linux, he can prepare a
 * connection of his own with the same addresses and ports.
 */
import { randomUUID, X509Certificate } from "node:crypto";
import { once } from "node:events";
import { type IncomingHttpHeaders, type OutgoingHttpHeaders, request as send } from "node:http";
import { createSecureServer, type Http2ServerRequest, type Http2ServerResponse } from "node:http2";
import { pipeline } from "node:stream/promises";
import { connectToExchange, DEX_LOCALPAGE } from "./dex.ts";
import { listenToOwnPrograms } from "./localPort.ts";
import { createOwnCertificate } from "./ownCertificate.ts";

const REQUEST_ID = "x-request-id";

/** The headers that tell a new request from one that Chromium sends again, or late. The id begins with the time. */
export const numberRequest = () => ({ [REQUEST_ID]: `${performance.now()} ${randomUUID()}` });

/**
 * Another user can keep Chromium from connecting for a minute. By then, the user of this application may have repeated an order, and
 * it would be placed twice.
 */
const MAX_DELAY_MS = 5_000;

/** The changes that were forwarded, by their ids. */
const forwardedChanges = new Set<unknown>();

/**
 * Chromium sends a request again if the connection ends without an answer, and another user of the machine can cut that. An order
 * would be placed twice.
 */
const refuseRepeated = ({ method, headers: { [REQUEST_ID]: id } }: Http2ServerRequest) => {
  if (method === "GET" || !id) return;
  if (performance.now() - Number.parseFloat(String(id)) > MAX_DELAY_MS) throw new Error("This request comes too late");
  if (forwardedChanges.has(id)) throw new Error("This request was sent before");
  forwardedChanges.add(id);
};

/** Everything but `allow-modals` that a page may need. */
const SANDBOX = "sandbox allow-downloads allow-forms allow-popups allow-same-origin allow-scripts";

const LEFT_OUT = [
  // it would give a frame a process of its own, whose file dialogs `refuseFiles` doesn't see
  "document-isolation-policy",
  // these belong to the connection to the exchange
  "connection",
  "keep-alive",
  "transfer-encoding",
  "upgrade",
];

/**
 * Keeps the exchange's pages from showing boxes, the print dialog, and a video in a window of its own: these could lie over a
 * question, take clicks that were meant for it, and take the keyboard from the wallet. Added here, since Electron adds headers too
 * late to a document that was fetched before it is shown.
 */
const withPolicies = (headers: IncomingHttpHeaders): OutgoingHttpHeaders => ({
  ...Object.fromEntries(Object.entries(headers).filter(([name]) => !LEFT_OUT.includes(name))),
  "content-security-policy": [headers["content-security-policy"], SANDBOX].filter(Boolean).join(", "),
  "permissions-policy": "picture-in-picture=()",
});

const forward = async (request: Http2ServerRequest, response: Http2ServerResponse) => {
  const { url: path, method, headers, scheme, authority } = request;
  if (scheme !== "http" || authority !== DEX_LOCALPAGE) throw new Error("This proxy only leads to the exchange");
  refuseRepeated(request);
  const connection = await connectToExchange();
  const passed = Object.entries(headers).filter(([name]) => !name.startsWith(":") && name !== REQUEST_ID);
  const forwarded = send({
    createConnection: () => connection,
    method,
    path,
    headers: { ...Object.fromEntries(passed), host: DEX_LOCALPAGE },
  });
  const answering = once(forwarded, "response").then(([answer]) => {
    response.writeHead(answer.statusCode ?? 0, withPolicies(answer.headers));
    return pipeline(answer, response);
  });
  await Promise.all([pipeline(request, forwarded), answering]);
};

/** For the page's WebSockets. */
const tunnel = async ({ authority, stream }: Http2ServerRequest) => {
  if (authority !== DEX_LOCALPAGE) throw new Error("This proxy only leads to the exchange");
  const exchange = await connectToExchange();
  stream.respond({ ":status": 200 });
  await pipeline(stream, exchange, stream);
};

/** Returns the proxy's address, as Chromium expects it, and a function that knows its certificate. */
export const openExchangeProxy = async () => {
  const identity = createOwnCertificate();
  const { fingerprint256 } = new X509Certificate(identity.cert);
  // One connection for everything, which is there before the user places an order: another user can delay new connections
  const server = createSecureServer(identity, (request, response) => {
    forward(request, response).catch(() => {
      // Chromium reports a closed stream to the page, or sends the request again
      if (request.method === "GET" || response.headersSent) request.stream.close();
      else response.writeHead(502, withPolicies({})).end();
    });
  });
  server.on("connect", (request: Http2ServerRequest) => {
    request.stream.on("error", () => {});
    tunnel(request).catch(() => request.stream.close());
  });
  return {
    address: `https://127.0.0.1:${await listenToOwnPrograms(server)}`,
    hasCertificate: (certificate: string) => new X509Certificate(certificate).fingerprint256 === fingerprint256,
  };
};
