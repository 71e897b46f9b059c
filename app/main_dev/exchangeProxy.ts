/**
 * The only way from the exchange's window to the exchange: an HTTP proxy that leads nowhere else. Chromium doesn't check whose
 * program answers, and sends an unanswered request again, such as a login, to any program that has the exchange's port by then.
 *
 * The connections to this proxy are encrypted, because another user can write into others: on Linux, he can prepare a
 * connection of his own with the same addresses and ports.
 */
import { randomUUID, X509Certificate } from "node:crypto";
import { once } from "node:events";
import {
  type IncomingHttpHeaders,
  type IncomingMessage,
  type OutgoingHttpHeaders,
  type ServerResponse,
  request as send,
} from "node:http";
import { createServer } from "node:https";
import type { Duplex } from "node:stream";
import { pipeline } from "node:stream/promises";
import { connectToExchange, DEX_LOCALPAGE } from "./dex.ts";
import { listenToOwnPrograms } from "./localPort.ts";
import { createOwnCertificate } from "./ownCertificate.ts";

const EXCHANGE = `http://${DEX_LOCALPAGE}`;

const REQUEST_ID = "x-request-id";

/** The headers that tell a new request from a late one, and from one that Chromium sends again. */
export const numberRequest = () => ({ [REQUEST_ID]: `${performance.now()} ${randomUUID()}` });

/** The changes that were forwarded, by their ids. */
const forwardedChanges = new Set<unknown>();

/** By then, the user may have repeated what he wanted. */
const MAX_DELAY_MS = 5_000;

/**
 * Chromium sends a request again if the connection ends without an answer, and another user of the machine can cut that, or keep
 * Chromium from connecting for long. An order would be placed twice.
 */
const refuseRepeated = ({ method, headers: { [REQUEST_ID]: id } }: IncomingMessage) => {
  if (method === "GET" || !id) return;
  if (performance.now() - Number.parseFloat(String(id)) > MAX_DELAY_MS) throw new Error("This request comes too late");
  if (forwardedChanges.has(id)) throw new Error("This request was sent before");
  forwardedChanges.add(id);
};

/** Everything but `allow-modals` that a page may need. */
const SANDBOX = "sandbox allow-downloads allow-forms allow-popups allow-same-origin allow-scripts";

/**
 * Keeps the exchange's pages from showing boxes, the print dialog, and a video in a window of its own: these could lie over a
 * question, take clicks that were meant for it, and take the keyboard from the wallet. Added here, since Electron adds headers too
 * late to a document that was fetched before it is shown.
 */
const withPolicies = ({
  // it would give a frame a process of its own, whose file dialogs `refuseFiles` doesn't see
  "document-isolation-policy": _,
  ...headers
}: IncomingHttpHeaders): OutgoingHttpHeaders => ({
  ...headers,
  "content-security-policy": [headers["content-security-policy"], SANDBOX].filter(Boolean).join(", "),
  "permissions-policy": "picture-in-picture=()",
  // Chromium could take what follows an answer for the next one, which would have none of these
  connection: "close",
});

const forward = async (request: IncomingMessage, response: ServerResponse) => {
  const { url = "", method, headers } = request;
  if (!url.startsWith(`${EXCHANGE}/`)) throw new Error("This proxy only leads to the exchange");
  refuseRepeated(request);
  const connection = await connectToExchange();
  const { "proxy-connection": _, connection: __, [REQUEST_ID]: ___, ...passed } = headers;
  const forwarded = send({
    createConnection: () => connection,
    method,
    path: url.slice(EXCHANGE.length),
    headers: passed,
  });
  const answering = once(forwarded, "response").then(([answer]) => {
    response.writeHead(answer.statusCode ?? 0, answer.statusMessage, withPolicies(answer.headers));
    return pipeline(answer, response);
  });
  await Promise.all([pipeline(request, forwarded), answering]);
};

/** For the page's WebSockets. */
const tunnel = async ({ url }: IncomingMessage, client: Duplex) => {
  if (url !== DEX_LOCALPAGE) throw new Error("This proxy only leads to the exchange");
  const exchange = await connectToExchange();
  client.write("HTTP/1.1 200 OK\r\n\r\n");
  await pipeline(client, exchange, client);
};

/** Returns the proxy's address, as Chromium expects it, and a function that knows its certificate. */
export const openExchangeProxy = async () => {
  const identity = createOwnCertificate();
  const { fingerprint256 } = new X509Certificate(identity.cert);
  const server = createServer(identity, (request, response) => {
    forward(request, response).catch(() => {
      // Chromium reports a closed connection to the page, or sends the request again
      if (request.method === "GET" || response.headersSent) request.destroy();
      else response.writeHead(502, withPolicies({})).end();
    });
  });
  server.on("connect", (request: IncomingMessage, client: Duplex) => {
    client.on("error", () => {});
    tunnel(request, client).catch(() => client.destroy());
  });
  return {
    address: `https://127.0.0.1:${await listenToOwnPrograms(server)}`,
    hasCertificate: (certificate: string) => new X509Certificate(certificate).fingerprint256 === fingerprint256,
  };
};
