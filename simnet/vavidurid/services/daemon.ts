/**
 * Starts the simulated wallet daemon: its gRPC server with all services, its certificates, and its messages to the
 * parent process.
 */
import { mkdirSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import type { ServiceDefinition, UntypedServiceImplementation } from "@grpc/grpc-js";
import { Server, ServerCredentials } from "@grpc/grpc-js";
import {
  AccountMixerService,
  AgendaService,
  DecodeMessageService,
  MessageVerificationService,
  SeedService,
  TicketBuyerService,
  VersionService,
  VotingService,
  WalletLoaderService,
  WalletService,
} from "#proto/gen/walletrpc_pb.ts";
import { joinNetwork } from "#simnet/chain/client.ts";
import { createOrderHandler } from "#simnet/chain/orderHandler.ts";
import { selfSigned } from "#simnet/daemon/certificates.ts";
import { serve } from "#simnet/daemon/server.ts";
import type { DaemonOptions } from "../options.ts";
import { tellParent } from "../pipe.ts";
import { listenForExchange } from "../rpc.ts";
import { Session } from "../session.ts";
import { accountFunctions } from "./accounts.ts";
import { loaderFunctions } from "./loader.ts";
import {
  agendaFunctions,
  decodeMessageFunctions,
  messageVerificationFunctions,
  seedFunctions,
  versionFunctions,
} from "./others.ts";
import { accountMixerFunctions, ticketBuyerFunctions } from "./running.ts";
import { ticketFunctions } from "./tickets.ts";
import { transactionFunctions } from "./transactions.ts";
import { votingFunctions } from "./voting.ts";

/**
 * Imitates what a crashing Go program prints. Together with exit code 2, which Go uses for a
 * panic, it lets a parent process meet such a crash.
 */
const PANIC = `panic: runtime error: invalid memory address or nil pointer dereference

goroutine 1 [running]:
main.main()`;

/**
 * What remains in the hands of the caller: how to reach the running daemon, and how to end it.
 */
export type Daemon = {
  /** Host and port of the gRPC server. */
  address: string;
  /** One PEM text with the client certificate and its key. */
  clientCertificate: string;
  /**
   * Ends open calls at once instead of waiting for them.
   */
  stop(): Promise<void>;
};

/**
 * `directory` is the network's directory, if not the default.
 *
 * Orders for the program "vavidurid" (`simnet/control`): the calls are the methods' names as in the schema, and
 * "VspFee" for each fee that the daemon pays to a VSP. `failNextStart` takes the text of the error, or "panic".
 */
export const startDaemon = async (options: DaemonOptions, directory?: string): Promise<Daemon> => {
  // Comes first because the order handler and the session are built on the network. From here on,
  // each failure has to leave it again, which the catch below does.
  const network = await joinNetwork({ testnet: options.testnet, directory });
  const orderHandler = createOrderHandler(network, "vavidurid", options.appdata);
  const session = new Session(options, network, orderHandler);
  try {
    // Asked before any file is written or port opened, so an ordered failure leaves no trace in
    // the wallet's directory.
    const failure = await orderHandler.startFailure();
    if (failure === "panic") {
      console.log(PANIC);
      // Ends the process on the spot, so neither the catch below nor any other cleanup runs, as in
      // a real crash.
      process.exit(2);
    }
    if (failure) throw new Error(failure);

    // The daemon's own identity serves both the gRPC port and the exchange client's port. The
    // issued one is for the client that connects by gRPC.
    const [own, issued] = await Promise.all([selfSigned("vavidurid"), selfSigned("vavidurid client")]);
    mkdirSync(options.appdata, { recursive: true });
    // The set removes a duplicate path: without rpcCert both entries are rpc.cert in the wallet's
    // directory, and the file is written once.
    for (const file of new Set([
      join(options.appdata, "rpc.cert"),
      options.rpcCert ?? join(options.appdata, "rpc.cert"),
    ])) {
      writeFileSync(file, own.certificate);
    }

    // The value -1 lifts gRPC's limits on message size, of which the one for received messages is
    // 4 MB by default.
    const server = new Server({ "grpc.max_receive_message_length": -1, "grpc.max_send_message_length": -1 });
    const services: [ServiceDefinition, UntypedServiceImplementation][] = [
      serve(VersionService, versionFunctions(), orderHandler),
      serve(WalletLoaderService, loaderFunctions(session), orderHandler),
      serve(SeedService, seedFunctions(), orderHandler),
      serve(
        WalletService,
        { ...accountFunctions(session), ...transactionFunctions(session), ...ticketFunctions(session) },
        orderHandler,
      ),
      serve(VotingService, votingFunctions(session), orderHandler),
      serve(AgendaService, agendaFunctions(session), orderHandler),
      serve(TicketBuyerService, ticketBuyerFunctions(session), orderHandler),
      serve(AccountMixerService, accountMixerFunctions(session), orderHandler),
      serve(DecodeMessageService, decodeMessageFunctions(session), orderHandler),
      serve(MessageVerificationService, messageVerificationFunctions(session), orderHandler),
    ];
    for (const [definition, implementation] of services) server.addService(definition, implementation);
    // The last argument demands a certificate from each client. The issued certificate signed
    // itself, so it is given as the root against which the client's is checked.
    const credentials = ServerCredentials.createSsl(
      Buffer.from(issued.certificate),
      [{ cert_chain: Buffer.from(own.certificate), private_key: Buffer.from(own.key) }],
      true,
    );
    // The bound port can differ from the requested one: for port 0 the system picks it, and only
    // this result tells which.
    const port = await new Promise<number>((resolve, reject) =>
      server.bindAsync(options.grpcListen, credentials, (error, bound) => (error ? reject(error) : resolve(bound))),
    );

    // Awaited before the parent hears anything, so a taken port fails the start instead of
    // surfacing after the daemon was announced.
    const closeRpc = options.rpc && (await listenForExchange(options.rpc, own, session));

    const address = `${options.grpcListen.replace(/:\d*$/, "")}:${port}`;
    const clientCertificate = issued.certificate + issued.key;
    if (options.pipeTx !== undefined) {
      // Sent before the address, so a parent that connects as soon as it knows the port already
      // holds the certificate it must present.
      if (options.issueClientCert) await tellParent(options.pipeTx, "issuedclientcertificate", clientCertificate);
      await tellParent(options.pipeTx, "grpclistener", address);
    }
    return {
      address,
      clientCertificate,
      stop: async () => {
        // The network is left last, after the session and both servers, which work with it, have
        // been told to end.
        session.close();
        closeRpc?.();
        server.forceShutdown();
        network.leave();
      },
    };
  } catch (error) {
    // A daemon that failed to start must not remain a member of the network. The error goes on to
    // the caller.
    network.leave();
    throw error;
  }
};
