/*
 * Runs wallet daemons inside the test process against a simulated network and checks, through a
 * real gRPC client, what callers would see. Each test gets its own temporary directory and network
 * control; `start` launches a daemon there, `create` adds a synchronised wallet with a fixed seed,
 * and the control mines, pays or disturbs. The tests count on no blocks but those they mine, since
 * they compare exact balances and histories. Whatever a test starts is pushed to `ends` and undone
 * after it in reverse order, before the network is left and the directory removed.
 */
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { status } from "@grpc/grpc-js";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { TestNetParams, UNIT_DIVISOR } from "#app/constants/tavrel.ts";
import { checkEncode } from "#app/helpers/addresses.ts";
import { rawHashToHex } from "#app/helpers/byteActions.ts";
import { decodeRawTransaction } from "#app/helpers/msgTx.ts";
import { decodeVoteScript } from "#app/helpers/tickets.ts";
import { isMixTx } from "#app/helpers/transactions.ts";
import type { GetTransactionsResponse, TransactionDetails } from "#proto/gen/walletrpc_pb.ts";
import {
  AccountMixerService,
  ConstructTransactionRequest_OutputSelectionAlgorithm,
  DecodeMessageService,
  MessageVerificationService,
  SeedService,
  SyncNotificationType,
  TicketBuyerService,
  GetTicketsResponse_TicketDetails_TicketStatus as TicketStatus,
  VersionService,
  VotingService,
  WalletLoaderService,
  WalletService,
} from "#proto/gen/walletrpc_pb.ts";
import { hashOf } from "#simnet/chain/build.ts";
import { hash160, publicKeyOf, writePrivateKey } from "#simnet/chain/keys.ts";
import type { Control } from "#simnet/control/client.ts";
import { controlNetwork } from "#simnet/control/client.ts";
import type { Daemon } from "./daemon.ts";
import { startDaemon } from "./daemon.ts";
import type { TestClient } from "./testClient.ts";
import { connectTo } from "./testClient.ts";

// the cipher suites that the application's bridge allows; the library reads them when it is loaded
vi.hoisted(() => {
  // Vitest runs a hoisted block before the imports; an assignment in the module's body would come
  // after the gRPC library had been loaded.
  process.env.GRPC_SSL_CIPHER_SUITES = "HIGH+ECDSA";
});

const passphrase = Buffer.from("hunter2");
/**
 * The product is formed as a number and must be whole, since BigInt throws on a fraction.
 */
const coins = (count: number): bigint => BigInt(count * UNIT_DIVISOR);

let directory: string;
let control: Control;
/**
 * The clean-up work of the running test; `afterEach` empties it.
 */
const ends: (() => unknown)[] = [];

beforeEach(async () => {
  directory = mkdtempSync(join(tmpdir(), "simnet-"));
  control = await controlNetwork({ directory });
  await control.change({ blockSeconds: 0 });
});

afterEach(async () => {
  // `splice(0)` takes all entries out, so the next test starts with none. Later entries end first,
  // one at a time, so a client closes before the daemon it was connected to stops.
  for (const end of ends.splice(0).reverse()) await end();
  control.leave();
  rmSync(directory, { recursive: true });
});

type Running = { daemon: Daemon; client: TestClient; appdata: string; stop(): Promise<void> };

/**
 * The name chooses the data directory, so starting the same name again after `stop` finds the
 * wallet that was stored there. Port 0 lets the system pick a free port, which is why the client
 * takes the address from the daemon; several daemons can then run side by side.
 */
const start = async (name: string): Promise<Running> => {
  const appdata = join(directory, name);
  const options = { appdata, testnet: true, gapLimit: 20, grpcListen: "127.0.0.1:0", issueClientCert: true };
  const daemon = await startDaemon(options, directory);
  const client = connectTo(appdata, daemon.address, daemon.clientCertificate);
  const stop = async (): Promise<void> => {
    client.close();
    await daemon.stop();
  };
  // A test may also call `stop` itself, as the first one does; it then runs a second time after
  // the test and has to bear that.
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
  // Resolves at the first SYNCED but leaves the stream open, which keeps the wallet synchronised.
  // The error listener stays too: when the daemon stops later, its late `reject` has no effect,
  // whereas an error without a listener would be thrown.
  await new Promise<void>((resolve, reject) => {
    stream.on("error", reject);
    stream.on("data", ({ notificationType }) => {
      seen.push(notificationType);
      if (notificationType === SyncNotificationType.SYNCED) resolve();
    });
  });
  return seen;
};

