/**
 * A separate local network for a test, with wallet daemons that run in the test's process. Blocks are mined on request.
 */

import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { UNIT_DIVISOR } from "#app/constants/tavrel.ts";
import { rawHashToHex } from "#app/helpers/byteActions.ts";
import type { BalanceResponse, TransactionDetails } from "#proto/gen/walletrpc_pb.ts";
import { SyncNotificationType, WalletLoaderService, WalletService } from "#proto/gen/walletrpc_pb.ts";
import type { Control } from "#simnet/control/client.ts";
import { controlNetwork } from "#simnet/control/client.ts";
import type { DaemonOptions } from "#simnet/vavidurid/options.ts";
import { startDaemon } from "#simnet/vavidurid/services/daemon.ts";
import type { TestClient } from "./testClient.ts";
import { connectTo } from "./testClient.ts";

export const passphrase = Buffer.from("hunter2");
export const coins = (count: number): bigint => BigInt(count * UNIT_DIVISOR);

export type TestWallet = {
  client: TestClient;
  /** The port of the daemon's gRPC server. */
  address: string;
  appdata: string;
  stop(): Promise<void>;
};

export type TestNetwork = {
  control: Control;
  directory: string;
  /** Starts a daemon without an open wallet; the same name uses the same wallet directory. */
  start(name: string, rpc?: DaemonOptions["rpc"]): Promise<TestWallet>;
  /** Creates a new, synchronised wallet from a seed of equal bytes, with its first account locked by `passphrase`. */
  create(name: string, seedByte: number, rpc?: DaemonOptions["rpc"]): Promise<TestWallet>;
  atEnd(work: () => unknown): void;
  close(): Promise<void>;
};

type Options = {
  /** The network's directory; by default a temporary one, which is removed at the end. */
  directory?: string;
  /** The folder with one directory for each wallet. */
  wallets?: string;
  /** The passphrase of the wallets that are created here. */
  passphrase?: string;
};

export const openTestNetwork = async (options: Options = {}): Promise<TestNetwork> => {
  const directory = options.directory ?? mkdtempSync(join(tmpdir(), "simnet-"));
  const wallets = options.wallets ?? directory;
  const control = await controlNetwork({ directory });
  await control.change({ blockSeconds: 0 });
  const secret = options.passphrase ? Buffer.from(options.passphrase) : passphrase;
  const ends: (() => unknown)[] = [];

  const start = async (name: string, rpc?: DaemonOptions["rpc"]): Promise<TestWallet> => {
    const appdata = join(wallets, name);
    const daemonOptions = {
      appdata,
      testnet: true,
      gapLimit: 20,
      grpcListen: "127.0.0.1:0",
      issueClientCert: true,
      rpc,
    };
    const daemon = await startDaemon(daemonOptions, directory);
    const client = connectTo(appdata, daemon.address, daemon.clientCertificate);
    const stop = async (): Promise<void> => {
      client.close();
      await daemon.stop();
    };
    ends.push(stop);
    return { client, address: daemon.address, appdata, stop };
  };

  return {
    control,
    directory,
    start,
    create: async (name, seedByte, rpc) => {
      const wallet = await start(name, rpc);
      const seed = new Uint8Array(32).fill(seedByte);
      await wallet.client.call(WalletLoaderService, "createWallet", { privatePassphrase: secret, seed });
      await sync(wallet);
      const lock = { newAccountPassphrase: secret, walletPassphrase: secret };
      await wallet.client.call(WalletService, "setAccountPassphrase", lock);
      return wallet;
    },
    atEnd: (work) => ends.push(work),
    close: async () => {
      for (const end of ends.reverse()) await end();
      control.leave();
      if (!options.directory) rmSync(directory, { recursive: true });
    },
  };
};

/** Synchronises and keeps the stream open; returns the notification types so far. */
export const sync = async (
  { client }: Pick<TestWallet, "client">,
  discover = false,
): Promise<SyncNotificationType[]> => {
  const seen: SyncNotificationType[] = [];
  const stream = client.stream(WalletLoaderService, "spvSync", {
    discoverAccounts: discover,
    privatePassphrase: discover ? passphrase : undefined,
  });
  await new Promise<void>((resolve, reject) => {
    stream.on("error", reject);
    stream.on("data", ({ notificationType }) => {
      seen.push(notificationType);
      if (notificationType === SyncNotificationType.SYNCED) resolve();
    });
  });
  return seen;
};

/** All transactions of the wallet, oldest first. */
export const history = async ({ client }: TestWallet): Promise<TransactionDetails[]> => {
  const found: TransactionDetails[] = [];
  const everything = { startingBlockHeight: 1, endingBlockHeight: -1 };
  for await (const message of client.stream(WalletService, "getTransactions", everything)) {
    found.push(...(message.minedTransactions?.transactions ?? []), ...message.unminedTransactions);
  }
  return found;
};

/** The balance of the first account. */
export const balance = ({ client }: TestWallet): Promise<BalanceResponse> => client.call(WalletService, "balance", {});

export const unlock = async ({ client }: TestWallet): Promise<void> => {
  await client.call(WalletService, "unlockAccount", { passphrase });
};

/** Builds, signs and publishes a transaction; returns its hash. */
export const send = async (from: TestWallet, to: TestWallet, amount: bigint): Promise<string> => {
  const { address } = await to.client.call(WalletService, "nextAddress", {});
  const { unsignedTransaction } = await from.client.call(WalletService, "constructTransaction", {
    nonChangeOutputs: [{ destination: { address }, amount }],
  });
  await unlock(from);
  const { transaction } = await from.client.call(WalletService, "signTransaction", {
    serializedTransaction: unsignedTransaction,
  });
  const { transactionHash } = await from.client.call(WalletService, "publishTransaction", {
    signedTransaction: transaction,
  });
  return rawHashToHex(transactionHash);
};
