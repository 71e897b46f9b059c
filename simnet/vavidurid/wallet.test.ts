/*
 * Runs whole wallet lifetimes against a simulated network: creating, restoring, synchronising,
 * spending, staking, signing and importing, with the error texts and status codes that clients
 * depend on. Calls go through the RPC client of a started wallet process or server, while blocks
 * and payments come from the network's control. A wallet learns of coins by synchronising or
 * rescanning, so tests first arrange the chain and then compare balances and histories. Several
 * tests stop a wallet and start it again under the same name to show that its saved state is
 * enough to continue.
 */
import { readFileSync } from "node:fs";
import { join } from "node:path";
import { status } from "@grpc/grpc-js";
import { base58 } from "@scure/base";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { TestNetParams, UNIT_DIVISOR } from "#app/constants/tavrel.ts";
import { checkEncode } from "#app/helpers/addresses.ts";
import { rawHashToHex } from "#app/helpers/byteActions.ts";
import { decodeRawTransaction, transactionHash } from "#app/helpers/msgTx.ts";
import {
  MessageVerificationService,
  SeedService,
  GetTicketsResponse_TicketDetails_TicketStatus as TicketStatus,
  VersionService,
  WalletLoaderService,
  WalletService,
} from "#proto/gen/walletrpc_pb.ts";
import { hash160, publicKeyOf, writePrivateKey } from "#simnet/chain/keys.ts";
import { startNode } from "#simnet/vava/node.ts";
import { freePort } from "#test/harness/ports.ts";
import { connectTo } from "#test/simnet/testClient.ts";
import type { TestNetwork } from "#test/simnet/testNetwork.ts";
import { balance, coins, history, openTestNetwork, passphrase, send, sync, unlock } from "#test/simnet/testNetwork.ts";

// the cipher suites that the application's bridge allows; the library reads this variable when it is loaded
vi.hoisted(() => {
  // Imports are evaluated before the other code of a module, which would be too late for this
  // setting. vi.hoisted runs its function ahead of them.
  process.env.GRPC_SSL_CIPHER_SUITES = "HIGH+ECDSA";
});

let network: TestNetwork;
beforeEach(async () => {
  network = await openTestNetwork();
});
afterEach(() => network.close());

it("creates a wallet that receives, sends, buys a ticket and votes", async () => {
  const alice = await network.create("alice", 1);
  const bob = await network.create("bob", 2);
  await network.control.mine();
  expect(await balance(alice)).toMatchObject({ total: coins(500), spendable: coins(500) });

  const sent = await send(alice, bob, coins(30));
  await network.control.mine();
  // Bob has 500 of his own and the 30 from Alice.
  expect(await balance(bob)).toMatchObject({ spendable: coins(530) });

  const bought = await alice.client.call(WalletService, "purchaseTickets", { numTickets: 1 });
  const ticket = { ticketHash: bought.ticketHashes[0] };
  // Asks again at each use, so the same ticket can be watched while blocks are mined.
  const statusNow = async () => (await alice.client.call(WalletService, "getTicket", ticket)).ticket!.ticketStatus;
  // The ticket passes through its states in this order: unmined until a block contains it,
  // immature for TicketMaturity blocks, then live, and voted within the next 16 blocks.
  expect(await statusNow()).toBe(TicketStatus.UNMINED);
  await network.control.mine();
  expect(await statusNow()).toBe(TicketStatus.IMMATURE);
  await network.control.mine(TestNetParams.TicketMaturity);
  expect(await statusNow()).toBe(TicketStatus.LIVE);
  await network.control.mine(16);
  expect(await statusNow()).toBe(TicketStatus.VOTED);
  // The payout of a vote can be spent only after this many blocks. Without them the total would
  // exceed the spendable balance below.
  await network.control.mine(TestNetParams.CoinbaseMaturity);

  const before = await history(alice);
  const held = await balance(alice);
  // After paying 30, at most 470 of the 500 are left. More than 471 therefore means that the vote
  // returned the ticket's price with a reward.
  expect(held.spendable).toBeGreaterThan(coins(471));
  expect(held.total).toBe(held.spendable);
  for (const { hash, transaction } of before) {
    // Decoding the raw transaction and hashing it anew has to give the hash that was reported
    // beside it.
    expect(transactionHash(decodeRawTransaction(transaction))).toBe(rawHashToHex(hash));
  }
  expect(before.map(({ hash }) => rawHashToHex(hash))).toContain(sent);

  await alice.stop();
  const again = await network.start("alice");
  await again.client.call(WalletLoaderService, "openWallet", {});
  await sync(again);
  // The comparison is with what was read before the stop, so neither order nor details may change
  // when the history is built again from the chain.
  expect(await history(again)).toEqual(before);
  expect(await balance(again)).toEqual(held);
});

