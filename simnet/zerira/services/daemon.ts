/** Starts the simulated Lightning daemon: its gRPC server with all services, and the node once it is unlocked. */
import { join } from "node:path";
import { Server, ServerCredentials } from "@grpc/grpc-js";
import { Autopilot } from "#proto/gen/autopilotrpc_pb.ts";
import { Invoices } from "#proto/gen/invoicesrpc_pb.ts";
import { Lightning, WalletUnlocker } from "#proto/gen/lnrpc_pb.ts";
import { WatchtowerClient } from "#proto/gen/wtclientrpc_pb.ts";
import { joinNetwork } from "#simnet/chain/client.ts";
import { createOrderHandler } from "#simnet/chain/orderHandler.ts";
import { keptIdentity } from "#simnet/daemon/certificates.ts";
import { serve } from "#simnet/daemon/server.ts";
import type { Print } from "#simnet/program.ts";
import { runAutopilot } from "../autopilot.ts";
import { followChannels } from "../channels.ts";
import { followInvoices } from "../invoices.ts";
import { LightningNode } from "../node.ts";
import type { DaemonOptions } from "../options.ts";
import { settleOldPayments } from "../sending.ts";
import { createLock } from "../unlocking.ts";
import { WalletDaemon } from "../walletDaemon.ts";
import { channelFunctions } from "./channels.ts";
import { graphFunctions } from "./graph.ts";
import { nodeFunctions } from "./node.ts";
import { autopilotFunctions, watchtowerFunctions } from "./others.ts";
import { invoiceFunctions, paymentFunctions } from "./payments.ts";

/**
 * Joins the simulated network, binds a TLS server for the gRPC services and gives back its port
 * with a function to stop it. The Lightning node does not exist yet at that point: `createLock`
 * receives the `unlock` callback, which opens the wallet and builds the node, and the services
 * reach that node through `session`. Whatever has to be undone is collected in `ends` as it comes
 * up. Stopping and a failed start share that list and run it from the newest entry to the oldest.
 */
export type Daemon = { port: number; stop(): Promise<void> };

/**
 * `directory` is the network's directory, if not the default.
 *
 * Orders for the program "zerira" (`simnet/control`): the calls are the methods' names as in the schema, and "Payment"
 * for each payment, which fails if it is refused and stays in flight while it is delayed. `loseStream` for the call
 * "process" kills the daemon. `failNextStart` takes the text of the error.
 */
export const startDaemon = async (options: DaemonOptions, print: Print, directory?: string): Promise<Daemon> => {
  const network = await joinNetwork({ testnet: options.testnet, directory });
  // Entries go in as things are started. Leaving the network is the first entry, so it runs last,
  // after all that may still use the network.
  const ends: (() => unknown)[] = [() => network.leave()];
  const stop = async (): Promise<void> => {
    // `splice(0)` empties the list before anything runs, so a second call of `stop` finds nothing
    // left to end.
    for (const end of ends.splice(0).reverse()) end();
  };
  try {
    const orderHandler = createOrderHandler(network, "zerira", options.dataDirectory);
    // Asked before any server exists. The throw lands in the outer `catch`, which leaves the
    // network again.
    const failure = await orderHandler.startFailure();
    if (failure) throw new Error(failure);
    // The process exits at once and `ends` is not run, unlike with `stop`.
    orderHandler.trackStream("process", () => process.exit(1));

    // Runs when the lock calls it, so possibly long after `startDaemon` has returned. The wallet
    // must open first, because its secret is needed to build the node.
    const unlock = async (passphrase: Uint8Array, identity: Uint8Array): Promise<LightningNode> => {
      const wallet = new WalletDaemon(options.wallet, identity, network.params);
      try {
        const secret = await wallet.unlock(passphrase);
        const chainDirectory = join(options.dataDirectory, "chain", "tavrel", network.name);
        const isAutopilotActive = options.autopilot;
        const node = new LightningNode({
          network,
          wallet,
          orderHandler,
          print,
          directory: chainDirectory,
          secret,
          isAutopilotActive,
        });
        settleOldPayments(node);
        // The three calls start their work here, and what they return is kept to end it. In
        // reverse order the autopilot ends first, and the wallet closes only after all three.
        ends.push(() => wallet.close(), followChannels(node), followInvoices(node), runAutopilot(node));
        print("INF", `Opened the wallet of node ${node.key}`);
        return node;
      } catch (error) {
        // The wallet is not in `ends` yet when a step above fails, so `stop` would not close it.
        // The error goes back to the lock, and the server is left running.
        wallet.close();
        throw error;
      }
    };
    const { guard, functions, session } = createLock(options.macaroon, unlock);

    // The guard is set on the server, not on one service, so calls to all services added below
    // pass through it. The value -1 lifts gRPC's size limits, which would otherwise refuse
    // received messages above 4 MB.
    const server = new Server({
      interceptors: [guard],
      "grpc.max_receive_message_length": -1,
      "grpc.max_send_message_length": -1,
    });
    // `serve` gives a pair that `addService` takes. The four groups for `Lightning` are spread
    // into one object, so a method name used in two groups would silently take the later one.
    for (const [definition, implementation] of [
      serve(WalletUnlocker, functions, orderHandler),
      serve(
        Lightning,
        {
          ...nodeFunctions(session),
          ...channelFunctions(session),
          ...paymentFunctions(session),
          ...graphFunctions(session),
        },
        orderHandler,
      ),
      serve(Invoices, invoiceFunctions(session), orderHandler),
      serve(Autopilot, autopilotFunctions(session), orderHandler),
      serve(WatchtowerClient, watchtowerFunctions(session), orderHandler),
    ]) {
      server.addService(definition, implementation);
    }
    const own = await keptIdentity("zerira", { certificate: options.tlsCertificate, key: options.tlsKey });
    const credentials = ServerCredentials.createSsl(null, [
      { cert_chain: Buffer.from(own.certificate), private_key: Buffer.from(own.key) },
    ]);
    // `bindAsync` reports through a callback, hence the promise. The port returned is the one
    // really bound, which differs from the requested one if that was 0.
    const port = await new Promise<number>((resolve, reject) =>
      server.bindAsync(options.rpcListen, credentials, (error, bound) => (error ? reject(error) : resolve(bound))),
    );
    // `forceShutdown` cuts open calls instead of waiting for them; a subscription to invoices
    // would otherwise hold up the stop until its client left.
    ends.push(() => server.forceShutdown());
    print("INF", "Waiting for the wallet to be unlocked");
    return { port, stop };
  } catch (error) {
    await stop();
    throw error;
  }
};