/**
 * The seed is 32 bytes of the same number, so equal numbers give equal keys. Account 0 gets its
 * own passphrase here, which `unlock` relies on; the account remains locked until then.
 */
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

/**
 * From the given height up to the tip and, because the end is -1, the unmined transactions as
 * well. The mined ones of a message go first.
 */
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

/**
 * Pays from account 0 to a new address of the other wallet and returns the transaction's hash in
 * hex. The payment stays unmined until the test mines a block. It leaves the sender's account
 * unlocked, which later steps of a test may use.
 */
const send = async (from: Running, to: Running, amount: bigint): Promise<string> => {
  const { address } = await to.client.call(WalletService, "nextAddress", { account: 0 });
  const { unsignedTransaction } = await from.client.call(WalletService, "constructTransaction", {
    nonChangeOutputs: [{ destination: { address }, amount }],
  });
  await unlock(from);
  const signed = await from.client.call(WalletService, "signTransaction", {
    serializedTransaction: unsignedTransaction,
  });
  // Signing does not fail for inputs it has no key for but lists them, so an empty list is the
  // proof that each one was signed.
  expect(signed.unsignedInputIndexes).toEqual([]);
  const { transactionHash } = await from.client.call(WalletService, "publishTransaction", {
    signedTransaction: signed.transaction,
  });
  return rawHashToHex(transactionHash);
};

// Follows one wallet through a ticket's whole life, then restarts its daemon to see that nothing
// depended on memory alone.
it("keeps a wallet that receives, sends, buys a ticket and votes", async () => {
  const alice = await create("alice", 1);
  const bob = await create("bob", 2);
  await control.mine();
  expect(await balance(alice)).toMatchObject({ total: coins(500), spendable: coins(500) });

  const sent = await send(alice, bob, coins(30));
  await control.mine();
  // Bob's own 500 coins and the 30 from Alice.
  expect(await balance(bob)).toMatchObject({ spendable: coins(530) });

  // Needs no `unlock`, because `send` has already unlocked Alice's account.
  const bought = await alice.client.call(WalletService, "purchaseTickets", { numTickets: 1 });
  const ticket = { ticketHash: bought.ticketHashes[0] };
  const statusNow = async () => (await alice.client.call(WalletService, "getTicket", ticket)).ticket!.ticketStatus;
  expect(await statusNow()).toBe(TicketStatus.UNMINED);
  await control.mine();
  expect(await statusNow()).toBe(TicketStatus.IMMATURE);
  // The block above contained the ticket; it takes this many more until the ticket may vote.
  await control.mine(TestNetParams.TicketMaturity);
  expect(await statusNow()).toBe(TicketStatus.LIVE);
  await control.mine(16);
  expect(await statusNow()).toBe(TicketStatus.VOTED);
  // The coins that the vote returns are immature at first. Without these blocks, `total` would
  // exceed `spendable` below.
  await control.mine(TestNetParams.CoinbaseMaturity);

  const before = await history(alice);
  const held = await balance(alice);
  // Of 500 coins 30 were sent, which leaves 470 less the fees. More than 471 is only possible if
  // the vote returned the ticket's price with a reward.
  expect(held.spendable).toBeGreaterThan(coins(471));
  expect(held.total).toBe(held.spendable);
  for (const { hash, transaction } of before) {
    // Decoding the raw bytes and hashing the result must lead back to the reported hash.
    expect(hashOf(decodeRawTransaction(transaction))).toBe(rawHashToHex(hash));
  }
  expect(before.map(({ hash }) => rawHashToHex(hash))).toContain(sent);

  // No block is mined between the two runs, so the reopened wallet must report exactly the same
  // history and balance.
  await alice.stop();
  const again = await start("alice");
  await again.client.call(WalletLoaderService, "openWallet", {});
  await sync(again);
  expect(await history(again)).toEqual(before);
  expect(await balance(again)).toEqual(held);
});