it("finds the same history and accounts for a restored seed", async () => {
  const first = await network.create("first", 3);
  const { accountNumber } = await first.client.call(WalletService, "nextAccount", {
    accountName: "savings",
    passphrase,
  });
  const { address } = await first.client.call(WalletService, "nextAddress", { account: accountNumber });
  await network.control.mine();
  await network.control.pay(address, 7 * UNIT_DIVISOR);
  // more accounts than a restored wallet looks at in one go
  for (let number = 2; number <= 15; number++)
    await first.client.call(WalletService, "nextAccount", { accountName: `account ${number}`, passphrase });
  // The first search covers accounts 1 to 10 and finds the payment to 10. Only a second search,
  // from 11 to 20, can find the one to 15.
  for (const [account, amount] of [
    [10, 1],
    [15, 2],
  ]) {
    const { address } = await first.client.call(WalletService, "nextAddress", { account });
    await network.control.pay(address, amount * UNIT_DIVISOR);
  }
  await network.control.mine();
  const before = await history(first);
  // The 500 from mining and the payments of 7, 1 and 2.
  expect(before).toHaveLength(4);

  const restored = await network.start("restored");
  // The first wallet was created with the number 3, so this is the same seed and leads to the same
  // keys.
  await restored.client.call(WalletLoaderService, "createWallet", {
    privatePassphrase: passphrase,
    seed: new Uint8Array(32).fill(3),
  });
  await sync(restored, true);
  expect(await history(restored)).toEqual(before);
  const { accounts } = await restored.client.call(WalletService, "accounts");
  // Accounts 0 to 15 are 16; the entry for imported keys is the 17th.
  expect(accounts).toHaveLength(17);
  // Names are not compared, as the chain does not hold them. A restored wallet makes up its own,
  // such as account-1 for what was called savings.
  expect(accounts.filter(({ totalBalance }) => totalBalance > 0n)).toMatchObject([
    { accountNumber: 0, totalBalance: coins(500) },
    { accountNumber: 1, totalBalance: coins(7) },
    { accountNumber: 10, totalBalance: coins(1) },
    { accountNumber: 15, totalBalance: coins(2) },
  ]);
});

it("synchronises step by step, and through a full node only with valid credentials", async () => {
  const wallet = await network.create("wallet", 16);
  await wallet.stop();
  // Mined while the wallet is stopped, so that the synchronisation has blocks to fetch.
  await network.control.mine(40);

  const again = await network.start("wallet");
  await again.client.call(WalletLoaderService, "openWallet");
  // A step can report more than once, so repeated neighbours are dropped before the comparison: 2,
  // 2, 4 counts as 2, 4.
  const types = await sync(again);
  // notifications for peers, filters, headers, addresses, transactions, and the end
  expect(types.filter((type, i) => type !== types[i - 1])).toEqual([2, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 0]);
  expect(await again.client.call(WalletService, "bestBlock")).toMatchObject({
    height: network.control.network.chain.tip.height,
  });
  await again.stop();

  const files = { certificate: join(network.directory, "node.cert"), key: join(network.directory, "node.key") };
  const port = await freePort();
  const listen = { host: "127.0.0.1", port };
  const node = {
    ...files,
    appdata: join(network.directory, "node"),
    testnet: true,
    listen,
    user: "me",
    password: "pw",
  };
  // Hands the node's shutdown to the network, which afterEach closes even if an expectation fails.
  network.atEnd(await startNode(node, () => {}, network.directory));
  const third = await network.start("wallet");
  await third.client.call(WalletLoaderService, "openWallet");
  // Resolves for failure and success alike, with the error's message or "synced", so both outcomes
  // can be compared as text. Only the first outcome counts, since a promise settles once.
  const throughNode = (password: string): Promise<string> => {
    const stream = third.client.stream(WalletLoaderService, "rpcSync", {
      networkAddress: `127.0.0.1:${port}`,
      username: "me",
      password: Buffer.from(password),
      certificate: readFileSync(files.certificate),
    });
    return new Promise((resolve) => {
      stream.on("error", ({ message }) => resolve(message));
      stream.on("data", ({ synced }) => synced && resolve("synced"));
    });
  };
  // The refused attempt comes first, which also shows that the wallet can still synchronise after
  // it.
  expect(await throughNode("wrong")).toMatch(/full node: status 401/);
  expect(await throughNode("pw")).toBe("synced");
});

