/**
 * The simulated full node: answers JSON-RPC over HTTPS and synchronises with the network after each start.
 *
 * Orders for the program "vava" (`simnet/control`): the calls are the RPC methods and "stop"; a refusal with an HTTP
 * status as its code is answered with that status. `failNextStart` accepts one of the words in `FAILURES`, or the text
 * of the error with which the start fails.
 */
import { existsSync, mkdirSync, readFileSync, writeFileSync } from "node:fs";
import type { IncomingMessage, ServerResponse } from "node:http";
import { createServer } from "node:https";
import { dirname, join } from "node:path";
import { text } from "node:stream/consumers";
import { setTimeout as pause } from "node:timers/promises";
import { joinNetwork } from "#simnet/chain/client.ts";
import { createOrderHandler, OrderedRefusal } from "#simnet/chain/orderHandler.ts";
import { keptIdentity } from "#simnet/daemon/certificates.ts";
import type { Print } from "#simnet/program.ts";
import type { NodeOptions } from "./options.ts";

/** The number of status requests until a started node is synchronised, and its minimum number of missing blocks. */
const POLLS = 3;
const MISSING_BLOCKS = 12;

const UPGRADE_MS = 3000;

const FAILURES = {
  /** Exits with a panic. */
  panic: "panic",
  /** Takes some time to upgrade its database, then continues. */
  upgrade: "upgrade",
  /** Runs, but never finds a peer. */
  lonely: "lonely",
  /** Writes to its standard error before it has a peer, then continues. */
  warning: "warning",
} as const;

const PANIC = `panic: runtime error: index out of range [1] with length 1

goroutine 1 [running]:
main.run()`;

/** The block height of the stored chain data. Without them, the node starts at the first block. */
const chainData = ({ appdata, testnet }: NodeOptions) => {
  const file = join(appdata, "data", testnet ? "testnet3" : "mainnet", "height");
  return {
    read: (): number => (existsSync(file) ? Number(readFileSync(file, "utf8")) : 0),
    write: (height: number): void => {
      mkdirSync(dirname(file), { recursive: true });
      writeFileSync(file, String(height));
    },
  };
};

type Call = { id?: unknown; method: string; params?: unknown[] };

/** Returns a function that stops the node. `directory` is the network's directory, if not the default. */
export const startNode = async (
  options: NodeOptions,
  print: Print,
  directory?: string,
): Promise<() => Promise<void>> => {
  const network = await joinNetwork({ testnet: options.testnet, directory });
  const orderHandler = createOrderHandler(network, "vava", options.appdata);
  const { chain } = network;

  const failure = await orderHandler.startFailure();
  if (failure === FAILURES.panic) {
    console.log(PANIC);
    process.exit(2);
  }
  if (failure && !(failure in FAILURES)) {
    network.leave();
    throw new Error(failure);
  }
  if (failure === FAILURES.warning) console.error("a warning on the standard error");
  if (failure === FAILURES.upgrade) {
    print("INF", "Upgrading database to version 6");
    await pause(UPGRADE_MS);
  }

  const data = chainData(options);
  const first = Math.max(0, Math.min(data.read(), chain.tip.height - MISSING_BLOCKS));
  let polls = 0;
  const catchUp = (): number => {
    polls = Math.min(polls + 1, POLLS);
    const height = first + Math.floor(((chain.tip.height - first) * polls) / POLLS);
    data.write(height);
    return height;
  };

  const methods: Record<string, () => object> = {
    getinfo: () => ({ version: 2010000, blocks: chain.tip.height, testnet: options.testnet, errors: "" }),
    getblockchaininfo: () => {
      const blocks = catchUp();
      return { chain: network.name, blocks, headers: chain.tip.height, syncheight: chain.tip.height };
    },
  };

  const authorization = `Basic ${Buffer.from(`${options.user}:${options.password}`).toString("base64")}`;
  const answer = async (request: IncomingMessage, response: ServerResponse): Promise<void> => {
    const end = (status: number, body = ""): void => void response.writeHead(status).end(body);
    if (request.headers.authorization !== authorization) return end(401);
    let call: Call;
    try {
      call = JSON.parse(await text(request));
    } catch {
      return end(400);
    }
    const reply = (result: unknown, error: { code: number; message: string } | null): void =>
      end(200, JSON.stringify({ result, error, id: call.id ?? null }));
    try {
      await orderHandler.applyOrders(call.method, () => call.params ?? []);
      const method = Object.hasOwn(methods, call.method) ? methods[call.method] : undefined;
      if (method) reply(method(), null);
      else reply(null, { code: -32601, message: "Method not found" });
    } catch (error) {
      if (!(error instanceof OrderedRefusal)) throw error;
      const { code = -1, message } = error;
      if (code >= 400) end(code);
      else reply(null, { code, message });
    }
  };

  const { certificate, key } = await keptIdentity("vava", options);
  const server = createServer({ cert: certificate, key }, (request, response) => {
    answer(request, response).catch((error) => {
      print("ERR", String(error));
      response.destroy();
    });
  });
  const { host, port } = options.listen;
  await new Promise<void>((resolve, reject) => {
    server.once("error", reject);
    server.listen(port, host, resolve);
  });
  print("INF", `RPC server listening on ${host}:${port}`);
  if (failure !== FAILURES.lonely) print("INF", "New valid peer 127.0.0.1 (outbound)");
  network.follow((change) => {
    if (change.type === "attached")
      print("INF", `Processed block ${change.block.hash} (height ${change.block.height})`);
  });

  return async () => {
    // only an ordered delay matters here, not a refusal
    await orderHandler.applyOrders("stop", () => []).catch(() => {});
    server.closeAllConnections();
    server.close();
    network.leave();
  };
};
