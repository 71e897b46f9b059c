/*
 * Drives wallets through their RPC services on a simulated chain and checks what they report about
 * transactions. Before a test, a new network is opened; the test then makes payments and mines or
 * removes blocks through the network's control, and compares the wallet's replies with the hashes
 * and amounts that it caused itself. The test about replaced blocks also builds a second Wallet
 * object from the running wallet's saved record, because it has to decide when that wallet follows
 * the chain. The order of paying and mining matters throughout, since it decides which block a
 * transaction lands in.
 */
import { join } from "node:path";
import { afterEach, beforeEach, expect, it } from "vitest";
import { UNIT_DIVISOR } from "#app/constants/tavrel.ts";
import { rawHashToHex, strHashToRaw } from "#app/helpers/byteActions.ts";
import { decodeRawTransaction } from "#app/helpers/msgTx.ts";
import type { GetTransactionsResponse } from "#proto/gen/walletrpc_pb.ts";
import {
  ConstructTransactionRequest_OutputSelectionAlgorithm,
  DecodeMessageService,
  WalletService,
} from "#proto/gen/walletrpc_pb.ts";
import { note } from "#simnet/chain/build.ts";
import { eventually } from "#test/eventually.ts";
import type { TestNetwork } from "#test/simnet/testNetwork.ts";
import { balance, coins, history, openTestNetwork, passphrase, unlock } from "#test/simnet/testNetwork.ts";
import { readRecord } from "./record.ts";
import { Wallet } from "./wallet.ts";

let network: TestNetwork;
beforeEach(async () => {
  network = await openTestNetwork();
});
// The result of close is returned so that vitest can wait for it before the next network is
// opened.
afterEach(() => network.close());

it("returns pages of whole blocks in either direction, with the unmined transactions separate", async () => {
  const wallet = await network.create("wallet", 5);
  const { address } = await wallet.client.call(WalletService, "nextAddress", {});
  const pay = (): Promise<string> => network.control.pay(address, UNIT_DIVISOR);
  await network.control.mine();
  const low = [await pay(), await pay()];
  const lowHeight = await network.control.mine();
  const high = [await pay()];
  const highHeight = await network.control.mine();
  const unmined = [await pay()];

  // Collects hashes in the order of arrival, so the expectations below check the direction as well
  // as the selection. Mined and unmined transactions go into one list, hence an unmined one in a
  // range of blocks would show up as an extra hash.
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
  // With -1 at both ends the mined payments are left out and only the unmined one is returned.
  expect(await list(-1, -1, 50)).toEqual(unmined);
  // A start above the end lists downwards. The target of 2 is not reached by the one transaction
  // in the high block, so the low block is added as a whole, which makes 3.
  expect(await list(highHeight, 1, 2)).toEqual([...high, ...low]);
  // Upwards, the low block alone exceeds the target of 1. Both its transactions are returned, as
  // blocks are not split, and the high block is not reached.
  expect(await list(lowHeight, highHeight, 1)).toEqual(low);
  // A target of 0 sets no limit.
  expect(await list(lowHeight, highHeight, 0)).toEqual([...low, ...high]);
  // A start beyond the newest block gives an empty list and no error.
  expect(await list(highHeight + 1, highHeight, 10)).toEqual([]);
});