it("refuses a client without the client certificate that it issued", async () => {
  const { appdata, address } = await network.start("wallet");
  const stranger = connectTo(appdata, address);
  network.atEnd(() => stranger.close());
  // The connection fails while TLS is being set up, before any call is handled, so the client sees
  // UNAVAILABLE and no answer from the service.
  await expect(stranger.call(VersionService, "version")).rejects.toMatchObject({ code: status.UNAVAILABLE });
});

it("fails with the error texts that callers look for", async () => {
  const wallet = await network.start("wallet");
  const { call } = wallet.client;
  const seed = new Uint8Array(32).fill(4);
  const wrong = Buffer.from("wrong");
  // Turns a rejection into its message. A call that succeeds unexpectedly gives "no failure",
  // which matches none of the patterns.
  const failure = (work: Promise<unknown>): Promise<string> =>
    work.then(
      () => "no failure",
      (error: Error) => error.message,
    );

  // The steps up to the synchronisation build on each other: no wallet exists yet, then one is
  // open, then it is closed and needs its public passphrase.
  expect(await failure(call(WalletLoaderService, "openWallet"))).toMatch(/missing database file/);
  await call(WalletLoaderService, "createWallet", {
    seed,
    privatePassphrase: passphrase,
    publicPassphrase: Buffer.from("public"),
  });
  expect(await failure(call(WalletLoaderService, "openWallet"))).toMatch(/wallet already/);
  await call(WalletLoaderService, "closeWallet");
  expect(await failure(call(WalletLoaderService, "openWallet"))).toMatch(/invalid passphrase:: wallet\.Open/);
  await call(WalletLoaderService, "openWallet", { publicPassphrase: Buffer.from("public") });

  // Discovering accounts needs the seed, so the private passphrase is checked here, and the error
  // carries the prefix of that step.
  const stream = wallet.client.stream(WalletLoaderService, "spvSync", {
    discoverAccounts: true,
    privatePassphrase: wrong,
  });
  // Nothing listens for data on this stream, so it has to be set flowing for its messages to be
  // discarded.
  stream.resume();
  expect(await failure(new Promise((_resolve, reject) => stream.on("error", reject)))).toMatch(
    /wallet\.Unlock: invalid passphrase/,
  );
  await sync(wallet);

  const change = { accountNumber: 0, newAccountPassphrase: passphrase };
  expect(await failure(call(WalletService, "setAccountPassphrase", { ...change, walletPassphrase: wrong }))).toMatch(
    /invalid passphrase/,
  );
  // Gives the account a passphrase of its own. Without one, unlockAccount would complain about
  // that instead of the wrong passphrase.
  await call(WalletService, "setAccountPassphrase", { ...change, walletPassphrase: passphrase });
  expect(await failure(call(WalletService, "unlockAccount", { passphrase: wrong }))).toMatch(/invalid passphrase/);
  expect(await failure(call(WalletService, "purchaseTickets", { numTickets: 1 }))).toMatch(/account 0 is locked/);

  const { address } = await call(WalletService, "nextAddress", {});
  const tooMuch = { nonChangeOutputs: [{ destination: { address }, amount: coins(10_000) }] };
  // callers look for the phrase after the error's name
  expect(await failure(call(WalletService, "constructTransaction", tooMuch))).toMatch(/.insufficient balance/);

  const nothing = new Uint8Array(32);
  await expect(call(WalletService, "getTransaction", { transactionHash: nothing })).rejects.toMatchObject({
    code: status.NOT_FOUND,
    details: "item does not exist",
  });
  expect(await failure(call(WalletService, "getTicket", { ticketHash: nothing }))).toMatch(/NOT_FOUND/);

  const { seedMnemonic, seedBytes } = await call(SeedService, "generateRandomSeed");
  const words = seedMnemonic.split(" ");
  expect((await call(SeedService, "decodeSeed", { userInput: seedMnemonic })).decodedSeed).toEqual(seedBytes);
  // Exchanges the first word for a different one from the word list, so that the words stay valid
  // and only the checksum fails. The second choice covers a seed that already begins with
  // "absurd".
  const swapped = words.with(0, words[0] === "absurd" ? "Zulu" : "absurd").join(" ");
  expect(await failure(call(SeedService, "decodeSeed", { userInput: swapped }))).toMatch(/checksum mismatch/);
  // The position in the message counts from 0, so this is the fourth word. The array is unchanged
  // by the previous case, as with returns a copy.
  const misspelt = words.with(3, "absurdd").join(" ");
  expect(await failure(call(SeedService, "decodeSeed", { userInput: misspelt }))).toMatch(/not valid at position 3$/);
});