// The second wallet shares only the seed with the first. It is not made with `create`, because it
// must discover its accounts in the first synchronisation.
it("gives the same history to a restored seed, with the accounts it had", async () => {
  const first = await create("first", 3);
  const { accountNumber } = await first.client.call(WalletService, "nextAccount", {
    accountName: "savings",
    passphrase,
  });
  const { address } = await first.client.call(WalletService, "nextAddress", { account: accountNumber });
  await control.mine();
  // Account 1 needs a payment in the chain, since discovery has nothing else by which to notice
  // it.
  await control.pay(address, 7 * UNIT_DIVISOR);
  await control.mine();
  const before = await history(first);
  // The 500 coins from the first block, and the payment of 7.
  expect(before).toHaveLength(2);

  const restored = await start("restored");
  await restored.client.call(WalletLoaderService, "createWallet", {
    privatePassphrase: passphrase,
    seed: new Uint8Array(32).fill(3),
  });
  await sync(restored, true);
  expect(await history(restored)).toEqual(before);
  const { accounts } = await restored.client.call(WalletService, "accounts");
  // The account for imported keys is listed even when it is empty.
  expect(accounts.map((account) => [account.accountNumber, account.totalBalance])).toEqual([
    [0, coins(500)],
    [1, coins(7)],
    [2147483647, 0n],
  ]);
});

// The refusal happens in the TLS handshake, before any call is handled, so the client sees an
// unavailable server and not a status of the wallet's own.
it("refuses a client that does not show the certificate it issued", async () => {
  const { appdata, daemon } = await start("wallet");
  const stranger = connectTo(appdata, daemon.address);
  ends.push(() => stranger.close());
  await expect(stranger.call(VersionService, "version")).rejects.toMatchObject({ code: status.UNAVAILABLE });
});

// The texts are part of the interface here: callers tell failures apart by them, so a change of
// wording breaks those callers even if the code stays the same.
it("fails in the words that callers look for", async () => {
  const wallet = await start("wallet");
  const { call } = wallet.client;
  const seed = new Uint8Array(32).fill(4);
  const wrong = Buffer.from("wrong");
  // Gives the message of a failure as a value. A call that wrongly succeeds gives "no failure",
  // which none of the patterns match.
  const failure = (work: Promise<unknown>): Promise<string> =>
    work.then(
      () => "no failure",
      (error: Error) => error.message,
    );

  expect(await failure(call(WalletLoaderService, "openWallet"))).toMatch(/missing database file/);
  // Creating a wallet also opens it, so the next `openWallet` is refused. The public passphrase is
  // set so that opening without it can fail further down.
  await call(WalletLoaderService, "createWallet", {
    seed,
    privatePassphrase: passphrase,
    publicPassphrase: Buffer.from("public"),
  });
  expect(await failure(call(WalletLoaderService, "openWallet"))).toMatch(/wallet already/);
  await call(WalletLoaderService, "closeWallet");
  expect(await failure(call(WalletLoaderService, "openWallet"))).toMatch(/invalid passphrase:: wallet\.Open/);
  await call(WalletLoaderService, "openWallet", { publicPassphrase: Buffer.from("public") });

  const stream = wallet.client.stream(WalletLoaderService, "spvSync", {
    discoverAccounts: true,
    privatePassphrase: wrong,
  });
  // Without a listener for data the stream would stay paused; this lets it run on to its error.
  stream.resume();
  expect(await failure(new Promise((_resolve, reject) => stream.on("error", reject)))).toMatch(
    /wallet\.Unlock: invalid passphrase/,
  );
  // A failed discovery must not prevent a later synchronisation.
  await sync(wallet);

  const change = { accountNumber: 0, newAccountPassphrase: passphrase };
  expect(await failure(call(WalletService, "setAccountPassphrase", { ...change, walletPassphrase: wrong }))).toMatch(
    /invalid passphrase/,
  );
  await call(WalletService, "setAccountPassphrase", { ...change, walletPassphrase: passphrase });
  expect(await failure(call(WalletService, "unlockAccount", { passphrase: wrong }))).toMatch(/invalid passphrase/);
  // Setting the passphrase did not unlock the account, and neither did the failed attempt just
  // above.
  expect(await failure(call(WalletService, "purchaseTickets", { numTickets: 1 }))).toMatch(/account 0 is locked/);

  const { address } = await call(WalletService, "nextAddress", {});
  const tooMuch = { nonChangeOutputs: [{ destination: { address }, amount: coins(10_000) }] };
  // callers want the phrase behind the error's name
  expect(await failure(call(WalletService, "constructTransaction", tooMuch))).toMatch(/.insufficient balance/);

  // No transaction has a hash of zeros.
  const nothing = new Uint8Array(32);
  await expect(call(WalletService, "getTransaction", { transactionHash: nothing })).rejects.toMatchObject({
    code: status.NOT_FOUND,
    details: "item does not exist",
  });
  expect(await failure(call(WalletService, "getTicket", { ticketHash: nothing }))).toMatch(/NOT_FOUND/);

  const { seedMnemonic, seedBytes } = await call(SeedService, "generateRandomSeed");
  const words = seedMnemonic.split(" ");
  expect((await call(SeedService, "decodeSeed", { userInput: seedMnemonic })).decodedSeed).toEqual(seedBytes);
  // Replaces the first word by a different valid one, so that only the checksum can reveal it. The
  // second choice covers a phrase that already starts with "absurd", where the swap would change
  // nothing.
  const swapped = words.with(0, words[0] === "absurd" ? "Zulu" : "absurd").join(" ");
  expect(await failure(call(SeedService, "decodeSeed", { userInput: swapped }))).toMatch(/checksum mismatch/);
  // Positions count from zero, so the fourth word is reported as 3.
  const misspelt = words.with(3, "absurdd").join(" ");
  expect(await failure(call(SeedService, "decodeSeed", { userInput: misspelt }))).toMatch(/not valid at position 3$/);
});

