/** Puts the wallet daemon together: its server with all services, its certificates, and what it tells its parent. */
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
import { createPlayer } from "#simnet/chain/player.ts";
import { selfSigned } from "../certificates.ts";
import type { DaemonOptions } from "../options.ts";
import { tellParent } from "../pipe.ts";
import { listenForExchange } from "../rpc.ts";
import { serve } from "../server.ts";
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

const PANIC = `panic: runtime error: invalid memory address or nil pointer dereference

goroutine 1 [running]:
main.main()`;

export type Daemon = {
  /** Host and port of the gRPC server. */
  address: string;
  /** One PEM text with the certificate and key that clients must show. */
  clientCertificate: string;
  stop(): Promise<void>;
};

/**
 * `directory` is that of the network, when it is not the usual one.
 *
 * Orders for the program "vavidurid" (`simnet/control`): the calls are the methods' names as in the schema, and "VspFee"
 * for each fee that the daemon pays to a VSP. `failNextStart` takes the text of the error, or "panic".
 */
export const startDaemon = async (options: DaemonOptions, directory?: string): Promise<Daemon> => {
  const network = await joinNetwork({ testnet: options.testnet, directory });
  const player = createPlayer(network, "vavidurid", options.appdata);
  const session = new Session(options, network, player);
  try {
    const failure = await player.startFailure();
    if (failure === "panic") {
      console.log(PANIC);
      process.exit(2);
    }
    if (failure) throw new Error(failure);

    const [own, issued] = await Promise.all([selfSigned("vavidurid"), selfSigned("vavidurid client")]);
    mkdirSync(options.appdata, { recursive: true });
    for (const file of new Set([
      join(options.appdata, "rpc.cert"),
      options.rpcCert ?? join(options.appdata, "rpc.cert"),
    ])) {
      writeFileSync(file, own.certificate);
    }

    const server = new Server({ "grpc.max_receive_message_length": -1, "grpc.max_send_message_length": -1 });
    const services: [ServiceDefinition, UntypedServiceImplementation][] = [
      serve(VersionService, versionFunctions(), player),
      serve(WalletLoaderService, loaderFunctions(session), player),
      serve(SeedService, seedFunctions(), player),
      serve(
        WalletService,
        { ...accountFunctions(session), ...transactionFunctions(session), ...ticketFunctions(session) },
        player,
      ),
      serve(VotingService, votingFunctions(session), player),
      serve(AgendaService, agendaFunctions(session), player),
      serve(TicketBuyerService, ticketBuyerFunctions(session), player),
      serve(AccountMixerService, accountMixerFunctions(session), player),
      serve(DecodeMessageService, decodeMessageFunctions(session), player),
      serve(MessageVerificationService, messageVerificationFunctions(session), player),
    ];
    for (const [definition, implementation] of services) server.addService(definition, implementation);
    const credentials = ServerCredentials.createSsl(
      Buffer.from(issued.certificate),
      [{ cert_chain: Buffer.from(own.certificate), private_key: Buffer.from(own.key) }],
      true,
    );
    const port = await new Promise<number>((resolve, reject) =>
      server.bindAsync(options.grpcListen, credentials, (error, bound) => (error ? reject(error) : resolve(bound))),
    );

    const closeRpc = options.rpc && (await listenForExchange(options.rpc, own, session));

    const address = `${options.grpcListen.replace(/:\d*$/, "")}:${port}`;
    const clientCertificate = issued.certificate + issued.key;
    if (options.pipeTx !== undefined) {
      if (options.issueClientCert) await tellParent(options.pipeTx, "issuedclientcertificate", clientCertificate);
      await tellParent(options.pipeTx, "grpclistener", address);
    }
    return {
      address,
      clientCertificate,
      stop: async () => {
        session.close();
        closeRpc?.();
        server.forceShutdown();
        network.leave();
      },
    };
  } catch (error) {
    network.leave();
    throw error;
  }
};