it("signs messages that anyone can verify, as long as the account is unlocked", async () => {
  const wallet = await network.create("wallet", 10);
  const { call } = wallet.client;
  const { address } = await call(WalletService, "nextAddress", {});
  const foreign = (await (await network.create("other", 11)).client.call(WalletService, "nextAddress", {})).address;
  await expect(call(WalletService, "signMessage", { address, message: "hello" })).rejects.toThrow("is locked");
  await unlock(wallet);
  // An address of another wallet fails in its own reply and leaves the signature for the first
  // message intact.
  const { replies } = await call(WalletService, "signMessages", {
    messages: [
      { address, message: "hello" },
      { address: foreign, message: "hello" },
    ],
  });
  expect(replies[1]).toMatchObject({ error: expect.stringContaining("not found in wallet") });
  const { signature } = replies[0];
  // The signature stays the same in the three checks, while the message or the address varies.
  const isValid = async (request: { address: string; message: string }): Promise<boolean> =>
    (await call(MessageVerificationService, "verifyMessage", { ...request, signature })).valid;
  expect(await isValid({ address, message: "hello" })).toBe(true);
  expect(await isValid({ address, message: "hullo" })).toBe(false);
  expect(await isValid({ address: foreign, message: "hello" })).toBe(false);
});

it("opens a watching-only wallet from an extended key, and prepares tickets for others to sign", async () => {
  const owner = await network.create("owner", 14);
  await network.control.mine();
  const { accExtendedPubKey } = await owner.client.call(WalletService, "getAccountExtendedPubKey", {});
  // the test network's version, which hardware wallets use too
  expect(Buffer.from(base58.decode(accExtendedPubKey)).readUInt32BE()).toBe(0x043587d1);
  const watcher = await network.start("watcher");
  const { call } = watcher.client;
  await call(WalletLoaderService, "createWatchingOnlyWallet", { extendedPubKey: accExtendedPubKey });
  await sync(watcher);
  // The account's public key is enough to derive the same addresses, so both wallets find the same
  // transactions.
  expect(await history(watcher)).toEqual(await history(owner));

  const { tickets, splitTx } = await call(WalletService, "purchaseTickets", { numTickets: 2, dontSignTx: true });
  expect(tickets).toHaveLength(2);
  // The unsigned tickets were only returned, not published.
  expect((await call(WalletService, "stakeInfo")).ownMempoolTix).toBe(0);
  await unlock(owner);
  // The split transaction goes first, because the tickets spend its outputs. The owner signs and
  // the watcher publishes, so the watcher never needs a private key.
  for (const serializedTransaction of [splitTx, ...tickets]) {
    const signed = await owner.client.call(WalletService, "signTransaction", { serializedTransaction });
    await call(WalletService, "publishTransaction", { signedTransaction: signed.transaction });
  }
  expect((await call(WalletService, "stakeInfo")).ownMempoolTix).toBe(2);
});

it("finds the coins of an imported key when it scans the chain again", async () => {
  const wallet = await network.create("wallet", 15);
  const { call, stream } = wallet.client;
  const key = new Uint8Array(32).fill(99);
  const address = checkEncode(hash160(publicKeyOf(key)), TestNetParams.PubKeyHashAddrID);
  // Paid before the key is imported, so the wallet has passed over this output when it read the
  // block.
  await network.control.pay(address, 4 * UNIT_DIVISOR);
  await network.control.mine();
  const account = 2147483647;
  await call(WalletService, "importPrivateKey", { passphrase, account, privateKeyWif: writePrivateKey(key) });
  // Importing adds the key without reading earlier blocks again, hence the balance of 0 until the
  // rescan.
  expect(await call(WalletService, "balance", { accountNumber: account })).toMatchObject({ total: 0n });

  const heights: number[] = [];
  for await (const { rescannedThrough } of stream(WalletService, "rescan", {})) heights.push(rescannedThrough);
  // Progress is reported by height, and the last report has to reach the tip.
  expect(heights.at(-1)).toBe(network.control.network.chain.tip.height);
  expect(await call(WalletService, "balance", { accountNumber: account })).toMatchObject({ spendable: coins(4) });
  expect(await call(WalletService, "validateAddress", { address })).toMatchObject({
    isMine: true,
    accountNumber: account,
  });

  // the imported key is encrypted again when the wallet's passphrase changes
  const newPassphrase = Buffer.from("another");
  await call(WalletService, "changePassphrase", { oldPassphrase: passphrase, newPassphrase });
  // The passphrase travels with the request, so nothing has to be unlocked beforehand.
  const signMessage = (given: Uint8Array) =>
    call(WalletService, "signMessage", { address, message: "hello", passphrase: given });
  await expect(signMessage(passphrase)).rejects.toThrow("invalid passphrase");
  // A compact signature has 65 bytes: one for recovering the public key and two numbers of 32
  // bytes.
  expect((await signMessage(newPassphrase)).signature).toHaveLength(65);
});
