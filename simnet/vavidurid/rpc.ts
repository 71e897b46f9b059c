/** The JSON-RPC server for the exchange client, which trades from one account and unlocks it itself. */
import { createServer } from "node:https";
import { text } from "node:stream/consumers";
import type { Identity } from "#simnet/daemon/certificates.ts";
import { balances } from "./balance.ts";
import type { DaemonOptions } from "./options.ts";
import type { Session } from "./session.ts";

/** Returns a function that closes the server. */
export const listenForExchange = async (
  { listen, username, password }: NonNullable<DaemonOptions["rpc"]>,
  { certificate, key }: Identity,
  session: Session,
): Promise<() => void> => {
  // Looks only at the recorded accounts. The imported account has no record there, so its name
  // ends in the error too.
  const numberOf = (name: string): number => {
    const account = session.wallet.record.accounts.find((account) => account.name === name);
    if (!account) throw new Error(`account named "${name}" not found`);
    return account.number;
  };
  const methods: Record<string, (...params: string[]) => unknown> = {
    getinfo: () => ({ blocks: session.wallet.height, testnet: session.options.testnet }),
    // Counts with one required confirmation. An account without an entry in the balances has 0 to
    // spend.
    getbalance: (account) => balances(session.wallet, 1).get(numberOf(account))?.spendable ?? 0,
    unlockaccount: (account, passphrase) => session.wallet.unlock(numberOf(account), Buffer.from(passphrase)),
    lockaccount: (account) => session.wallet.lock(numberOf(account)),
  };
  const answer = (request: { id?: unknown; method: string; params?: string[] }): object => {
    // The check for an own property keeps inherited names out: a request for "toString" gets
    // -32601 instead of calling a function of Object.prototype.
    const method = Object.hasOwn(methods, request.method) ? methods[request.method] : undefined;
    const failed = (code: number, message: string) => ({ result: null, error: { code, message }, id: request.id });
    if (!method) return failed(-32601, "Method not found");
    try {
      // JSON leaves out undefined fields, so a method that returns nothing is given the result
      // null to keep the field in the reply.
      return { result: method(...(request.params ?? [])) ?? null, error: null, id: request.id };
    } catch (error) {
      // A failing method is still an HTTP success: the caller finds the reason in the error field,
      // with result null.
      return failed(-1, (error as Error).message);
    }
  };
  const authorization = `Basic ${Buffer.from(`${username}:${password}`).toString("base64")}`;
  const server = createServer({ cert: certificate, key }, async (request, response) => {
    // Compared before the body is read, so a caller with the wrong password learns nothing about
    // the request, not even whether it parses.
    if (request.headers.authorization !== authorization) return response.writeHead(401).end();
    try {
      response.end(JSON.stringify(answer(JSON.parse(await text(request)))));
    } catch {
      // Reached when the body is not JSON. Errors thrown by the methods were already turned into
      // replies by answer.
      response.writeHead(400).end();
    }
  });
  const { hostname, port } = new URL(`https://${listen}`);
  // Settles on whichever comes first, so a port that is taken rejects the promise and makes the
  // daemon's start fail.
  await new Promise<void>((resolve, reject) => {
    server.once("error", reject);
    server.listen(Number(port), hostname, resolve);
  });
  return () => {
    // Closing alone would wait for requests in progress, so the open connections are cut as well.
    server.closeAllConnections();
    server.close();
  };
};
