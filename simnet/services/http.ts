/**
 * Serves a simulated public service: JSON over HTTPS on its own port.
 *
 * Orders for the program "services" (`simnet/control`): the instance is the service's name, a call is the last part of
 * its path, or that name if there is none; the code of a refusal is the HTTP status.
 */
import type { IncomingMessage, RequestListener, ServerResponse } from "node:http";
import { text } from "node:stream/consumers";
import type { Network } from "#simnet/chain/client.ts";
import type { OrderHandler } from "#simnet/chain/orderHandler.ts";
import { createOrderHandler, OrderedRefusal } from "#simnet/chain/orderHandler.ts";

export type Call = {
  network: Network;
  /** The part of the path that matches the pattern's "*". */
  part: string;
  /** The body as text, and its parsed fields. */
  text: string;
  body: Readonly<Record<string, unknown>>;
  header: (name: string) => string;
};

/** Handlers by method and path. */
export type Routes = Record<string, (call: Call) => unknown>;

/** An error whose text is sent to the client. */
export class BadRequest extends Error {}

const orderHandlers = new WeakMap<Network, Map<string, OrderHandler>>();

const orderHandlerOf = (network: Network, name: string): OrderHandler => {
  const known = orderHandlers.get(network) ?? new Map<string, OrderHandler>();
  orderHandlers.set(network, known);
  const orderHandler = known.get(name) ?? createOrderHandler(network, "services", name);
  known.set(name, orderHandler);
  return orderHandler;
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

// the wallet's page has another origin
const HEADERS = {
  "Content-Type": "application/json",
  "Access-Control-Allow-Origin": "*",
  "Access-Control-Allow-Headers": "*",
};

/** Joins the network at the first request, and stays connected. */
export const answerWith = (name: string, routes: Routes, join: () => Promise<Network>): RequestListener => {
  /** Returns nothing if a test has ordered the answer to be lost. */
  const answer = async (request: IncomingMessage): Promise<{ status: number; body?: unknown } | undefined> => {
    if (request.method === "OPTIONS") return { status: 204 };
    const path = request.url?.split("?")[0] ?? "";
    const found = find(routes, `${request.method} ${path}`);
    if (!found) return { status: 404 };
    const sent = await text(request);
    try {
      const body = parse(sent);
      const network = await join();
      const order = await orderHandlerOf(network, name).applyOrders(path.split("/").pop() || name, () => body);
      const header = (name: string): string => String(request.headers[name.toLowerCase()] ?? "");
      const answer = await found.work({ network, part: found.part, text: sent, body, header });
      if (order?.lostAnswer === "dropped") request.socket.destroy();
      if (order?.lostAnswer) return;
      return { status: 200, body: order?.answer ? { ...Object(answer), ...order.answer } : answer };
    } catch (error) {
      if (error instanceof OrderedRefusal) return { status: error.code ?? 500, body: { message: error.message } };
      if (error instanceof BadRequest) return { status: 400, body: { message: error.message } };
      throw error;
    }
  };
  return (request, response: ServerResponse) => {
    answer(request).then(
      (reply) => {
        if (!reply) return;
        const { status, body } = reply;
        response.writeHead(status, HEADERS).end(body === undefined ? "" : JSON.stringify(body));
      },
      (error) => {
        console.error(`${name}: ${error instanceof Error ? error.stack : error}`);
        response.writeHead(500, HEADERS).end();
      },
    );
  };
};
