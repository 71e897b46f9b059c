/**
 * A public service of the network: JSON over HTTPS on a port of its own.
 *
 * Orders for the program "services" (`simnet/control`): the instance is the service's name, a call the last word of its
 * path, or that name where there is none; a refusal's code is the HTTP status.
 */
import type { IncomingMessage, RequestListener, ServerResponse } from "node:http";
import { text } from "node:stream/consumers";
import type { Network } from "#simnet/chain/client.ts";
import type { Player } from "#simnet/chain/player.ts";
import { createPlayer, OrderedRefusal } from "#simnet/chain/player.ts";

export type Call = {
  network: Network;
  /** What stands in the path in place of the pattern's "*". */
  part: string;
  /** The body as it came, and the members of the record that it is. */
  text: string;
  body: Readonly<Record<string, unknown>>;
  header: (name: string) => string;
};

/** By method and path. */
export type Routes = Record<string, (call: Call) => unknown>;

/** A failure that the client is to read. */
export class BadRequest extends Error {}

const players = new WeakMap<Network, Map<string, Player>>();

const playerOf = (network: Network, name: string): Player => {
  const known = players.get(network) ?? new Map<string, Player>();
  players.set(network, known);
  const player = known.get(name) ?? createPlayer(network, "services", name);
  known.set(name, player);
  return player;
};

const parse = (body: string): Call["body"] => {
  try {
    return Object(body ? JSON.parse(body) : undefined);
  } catch {
    throw new BadRequest("the request is not valid JSON");
  }
};

const find = (routes: Routes, wanted: string) => {
  for (const [pattern, work] of Object.entries(routes)) {
    const [before, after] = pattern.split("*");
    if (after === undefined ? pattern === wanted : wanted.startsWith(before) && wanted.endsWith(after)) {
      return { work, part: after === undefined ? "" : wanted.slice(before.length, wanted.length - after.length) };
    }
  }
};

// the wallet's page lies at another origin
const HEADERS = {
  "Content-Type": "application/json",
  "Access-Control-Allow-Origin": "*",
  "Access-Control-Allow-Headers": "*",
};

/** The network is joined at the first request, and stays so. */
export const answerWith = (name: string, routes: Routes, join: () => Promise<Network>): RequestListener => {
  const answer = async (request: IncomingMessage): Promise<{ status: number; body?: unknown }> => {
    if (request.method === "OPTIONS") return { status: 204 };
    const path = request.url?.split("?")[0] ?? "";
    const found = find(routes, `${request.method} ${path}`);
    if (!found) return { status: 404 };
    const sent = await text(request);
    try {
      const body = parse(sent);
      const network = await join();
      const ordered = await playerOf(network, name).enter(path.split("/").pop() || name, () => body);
      const header = (name: string): string => String(request.headers[name.toLowerCase()] ?? "");
      const answer = await found.work({ network, part: found.part, text: sent, body, header });
      return { status: 200, body: ordered ? { ...Object(answer), ...ordered } : answer };
    } catch (error) {
      if (error instanceof OrderedRefusal) return { status: error.code ?? 500, body: { message: error.message } };
      if (error instanceof BadRequest) return { status: 400, body: { message: error.message } };
      throw error;
    }
  };
  return (request, response: ServerResponse) => {
    answer(request).then(
      ({ status, body }) => response.writeHead(status, HEADERS).end(body === undefined ? "" : JSON.stringify(body)),
      (error) => {
        console.error(`${name}: ${error instanceof Error ? error.stack : error}`);
        response.writeHead(500, HEADERS).end();
      },
    );
  };
};
