import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { status } from "@grpc/grpc-js";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { TestNetParams, UNIT_DIVISOR } from "#app/constants/tavrel.ts";
import { rawHashToHex } from "#app/helpers/byteActions.ts";
import { decodeRawTransaction } from "#app/helpers/msgTx.ts";
import type { GetTransactionsResponse, TransactionDetails } from "#proto/gen/walletrpc_pb.ts";
import {
  SyncNotificationType,
  GetTicketsResponse_TicketDetails_TicketStatus as TicketStatus,
  VersionService,
  WalletLoaderService,
  WalletService,
} from "#proto/gen/walletrpc_pb.ts";
import { hashOf } from "#simnet/chain/build.ts";
import type { Control } from "#simnet/control/client.ts";
import { controlNetwork } from "#simnet/control/client.ts";
import type { Daemon } from "./daemon.ts";
import { startDaemon } from "./daemon.ts";
import type { TestClient } from "./testClient.ts";
import { connectTo } from "./testClient.ts";

// the cipher suites that the application's bridge allows; the library reads them when it is loaded
vi.hoisted(() => {
  process.env.GRPC_SSL_CIPHER_SUITES = "HIGH+ECDSA";
});

const passphrase = Buffer.from("hunter2");
const coins = (count: number): bigint => BigInt(count * UNIT_DIVISOR);

let directory: string;
let control: Control;
const ends: (() => unknown)[] = [];

beforeEach(async () => {
  directory = mkdtempSync(join(tmpdir(), "simnet-"));
  control = await controlNetwork({ directory });
  await control.change({ blockSeconds: 0 });
});

afterEach(async () => {
  for (const end of ends.splice(0).reverse()) await end();
  control.leave();
  rmSync(directory, { recursive: true });
});

type Running = { daemon: Daemon; client: TestClient; appdata: string; stop(): Promise<void> };

const start = async (name: string): Promise<Running> => {
  const appdata = join(directory, name);
  const options = { appdata, testnet: true, gapLimit: 20, grpcListen: "127.0.0.1:0", issueClientCert: true };
  const daemon = await startDaemon(options, directory);
  const client = connectTo(appdata, daemon.address, daemon.clientCertificate);
  const stop = async (): Promise<void> => {
    client.close();
    await daemon.stop();
  };
  ends.push(stop);
  return { daemon, client, appdata, stop };
};

/** Synchronises and stays so; gives the notification types seen. */
const sync = async ({ client }: Running, discover = false): Promise<SyncNotificationType[]> => {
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

const create = async (name: string, seed: number): Promise<Running> => {
  const wallet = await start(name);
  await wallet.client.call(WalletLoaderService, "createWallet", {
    privatePassphrase: passphrase,
    seed: new Uint8Array(32).fill(seed),
  });
  await sync(wallet);
  await wallet.client.call(WalletService, "setAccountPassphrase", {
    newAccountPassphrase: passphrase,
    walletPassphrase: passphrase,
  });
  return wallet;
};

const history = async ({ client }: Running, startingBlockHeight = 1): Promise<TransactionDetails[]> => {
  const found: TransactionDetails[] = [];
  const request = { startingBlockHeight, endingBlockHeight: -1 };
  for await (const message of client.stream(WalletService, "getTransactions", request)) {
    const { minedTransactions, unminedTransactions }: GetTransactionsResponse = message;
    found.push(...(minedTransactions?.transactions ?? []), ...unminedTransactions);
  }
  return found;
};

const balance = ({ client }: Running) => client.call(WalletService, "balance", { accountNumber: 0 });

const unlock = ({ client }: Running) => client.call(WalletService, "unlockAccount", { accountNumber: 0, passphrase });

const send = async (from: Running, to: Running, amount: bigint): Promise<string> => {
  const { address } = await to.client.call(WalletService, "nextAddress", { account: 0 });
  const { unsignedTransaction } = await from.client.call(WalletService, "constructTransaction", {
    nonChangeOutputs: [{ destination: { address }, amount }],
  });
  await unlock(from);
  const signed = await from.client.call(WalletService, "signTransaction", {
    serializedTransaction: unsignedTransaction,
  });
  expect(signed.unsignedInputIndexes).toEqual([]);
  const { transactionHash } = await from.client.call(WalletService, "publishTransaction", {
    signedTransaction: signed.transaction,
  });
  return rawHashToHex(transactionHash);
};

it("keeps a wallet that receives, sends, buys a ticket and votes", async () => {
  const alice = await create("alice", 1);
  const bob = await create("bob", 2);
  await control.mine();
  expect(await balance(alice)).toMatchObject({ total: coins(500), spendable: coins(500) });

  const sent = await send(alice, bob, coins(30));
  await control.mine();
  expect(await balance(bob)).toMatchObject({ spendable: coins(530) });

  const bought = await alice.client.call(WalletService, "purchaseTickets", { numTickets: 1 });
  const ticket = { ticketHash: bought.ticketHashes[0] };
  const statusNow = async () => (await alice.client.call(WalletService, "getTicket", ticket)).ticket!.ticketStatus;
  expect(await statusNow()).toBe(TicketStatus.UNMINED);
  await control.mine();
  expect(await statusNow()).toBe(TicketStatus.IMMATURE);
  await control.mine(TestNetParams.TicketMaturity);
  expect(await statusNow()).toBe(TicketStatus.LIVE);
  await control.mine(16);
  expect(await statusNow()).toBe(TicketStatus.VOTED);
  await control.mine(TestNetParams.CoinbaseMaturity);

  const before = await history(alice);
  const held = await balance(alice);
  expect(held.spendable).toBeGreaterThan(coins(471));
  expect(held.total).toBe(held.spendable);
  for (const { hash, transaction } of before) {
    expect(hashOf(decodeRawTransaction(transaction))).toBe(rawHashToHex(hash));
  }
  expect(before.map(({ hash }) => rawHashToHex(hash))).toContain(sent);

  await alice.stop();
  const again = await start("alice");
  await again.client.call(WalletLoaderService, "openWallet", {});
  await sync(again);
  expect(await history(again)).toEqual(before);
  expect(await balance(again)).toEqual(held);
});

it("gives the same history to a restored seed, with the accounts it had", async () => {
  const first = await create("first", 3);
  const { accountNumber } = await first.client.call(WalletService, "nextAccount", {
    accountName: "savings",
    passphrase,
  });
  const { address } = await first.client.call(WalletService, "nextAddress", { account: accountNumber });
  await control.mine();
  await control.pay(address, 7 * UNIT_DIVISOR);
  await control.mine();
  const before = await history(first);
  expect(before).toHaveLength(2);

  const restored = await start("restored");
  await restored.client.call(WalletLoaderService, "createWallet", {
    privatePassphrase: passphrase,
    seed: new Uint8Array(32).fill(3),
  });
  await sync(restored, true);
  expect(await history(restored)).toEqual(before);
  const { accounts } = await restored.client.call(WalletService, "accounts");
  expect(accounts.map((account) => [account.accountNumber, account.totalBalance])).toEqual([
    [0, coins(500)],
    [1, coins(7)],
    [2147483647, 0n],
  ]);
});

it("refuses a client that does not show the certificate it issued", async () => {
  const { appdata, daemon } = await start("wallet");
  const stranger = connectTo(appdata, daemon.address);
  ends.push(() => stranger.close());
  await expect(stranger.call(VersionService, "version")).rejects.toMatchObject({ code: status.UNAVAILABLE });
});