// The target count is only checked between blocks: a block is never split, even if that gives more
// transactions than asked for.
it("pages through whole blocks in either direction, the unmined apart", async () => {
  const wallet = await create("wallet", 5);
  const { address } = await wallet.client.call(WalletService, "nextAddress", {});
  const pay = (): Promise<string> => control.pay(address, UNIT_DIVISOR);
  await control.mine();
  // Two payments share one block, and the awaits fix their order, so the lists below can be
  // compared exactly.
  const low = [await pay(), await pay()];
  const lowHeight = await control.mine();
  const high = [await pay()];
  const highHeight = await control.mine();
  const unmined = [await pay()];

  const list = async (start: number, end: number, target: number): Promise<string[]> => {
    const found: string[] = [];
    const request = { startingBlockHeight: start, endingBlockHeight: end, targetTransactionCount: target };
    for await (const message of wallet.client.stream(WalletService, "getTransactions", request)) {
      const { minedTransactions, unminedTransactions }: GetTransactionsResponse = message;
      found.push(
        ...[...(minedTransactions?.transactions ?? []), ...unminedTransactions].map((tx) => rawHashToHex(tx.hash)),
      );
    }
    return found;
  };
  // A range from -1 to -1 means the unmined transactions alone.
  expect(await list(-1, -1, 50)).toEqual(unmined);
  // Downwards, the upper block gives 1 of the 2 wanted, so the next block is added whole and the
  // result has 3. The paging stops there and does not reach the first block.
  expect(await list(highHeight, 1, 2)).toEqual([...high, ...low]);
  // Upwards, the lower block already gives 2, which satisfies a target of 1, so the upper block is
  // left out.
  expect(await list(lowHeight, highHeight, 1)).toEqual(low);
  // A target of 0 sets no limit.
  expect(await list(lowHeight, highHeight, 0)).toEqual([...low, ...high]);
  // The start lies one above the tip, which gives nothing although the end is a block with a
  // payment.
  expect(await list(highHeight + 1, highHeight, 10)).toEqual([]);
});

