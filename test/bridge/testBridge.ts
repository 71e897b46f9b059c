/** Test helper: a complete bridge in plain Node, with a fake main process and a daemon over real TLS. */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { UntypedServiceImplementation } from "@grpc/grpc-js";
import { Server, ServerCredentials } from "@grpc/grpc-js";
import { getWalletPath } from "#app/config/paths.ts";
import type { ConfirmationContent, Question } from "#app/constants/channels.ts";
import type { ClientKey } from "#app/constants/records.ts";
import { createBridge } from "#app/wallet/index.ts";
import { type ChannelPort, connectMainProcess } from "#app/wallet/mainProcess.ts";
import {
  DecodeMessageService,
  SeedService,
  VotingService,
  WalletLoaderService,
  WalletService,
} from "#proto/gen/walletrpc_pb.ts";
import { type ServiceHandlers, serviceDefinition } from "#proto/grpc.ts";
import { selfSigned } from "#simnet/daemon/certificates.ts";

/** Uses a temporary directory for the configuration and the wallets until the returned function is called. */
export const useTemporaryHome = () => {
  const { HOME } = process.env;
  const home = mkdtempSync(join(tmpdir(), "quelmont-bridge-"));
  process.env.HOME = home;
  return () => {
    process.env.HOME = HOME;
    rmSync(home, { recursive: true, force: true });
  };
};

type Answers = Record<string, unknown>;

/** A fake main process: answers each channel from `answers`; a function is called with the arguments. */
export const startBridge = (given: Answers = {}) => {
  const answers: Answers = { "get-cli-options": {}, "get-tavd-rpc-credentials": {}, ...given };
  const sent: [channel: string, ...args: unknown[]][] = [];
  const listeners = new Map<string, Set<(event: unknown, ...args: unknown[]) => void>>();
  const answer = (channel: string, args: unknown[]) => {
    sent.push([channel, ...args]);
    const found = answers[channel];
    return typeof found === "function" ? found(...args) : found;
  };
  const port: ChannelPort = {
    sendSync: (channel, ...args) => ({ answer: answer(channel, args) }),
    send: (channel, ...args) => void answer(channel, args),
    invoke: async (channel, ...args) => answer(channel, args),
    on: (channel, listener) => {
      listeners.set(channel, (listeners.get(channel) ?? new Set()).add(listener));
    },
    removeListener: (channel, listener) => listeners.get(channel)?.delete(listener),
  };
  const opened: string[] = [];
  const bridge = createBridge(connectMainProcess(port), {
    openExternal: (url) => opened.push(url),
    takeClick: () => true,
  });
  return {
    ...bridge,
    answers,
    opened,
    /** Returns the arguments of each message that was sent on one channel. */
    sentOn: (channel: string) => sent.filter(([name]) => name === channel).map(([, ...args]) => args),
    log: () => sent.filter(([channel]) => channel === "main-log").map(([, level, text]) => `${level} ${text}`),
    emit: (channel: string, ...args: unknown[]) => {
      for (const listener of [...(listeners.get(channel) ?? [])]) listener({ sender: "secret" }, ...args);
    },
  };
};

export type TestBridge = ReturnType<typeof startBridge>;

const textsIn = (item: ConfirmationContent): string[] =>
  typeof item === "string" ? [item] : item.content.flatMap(textsIn);

/** Answers every confirmation, and records the content of the view. */
export const answerConfirmations = ({ wallet, answers, emit }: TestBridge, isAccepted: boolean) => {
  const shown: { title: string; texts: string[] }[] = [];
  wallet.onConfirmationDialogCallbacks(
    () => {},
    () => {},
  );
  answers["fill-confirmation-dialog-contents"] = ({ id, title, content }: Question) => {
    shown.push({ title, texts: content.flatMap(textsIn) });
    queueMicrotask(() => emit("confirmation-webframe-reply", id, isAccepted));
  };
  return shown;
};

const services = { WalletService, WalletLoaderService, SeedService, VotingService, DecodeMessageService };
type Handlers = { [S in keyof typeof services]?: Partial<ServiceHandlers<(typeof services)[S]>> };

/**
 * Starts a wallet daemon with these handlers, for the wallet "test" of the test network. It requires its client
 * certificate.
 */
export const startDaemon = async (handlers: Handlers) => {
  const [own, client] = await Promise.all([selfSigned("daemon"), selfSigned("client")]);
  const directory = getWalletPath(true, "test");
  mkdirSync(directory, { recursive: true });
  writeFileSync(join(directory, "rpc.cert"), own.certificate);

  const server = new Server();
  for (const [name, implementation] of Object.entries(handlers)) {
    const service = services[name as keyof typeof services];
    server.addService(serviceDefinition(service), implementation as UntypedServiceImplementation);
  }
  const credentials = ServerCredentials.createSsl(
    Buffer.from(client.certificate),
    [{ private_key: Buffer.from(own.key), cert_chain: Buffer.from(own.certificate) }],
    true,
  );
  const port = await new Promise<number>((resolve, reject) => {
    server.bindAsync("127.0.0.1:0", credentials, (error, bound) => (error ? reject(error) : resolve(bound)));
  });
  const pem = new TextEncoder().encode(client.certificate + client.key);
  const connection = [true, "test", "127.0.0.1", port, pem, pem] as const;
  return {
    connection,
    open: (connector: (...args: typeof connection) => Promise<ClientKey>) => connector(...connection),
    /** Stops the server like a killed process: running calls are aborted. */
    kill: () => server.forceShutdown(),
  };
};
