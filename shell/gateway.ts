/**
 * Chromium's HTTP proxy. All requests except those for our own pages go through it, so that a page can reach servers on
 * this machine only if the session's filter allows it, also through a WebSocket. Requests to other hosts must use https
 * and are answered in `targets.ts`; any that still arrive here are refused.
 */
import { createServer, request as httpRequest, type IncomingMessage, type ServerResponse } from "node:http";
import { connect } from "node:net";
import type { Duplex } from "node:stream";
import type { Headers } from "./server.ts";
import { admit, isLocal } from "./session.ts";

const plainHeaders = ({ headers }: IncomingMessage): Headers =>
  Object.fromEntries(
    Object.entries(headers)
      .filter(([name]) => !name.startsWith("proxy-"))
      .map(([name, value]) => [name, [value ?? ""].flat().join(", ")]),
  );

const admitLocal = async (url: string, request: IncomingMessage, kind?: string): Promise<Headers | undefined> => {
  if (!URL.canParse(url) || !isLocal(new URL(url).hostname)) return undefined;
  return admit({ url, method: request.method ?? "GET", headers: plainHeaders(request), ...(kind && { kind }) });
};

/** Forwards an http request, and streams the response back. */
export const forward = async (request: IncomingMessage, response: ServerResponse): Promise<void> => {
  const { url = "", method } = request;
  const headers = await admitLocal(url, request);
  // without an answer the page sees a request that failed, not an empty document
  if (!headers) return void response.destroy();
  const outgoing = httpRequest(url, { method, headers }, (incoming) => {
    response.writeHead(incoming.statusCode ?? 502, incoming.statusMessage, incoming.rawHeaders);
    incoming.pipe(response);
  });
  outgoing.on("error", () => response.destroy());
  response.on("close", () => outgoing.destroy());
  request.pipe(outgoing);
};

/** The host and port of each tunnel's CONNECT request. */
const destinations = new WeakMap<Duplex, string>();

// Receives the content of the tunnels. Anything but a WebSocket handshake, including TLS, closes the tunnel.
const tunnels = createServer((_request, response) => response.destroy());
tunnels.on("clientError", (_error, socket) => socket.destroy());
tunnels.on("upgrade", async (request, socket, head) => {
  socket.on("error", () => socket.destroy());
  const destination = destinations.get(socket) ?? "";
  const url = `ws://${destination}${request.url}`;
  const headers = await admitLocal(url, request, "webSocket");
  if (!headers) return socket.destroy();
  const { hostname, port } = new URL(url);
  const remote = connect(Number(port || 80), hostname.replace(/^\[|\]$/g, ""));
  remote.on("error", () => socket.destroy());
  socket.on("close", () => remote.destroy());
  const lines = Object.entries(headers).map(([name, value]) => `${name}: ${value}\r\n`);
  remote.write(`GET ${request.url} HTTP/1.1\r\n${lines.join("")}\r\n`);
  remote.write(head);
  socket.pipe(remote).pipe(socket);
});

/** Accepts every CONNECT request: the filter needs the complete URL, which is known only from the handshake. */
export const openTunnel = ({ url = "" }: IncomingMessage, socket: Duplex): void => {
  destinations.set(socket, url);
  socket.write("HTTP/1.1 200 Connection established\r\n\r\n");
  tunnels.emit("connection", socket);
};