it("tells of new transactions, blocks taken back, and accounts", async () => {
  const wallet = await create("wallet", 6);
  const { client } = wallet;
  await control.mine();
  // Transactions, blocks and the stream's error all go into this one list, so that their order is
  // checked too.
  const seen: string[] = [];
  const seenAccounts: string[] = [];
  const transactions = client.stream(WalletService, "transactionNotifications");
  transactions.on("error", ({ message }: Error) => seen.push(message));
  transactions.on("data", ({ attachedBlocks, detachedBlockHeaders, unminedTransactions }) => {
    for (const block of attachedBlocks) seen.push(`block ${block.height} with ${block.transactions.length}`);
    for (const block of detachedBlockHeaders) seen.push(`without ${block.height}`);
    for (const { credits } of unminedTransactions) seen.push(`unmined ${credits[0].amount}`);
  });
  const accounts = client.stream(WalletService, "accountNotifications");
  // An error event without a listener would be thrown when the daemon stops and ends this stream.
  accounts.on("error", () => {});
  accounts.on("data", ({ accountNumber, accountName }) => seenAccounts.push(`${accountNumber} ${accountName}`));
  // both streams stand once a later call is answered
  const { address } = await client.call(WalletService, "nextAddress", {});
  // Drops what came before the part under test. The listeners hold this very array, so it is
  // emptied in place.
  seen.length = 0;

  await control.pay(address, 5);
  const height = await control.mine();
  await control.detach();
  await client.call(WalletService, "nextAccount", { accountName: "savings", passphrase });
  await client.call(WalletService, "renameAccount", { accountNumber: 1, newName: "holidays" });
  // The error is the last thing the stream delivers. Once it is in the list, all earlier
  // notifications are as well, and `slice(0, -1)` takes it off again. The payment is not announced
  // as unmined a second time after its block was taken back.
  await control.loseStream({ program: "vavidurid", call: "TransactionNotifications" });
  await vi.waitFor(() => expect(seen).toContain("2 UNKNOWN: Stream removed"));
  expect(seen.slice(0, -1)).toEqual(["unmined 5", `block ${height} with 1`, `without ${height}`]);
  expect(seenAccounts.slice(-2)).toEqual(["1 savings", "1 holidays"]);
});

// As the counts below show, a paid fee has status 1, a failed one 2, and one that is confirmed in
// the chain 3.
it("has a VSP vote as the wallet chose, once its fee is paid", async () => {
  const wallet = await create("wallet", 7);
  const { call } = wallet.client;
  const vsp = { vspHost: "https://vsp.test", vspPubkey: "key" };
  const byFee = async (feeStatus: 0 | 1 | 2 | 3): Promise<number> =>
    (await call(WalletService, "getVSPTicketsByFeeStatus", { feeStatus })).ticketsHashes.length;
  await control.mine();
  await unlock(wallet);

  // Refuses one fee only. The purchase still succeeds with both tickets, one of them with a failed
  // fee, which `syncVSPFailedTickets` then pays.
  await control.refuseNext({ program: "vavidurid", call: "VspFee" }, "the VSP is closed");
  const { ticketHashes } = await call(WalletService, "purchaseTickets", { ...vsp, numTickets: 2 });
  expect([await byFee(1), await byFee(2)]).toEqual([1, 1]);
  await call(WalletService, "syncVSPFailedTickets", { ...vsp, account: 0 });
  expect([await byFee(1), await byFee(2)]).toEqual([2, 0]);
  const { vsps } = await call(WalletService, "getTrackedVSPTickets");
  expect(vsps).toMatchObject([{ host: vsp.vspHost, tickets: [{ state: 1 }, { state: 1 }] }]);

  await call(VotingService, "setVoteChoices", { choices: [{ agendaId: "maxtreasuryspend", choiceId: "yes" }] });
  // The choice was made after the fees were paid, so it has to be sent to the VSP separately. For
  // "yes" the vote bits are 1 | 4 = 5.
  await call(WalletService, "setBallotdVoteChoices", { ...vsp, feeAccount: 0 });
  await control.missVote(rawHashToHex(ticketHashes[1]));
  // Enough blocks for the tickets to mature, for the first to vote, for the second to miss its
  // vote and be revoked, and for the fees to be confirmed.
  await control.mine(40);
  expect(await byFee(3)).toBe(2);
  // The results keep the order of the hashes, so the ticket that was made to miss comes second.
  const [voted, revoked] = await Promise.all(
    ticketHashes.map((ticketHash) => call(WalletService, "getTicket", { ticketHash })),
  );
  expect(voted.ticket!.ticketStatus).toBe(TicketStatus.VOTED);
  expect(revoked.ticket!.ticketStatus).toBe(TicketStatus.REVOKED);
  const vote = decodeRawTransaction(voted.ticket!.spender!.transaction);
  expect(decodeVoteScript("testnet", vote.outputs[1].script)?.voteChoices).toEqual({ maxtreasuryspend: "yes" });
  expect(vote.inputs[1].prevTxId).toBe(rawHashToHex(ticketHashes[0]));
});