it("notifies of new transactions, removed blocks, and accounts", async () => {
  const wallet = await network.create("wallet", 6);
  const { client } = wallet;
  await network.control.mine();
  const seen: string[] = [];
  const seenAccounts: string[] = [];
  const transactions = client.stream(WalletService, "transactionNotifications");
  // The error text goes into the same list as the notifications, so its position shows that it
  // came after them.
  transactions.on("error", ({ message }: Error) => seen.push(message));
  transactions.on("data", ({ attachedBlocks, detachedBlockHeaders, unminedTransactions }) => {
    for (const block of attachedBlocks) seen.push(`block ${block.height} with ${block.transactions.length}`);
    for (const block of detachedBlockHeaders) seen.push(`without ${block.height}`);
    for (const { credits } of unminedTransactions) seen.push(`unmined ${credits[0].amount}`);
  });
  const accounts = client.stream(WalletService, "accountNotifications");
  // Node throws an error event that has no listener, which would fail the run when this stream
  // breaks off.
  accounts.on("error", () => {});
  accounts.on("data", ({ accountNumber, accountName }) => seenAccounts.push(`${accountNumber} ${accountName}`));
  // both streams are open once a later call is answered
  const { address } = await client.call(WalletService, "nextAddress", {});
  // Forgets what arrived during the setup. The list of accounts is not emptied, and nextAddress
  // reports a change of its account too, so only the last two entries of that list are compared at
  // the end.
  seen.length = 0;

  await network.control.pay(address, 5);
  const height = await network.control.mine();
  await network.control.detach();
  await client.call(WalletService, "nextAccount", { accountName: "savings", passphrase });
  await client.call(WalletService, "renameAccount", { accountNumber: 1, newName: "holidays" });
  await network.control.loseStream({ program: "vavidurid", call: "TransactionNotifications" });
  await eventually(() => expect(seen).toContain("2 UNKNOWN: Stream removed"));
  // The last entry is the error text. The exact comparison also shows that the payment is not
  // announced as unmined a second time when its block is removed.
  expect(seen.slice(0, -1)).toEqual(["unmined 5", `block ${height} with 1`, `without ${height}`]);
  expect(seenAccounts.slice(-2)).toEqual(["1 savings", "1 holidays"]);
});

it("finds what has replaced a block, and forgets what was abandoned, while nobody followed the chain", async () => {
  const { control, directory } = network;
  const { client, appdata } = await network.create("wallet", 7);
  const { address } = await client.call(WalletService, "nextAddress", {});
  await control.mine();
  // nextAddress has saved the record by now, so the file knows that this address was handed out.
  const record = readRecord(join(appdata, "testnet3/wallet.db"))!;
  // The copy has a file of its own, because follow saves the record and would otherwise write over
  // the running wallet's file.
  const wallet = new Wallet(join(directory, "copy.db"), control.network, record, 20);
  // Following and stopping at once reads the chain up to its tip and then leaves the wallet deaf
  // to further changes.
  wallet.follow();
  wallet.unfollow();
  // One block goes and another comes, so the height ends where it was. Only the hash of the block
  // at that height reveals the replacement.
  await control.detach();
  const hash = await control.pay(address, 5);
  await control.mine();
  control.network.refresh();
  wallet.follow();
  wallet.unfollow();
  expect([...wallet.history.transactions.keys()]).toContain(hash);

  const abandoned = await control.pay(address, 6);
  control.network.refresh();
  wallet.follow();
  wallet.unfollow();
  // No block changes here. The copy can notice only because a transaction in its history is gone
  // from the chain's transactions.
  await client.call(WalletService, "abandonTransaction", { transactionHash: strHashToRaw(abandoned) });
  control.network.refresh();
  wallet.follow();
  expect([...wallet.history.transactions.keys()]).not.toContain(abandoned);
  wallet.unfollow();
});

it("sends an account's whole balance to one address, and decodes the unsigned transaction", async () => {
  const [wallet, other] = [await network.create("wallet", 12), await network.create("other", 13)];
  const { call } = wallet.client;
  await network.control.mine();
  const { address } = await other.client.call(WalletService, "nextAddress", {});
  // No payment is given, so the change destination receives everything that is left after the fee.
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
  // The fee was fixed before signing, so the estimate has to be an upper bound, or the signed
  // transaction would pay less than the rate.
  expect(signed.transaction.length).toBeLessThanOrEqual(made.estimatedSignedSize);
  const { transactionHash } = await call(WalletService, "publishTransaction", {
    signedTransaction: signed.transaction,
  });
  expect(await balance(wallet)).toMatchObject({ total: 0n });
  // Abandoning the unmined transaction releases the coins that it spent.
  await call(WalletService, "abandonTransaction", { transactionHash });
  expect(await balance(wallet)).toMatchObject({ total: coins(500) });
});

