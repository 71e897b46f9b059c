/** Checks that the full node for the synchronisation is reachable and accepts the wallet's credentials. */
import { request } from "node:https";
import { status } from "@grpc/grpc-js";
import type { RpcSyncRequest } from "#proto/gen/walletrpc_pb.ts";
import { Failure } from "#simnet/daemon/server.ts";

type Node = Pick<RpcSyncRequest, "networkAddress" | "username" | "password" | "certificate">;

const unavailable = (reason: string): Failure =>
  new Failure(`unable to connect to the full node: ${reason}`, status.UNAVAILABLE);

/**
 * Only status 200 resolves the promise; refused credentials arrive as another status and reject
 * it.
 */
export const probeNode = ({ networkAddress, username, password, certificate }: Node): Promise<void> =>
  new Promise((resolve, reject) => {
    let url: URL;
    // `URL` throws on a malformed address, which is reported as a bad argument instead of an
    // unreachable node.
    try {
      url = new URL(`https://${networkAddress}/`);
    } catch {
      return reject(new Failure(`"${networkAddress}" is no network address`, status.INVALID_ARGUMENT));
    }
    const call = request(
      url,
      { method: "POST", ca: Buffer.from(certificate), auth: `${username}:${Buffer.from(password)}`, timeout: 10_000 },
      (response) => {
        // The body is discarded unread, as an unconsumed response would hold its connection.
        response.resume();
        if (response.statusCode === 200) resolve();
        else reject(unavailable(`status ${response.statusCode}`));
      },
    );
    // The timeout event alone does not end the request. Destroying it raises the error event
    // below, which rejects with "no answer" as the reason.
    call.on("timeout", () => call.destroy(new Error("no answer")));
    call.on("error", (error) => reject(unavailable(error.message)));
    call.end(JSON.stringify({ jsonrpc: "1.0", id: "getinfo", method: "getinfo", params: [] }));
  });