it("mixes coins and buys tickets for as long as the streams are open", async () => {
  const wallet = await create("wallet", 8);
  const { client } = wallet;
  await control.mine();
  await client.call(WalletService, "nextAccount", { accountName: "mixed", passphrase });

  const locked = client.stream(AccountMixerService, "runAccountMixer", { mixedAccount: 1 });
  locked.resume();
  await expect(new Promise((_resolve, reject) => locked.on("error", reject))).rejects.toThrow("account 0 is locked");

  await unlock(wallet);
  const mixer = client.stream(AccountMixerService, "runAccountMixer", { mixedAccount: 1 });
  // Listens before anything can go wrong and keeps the error as a value, so the later cancellation
  // does not surface as an unhandled rejection.
  const ended = new Promise<Error>((resolve) => mixer.on("error", resolve));
  await new Promise((resolve) => mixer.once("data", resolve));
  const mixed = async (): Promise<bigint> =>
    (await client.call(WalletService, "balance", { accountNumber: 1 })).spendable;
  await vi.waitFor(async () => expect(await mixed()).toBeGreaterThan(0n));
  // No block has been mined since, so the mix is still unmined and therefore last in the history.
  const [transaction] = (await history(wallet)).slice(-1);
  expect(isMixTx(decodeRawTransaction(transaction.transaction))).toMatchObject({ isMix: true });
  mixer.cancel();
  expect(await ended).toMatchObject({ code: status.CANCELLED });

  await control.mine();
  // With a limit of 1, one ticket is bought per block: after the next block the first is immature
  // and another waits in the mempool.
  const buyer = client.stream(TicketBuyerService, "runTicketBuyer", { balanceToMaintain: coins(100), limit: 1 });
  buyer.on("error", () => {});
  const stake = () => client.call(WalletService, "stakeInfo");
  await vi.waitFor(async () => expect(await stake()).toMatchObject({ ownMempoolTix: 1 }));
  await control.mine();
  await vi.waitFor(async () => expect(await stake()).toMatchObject({ ownMempoolTix: 1, immature: 1 }));
  buyer.cancel();
});

it("lists a filled wallet as the library would encode it", async () => {
  const seed = new Uint8Array(32).fill(9);
  // The chain is filled for this seed before the wallet exists, so the wallet has to find
  // everything in its first synchronisation.
  await control.fill({ seed: Buffer.from(seed).toString("hex"), transactions: 600, days: 30 });
  const wallet = await create("wallet", 9);
  const listed = await history(wallet);
  expect(listed.length).toBeGreaterThanOrEqual(600);
  // The timestamps are bigints in seconds; their difference is converted to a number before the
  // division by 86400, which gives days with a fraction.
  const span = Number(listed.at(-1)!.timestamp - listed[0].timestamp) / (24 * 3600);
  expect(span).toBeGreaterThan(25);
  expect(new Set(listed.map(({ transactionType }) => transactionType)).size).toBeGreaterThanOrEqual(3);
  // The list and the single lookup must agree in each field for every transaction, whatever its
  // type.
  for (const transaction of listed) {
    const { transaction: single } = await wallet.client.call(WalletService, "getTransaction", {
      transactionHash: transaction.hash,
    });
    expect(transaction).toEqual(single);
  }
});

it("signs messages that anyone can verify, as long as the account is unlocked", async () => {
  const wallet = await create("wallet", 10);
  const { call } = wallet.client;
  const { address } = await call(WalletService, "nextAddress", {});
  const foreign = (await (await create("other", 11)).client.call(WalletService, "nextAddress", {})).address;
  await expect(call(WalletService, "signMessage", { address, message: "hello" })).rejects.toThrow("is locked");
  await unlock(wallet);
  // In a batch, a message that cannot be signed gets an error in its own reply, at the same
  // position, and the others are still signed.
  const { replies } = await call(WalletService, "signMessages", {
    messages: [
      { address, message: "hello" },
      { address: foreign, message: "hello" },
    ],
  });
  expect(replies[1]).toMatchObject({ error: expect.stringContaining("not found in wallet") });
  const { signature } = replies[0];
  // Always checks the same signature, so each call below differs from the signed pair in one part
  // at most.
  const isValid = async (request: { address: string; message: string }): Promise<boolean> =>
    (await call(MessageVerificationService, "verifyMessage", { ...request, signature })).valid;
  expect(await isValid({ address, message: "hello" })).toBe(true);
  expect(await isValid({ address, message: "hullo" })).toBe(false);
  expect(await isValid({ address: foreign, message: "hello" })).toBe(false);
});