it("selects as many coins as a payment needs, and adds change if there is enough left", async () => {
  const wallet = await network.create("wallet", 18);
  const { call, stream } = wallet.client;
  await network.control.mine();
  const { address } = await call(WalletService, "nextAddress", {});
  // This payment stays unmined, so it counts only where 0 confirmations are enough.
  await network.control.pay(address, 9 * UNIT_DIVISOR);

  const unspent = async (requiredConfirmations: number, targetAmount: bigint): Promise<bigint[]> => {
    const found: bigint[] = [];
    const request = { requiredConfirmations, targetAmount };
    for await (const { amount } of stream(WalletService, "unspentOutputs", request)) found.push(amount);
    return found;
  };
  // The target is out of reach, so every confirmed coin is listed, largest first; together they
  // make 500.
  expect(await unspent(1, coins(21_000_000))).toEqual([300, 120.5, 75.25, 4.25].map(coins));
  expect(await unspent(0, coins(21_000_000))).toContain(coins(9));
  // 300 is less than 310, so 120.5 is added; 420.5 is enough and the smaller coins stay out.
  expect(await unspent(1, coins(310))).toEqual([300, 120.5].map(coins));

  const construct = async (amount: bigint, changeDestination?: { script: Uint8Array }) => {
    const made = await call(WalletService, "constructTransaction", {
      nonChangeOutputs: [{ destination: { address }, amount }],
      changeDestination,
    });
    return { ...made, outputs: decodeRawTransaction(made.unsignedTransaction).outputs };
  };
  const payment = await construct(coins(350));
  expect(payment.totalPreviousOutputAmount).toBe(coins(420.5));
  const fee = BigInt(payment.estimatedSignedSize) * 10n;
  // The coins of 420.5 less the payment of 350 leave 70.5, from which the fee is taken. Change
  // comes first, which is why changeIndex is 0.
  expect(payment.outputs.map(({ value }) => BigInt(value))).toEqual([coins(70.5) - fee, coins(350)]);
  expect(payment.changeIndex).toBe(0);

  // the remainder is less than the fee for spending it
  const exact = await construct(coins(300) - 3000n);
  // An index of -1 says that there is no change output; the 3000 units are left to the fee.
  expect(exact).toMatchObject({ changeIndex: -1, outputs: [{ value: 300 * UNIT_DIVISOR - 3000 }] });

  // the network rejects a transaction whose fee is too low for its size
  await unlock(wallet);
  // The change script is built from 70 bytes, so the size estimate has to count the script that
  // was passed in.
  const { unsignedTransaction } = await construct(coins(1), { script: note(new Uint8Array(70)) });
  const signed = await call(WalletService, "signTransaction", { serializedTransaction: unsignedTransaction });
  await call(WalletService, "publishTransaction", { signedTransaction: signed.transaction });
});

it("lists a wallet with a generated history exactly as the library would encode it", async () => {
  // The wallet below is created with the number 9, which stands for a seed of 32 such bytes. Both
  // have to agree, or the wallet would not recognise the generated history.
  const seed = new Uint8Array(32).fill(9);
  await network.control.fill({ seed: Buffer.from(seed).toString("hex"), transactions: 600, days: 30 });
  const wallet = await network.create("wallet", 9);
  const listed = await history(wallet);
  expect(listed.length).toBeGreaterThanOrEqual(600);
  // Timestamps are bigints in seconds; the quotient is in days.
  const span = Number(listed.at(-1)!.timestamp - listed[0].timestamp) / (24 * 3600);
  expect(span).toBeGreaterThan(25);
  // Several types have to occur, or the comparison below would exercise one kind of transaction
  // only.
  expect(new Set(listed.map(({ transactionType }) => transactionType)).size).toBeGreaterThanOrEqual(3);
  for (const transaction of listed) {
    const { transaction: single } = await wallet.client.call(WalletService, "getTransaction", {
      transactionHash: transaction.hash,
    });
    expect(transaction).toEqual(single);
  }
});