it("empties an account into one address, and decodes what it is about to sign", async () => {
  const [wallet, other] = [await create("wallet", 12), await create("other", 13)];
  const { call } = wallet.client;
  await control.mine();
  const { address } = await other.client.call(WalletService, "nextAddress", {});
  // There is no other output, so the change takes everything that remains after the fee.
  const made = await call(WalletService, "constructTransaction", {
    outputSelectionAlgorithm: ConstructTransactionRequest_OutputSelectionAlgorithm.ALL,
    changeDestination: { address },
  });
  const { transaction } = await call(DecodeMessageService, "decodeRawTransaction", {
    serializedTransaction: made.unsignedTransaction,
  });
  const spent = transaction!.inputs.reduce((sum, { amountIn }) => sum + amountIn, 0n);
  expect(spent).toBe(coins(500));
  expect(transaction!.outputs).toMatchObject([{ addresses: [address], value: made.totalOutputAmount }]);
  // The fee is 10 units for each byte of the estimated size: 200 bytes would cost 2000.
  expect(spent - made.totalOutputAmount).toBe(BigInt(made.estimatedSignedSize) * 10n);

  await unlock(wallet);
  const signed = await call(WalletService, "signTransaction", { serializedTransaction: made.unsignedTransaction });
  // The fee was fixed by the estimate, so a longer signed transaction would pay less per byte than
  // intended.
  expect(signed.transaction.length).toBeLessThanOrEqual(made.estimatedSignedSize);
  const { transactionHash } = await call(WalletService, "publishTransaction", {
    signedTransaction: signed.transaction,
  });
  expect(await balance(wallet)).toMatchObject({ total: 0n });
  // The published transaction took the coins out of the balance without being mined; abandoning it
  // gives them back.
  await call(WalletService, "abandonTransaction", { transactionHash });
  expect(await balance(wallet)).toMatchObject({ total: coins(500) });
});

it("watches a wallet by its extended key, and prepares tickets for others to sign", async () => {
  const owner = await create("owner", 14);
  await control.mine();
  const { accExtendedPubKey } = await owner.client.call(WalletService, "getAccountExtendedPubKey", {});
  const watcher = await start("watcher");
  const { call } = watcher.client;
  await call(WalletLoaderService, "createWatchingOnlyWallet", { extendedPubKey: accExtendedPubKey });
  await sync(watcher);
  expect(await history(watcher)).toEqual(await history(owner));

  // The watching wallet has no private keys, so it can only prepare the transactions. Nothing is
  // published yet, and its count of tickets stays at 0.
  const { tickets, splitTx } = await call(WalletService, "purchaseTickets", { numTickets: 2, dontSignTx: true });
  expect(tickets).toHaveLength(2);
  expect((await call(WalletService, "stakeInfo")).ownMempoolTix).toBe(0);
  await unlock(owner);
  // The split transaction goes first, because the tickets spend its outputs.
  for (const serializedTransaction of [splitTx, ...tickets]) {
    const signed = await owner.client.call(WalletService, "signTransaction", { serializedTransaction });
    await call(WalletService, "publishTransaction", { signedTransaction: signed.transaction });
  }
  expect((await call(WalletService, "stakeInfo")).ownMempoolTix).toBe(2);
});

it("finds the coins of an imported key when it scans the chain again", async () => {
  const wallet = await create("wallet", 15);
  const { call, stream } = wallet.client;
  const key = new Uint8Array(32).fill(99);
  const address = checkEncode(hash160(publicKeyOf(key)), TestNetParams.PubKeyHashAddrID);
  // Paid and mined before the import, so the wallet passes this block without recognising the
  // payment.
  await control.pay(address, 4 * UNIT_DIVISOR);
  await control.mine();
  const account = 2147483647;
  await call(WalletService, "importPrivateKey", { passphrase, account, privateKeyWif: writePrivateKey(key) });
  // Importing a key does not look back through the chain by itself; only the scan below finds the
  // coins.
  expect(await call(WalletService, "balance", { accountNumber: account })).toMatchObject({ total: 0n });

  const heights: number[] = [];
  // The loop ends when the daemon ends the stream, and the last height reported must be the tip.
  for await (const { rescannedThrough } of stream(WalletService, "rescan", {})) heights.push(rescannedThrough);
  expect(heights.at(-1)).toBe(control.network.chain.tip.height);
  expect(await call(WalletService, "balance", { accountNumber: account })).toMatchObject({ spendable: coins(4) });
  expect(await call(WalletService, "validateAddress", { address })).toMatchObject({
    isMine: true,
    accountNumber: account,
  });
});
