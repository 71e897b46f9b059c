/**
 * Compares the five exports of a wallet with every kind of transaction to sums calculated from the chain's own
 * transactions.
 */
import { afterAll, beforeAll, expect, it, vi } from "vitest";
import { TestNetParams, UNIT_DIVISOR } from "#app/constants/tavrel.ts";
import { decodeRawTransaction } from "#app/helpers/msgTx.ts";
import { type ChainTransaction, ticketOf } from "#simnet/chain/chain.ts";
import { eventually } from "#test/eventually.ts";
import { putBridge } from "#test/page/bridge.ts";
import { createHome, type Home, type Launched, launch, PASSPHRASE } from "#test/page/launch.ts";
import { ownScripts } from "#test/page/ownCoins.ts";
import {
  constructTransactionAttempt,
  getNextAccountAttempt,
  purchaseTicketsAttempt,
  setAccountsPass,
  signTransactionAttempt,
} from "../ControlActions.ts";
import { balancesStats } from "./balanceHistory.ts";
import { dailyBalancesStats } from "./dailyBalances.ts";
import type { Calculation } from "./statCalculation.ts";
import { exportStatToCSV, ticketStats, transactionStats } from "./statisticsExport.ts";
import { voteTimeStats } from "./ticketStatistics.ts";

// Vitest hoists this call above the imports, so app modules that import the bridge get the test's
// replacement from the start.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

const { CoinbaseMaturity, TicketMaturity, TreasuryAddress } = TestNetParams;

/**
 * These three are set once in `beforeAll` and shared by all helpers below, so no helper can run
 * before the wallet is open.
 */
let home: Home;
let page: Launched;
let seed: string;

/**
 * Both are functions, so each call sees the state or the chain as it is after the last awaited
 * step.
 */
const state = () => page.store.getState();
const chain = () => home.control.network.chain;

const addressOf = async (account: number) =>
  (await page.wallet.getNextAddress(state().grpc.walletService!, account)).address;

/** Mines blocks, and waits until the page has received them. */
const mine = async (blocks = 1, rewardAddress?: string) => {
  await home.control.mine(blocks, rewardAddress);
  // Without this wait, the next step could build on coins or a height that the page doesn't know
  // yet.
  await eventually(() => expect(state().grpc.currentBlockHeight).toBe(chain().tip.height));
};

/**
 * Takes `coins` in whole coins and pays in atoms. The state is read only after the first dispatch,
 * because the unsigned transaction to sign is stored there.
 */
const send = async (from: number, destination: string, coins: number) => {
  await page.store.dispatch(constructTransactionAttempt(from, 0, [{ destination, amount: coins * UNIT_DIVISOR }]));
  const { unsignedTransaction } = state().control.constructTxResponse!;
  await page.store.dispatch(signTransactionAttempt(PASSPHRASE, unsignedTransaction, from));
};

/**
 * The purchase is always paid from account 0, whose number is all that matters of this literal to
 * the test.
 */
const buyTickets = async (count: number) => {
  const account = { value: 0, name: "", spendable: 0, encrypted: true };
  await page.store.dispatch(
    purchaseTicketsAttempt(PASSPHRASE, account, count, { host: "vsp.example.org", pubkey: "key" }),
  );
};

beforeAll(async () => {
  // no VSP answers in this test
  vi.spyOn(console, "error").mockReturnValue();
  home = await createHome({ locale: "en" });
  page = launch(home);
  seed = await page.create("life");
  await page.openWallet();
  await page.store.dispatch(setAccountsPass(PASSPHRASE));
  await page.store.dispatch(getNextAccountAttempt(PASSPHRASE, "savings"));

  const { control } = home;
  // This payment funds everything that follows. Each spend is mined before the next step needs its
  // outputs: account 1, for example, can only pay 3 coins because the 40 sent to it are already in
  // a block.
  await control.pay(await addressOf(0), 300 * UNIT_DIVISOR);
  await mine(1);
  await send(0, TreasuryAddress, 1.25);
  await mine(1);
  // A payment to the wallet itself has credits and debits, which differ only by the fee. Its
  // amount is therefore slightly negative, and it counts as sent.
  await send(0, await addressOf(0), 2);
  await mine(1);
  await send(0, await addressOf(1), 40);
  await mine(1);
  await send(1, TreasuryAddress, 3);
  await buyTickets(3);
  await mine(2);
  // One ticket is made to miss its vote, so that the history has a revocation beside the votes.
  const [missed] = chain().liveTickets.keys();
  await control.missVote(missed!);
  // Mines until every live ticket is spent. The limit of 40 rounds keeps the setup from running
  // forever if one never is.
  for (let blocks = 0; chain().liveTickets.size > 0 && blocks < 40; blocks++) await mine(TicketMaturity);
  // the two removed blocks' rewards are gone, and their other transactions are mined again
  await control.pay(await addressOf(1), 7 * UNIT_DIVISOR);
  await mine(2, await addressOf(0));
  await control.detach(2);
  // From height h, removing two blocks and mining one leads to h - 1, so `mine` returns only once
  // the page has followed the chain back.
  await mine(1);
  await buyTickets(1);
  // A return from height h matures at h + `CoinbaseMaturity`, so the returns of all tickets spent
  // before these blocks are spendable at the end.
  await mine(CoinbaseMaturity);
});
afterAll(() => home.remove());

type Row = Record<string, string | number>;

/**
 * Runs one export into a string instead of a file, and returns its lines as objects keyed by the
 * names in the header.
 */
const exported = async (calcFunction: Calculation): Promise<Row[]> => {
  let written = "";
  const writeSync = (_file: string, data: string | Uint8Array) => {
    written += data;
    return data.length;
  };
  putBridge({ wallet: page.wallet, fs: { openWritable: (path) => path, writeSync, closeSync: () => {} } });
  await page.store.dispatch(exportStatToCSV({ calcFunction, csvFilename: "/export.csv" }));
  // A line becomes a JSON array once its empty fields are filled: `"a",,1,` turns into
  // `"a","",1,""`. Missing values are therefore compared as empty strings below.
  const [names, ...lines] = written
    .trimEnd()
    .split("\n")
    .map((line) => JSON.parse(`[${line.replace(/,(?=,|$)/g, ',""')}]`));
  return lines.map((fields) => Object.fromEntries(names.map((name: string, at: number) => [name, fields[at]])));
};

/**
 * Amounts are in atoms, and `credits` and `debits` count the wallet's own outputs and inputs only.
 * `price` is 0 for everything but tickets.
 */
type Own = { tx: ChainTransaction; credits: number; debits: number; fee: number; price: number };

/** Every mined transaction that concerns the wallet, from the chain itself. */
const ownTransactions = (): Own[] => {
  const isOwn = ownScripts(home.control.network, seed)(state().grpc.balances);
  // An unknown hash gives no outputs, so an input that spends nothing on this chain is looked up
  // as undefined and adds 0 to the sums.
  const outputsOf = (hash: string) => {
    const transaction = chain().transactions.get(hash);
    return transaction ? decodeRawTransaction(transaction.raw).outputs : [];
  };
  // Keeps the order of the chain, on which both the running balances and the comparison with the
  // exported lines depend.
  const found = chain().blocks.flatMap(({ transactions }) =>
    transactions.map((tx) => {
      const { inputs, outputs } = decodeRawTransaction(tx.raw);
      const spent = inputs.map(({ prevTxId, outputIndex }) => outputsOf(prevTxId)[outputIndex]);
      const sum = (some: readonly ({ value: number } | undefined)[]) =>
        some.reduce((atoms, one) => atoms + (one?.value ?? 0), 0);
      const own = (some: typeof spent) => some.filter((one) => one && isOwn(one.script));
      const debits = sum(own(spent));
      // Someone else's payment to the wallet has no debits, and its fee is not the wallet's. A
      // vote creates its reward, so its inputs minus its outputs would be no fee.
      const isPayer = tx.kind !== "vote" && debits > 0;
      return {
        tx,
        credits: sum(own(outputs)),
        debits,
        fee: isPayer ? sum(spent) - sum(outputs) : 0,
        price: tx.kind === "ticket" ? outputs[0]!.value : 0,
      };
    }),
  );
  return found.filter(({ credits, debits }) => credits > 0 || debits > 0);
};

const coins = (atoms: number) => atoms / UNIT_DIVISOR;
const inCoins = (amounts: Record<string, number>) =>
  Object.fromEntries(Object.entries(amounts).map(([name, atoms]) => [name, coins(atoms)]));
const timeOf = ({ height }: ChainTransaction) => chain().blocks[height]!.timestamp;

/** The balances after each transaction, and after each block in which ticket returns mature. */
const balancesOver = (own: readonly Own[]) => {
  // A vote or revocation has to know what its ticket locked, which only the purchase tells.
  const tickets = new Map(own.map(({ tx, price }) => [tx.hash, price]));
  const now = { spendable: 0, immature: 0, locked: 0, stakeRewards: 0, stakeFees: 0, totalStake: 0 };
  const moved = { sent: 0, received: 0, voted: 0, revoked: 0, ticket: 0 };
  // Atoms by the height at which they become spendable. Returns from the same block share an
  // entry, and so give a single row.
  const maturing = new Map<number, number>();
  const rows: object[] = [];
  const note = () => rows.push(inCoins({ ...now, total: now.spendable + now.immature + now.locked }));
  // Entries were added in the order of the chain, so they mature in ascending height. A Map allows
  // deleting the current entry during the loop.
  const matureUpTo = (tip: number) => {
    for (const [height, atoms] of maturing) {
      if (height > tip) continue;
      maturing.delete(height);
      now.immature -= atoms;
      now.spendable += atoms;
      note();
    }
  };
  for (const { tx, credits, debits, fee, price } of own) {
    // Returns due at this height move first and get their own row before the block's transaction
    // changes the balances.
    matureUpTo(tx.height);
    const amount = credits - debits;
    if (tx.kind === "regular") {
      now.spendable += amount;
      moved[amount < 0 ? "sent" : "received"] += amount;
    } else if (tx.kind === "ticket") {
      // The price only moves from spendable to locked, so the total falls by the fee alone.
      now.spendable -= price + fee;
      now.locked += price;
      now.stakeFees += fee;
      now.totalStake += price + fee;
      moved.ticket += price;
    } else {
      const paid = tickets.get(ticketOf(tx))!;
      const isVote = tx.kind === "vote";
      now.locked -= paid;
      now.immature += credits;
      // With 4 coins paid, a vote that returns 4.3 adds 0.3 to the rewards, while a revocation
      // that returns 3.9999 adds 0.0001 to the fees.
      now[isVote ? "stakeRewards" : "stakeFees"] += isVote ? credits - paid : paid - credits;
      moved[isVote ? "voted" : "revoked"] += credits;
      const height = tx.height + CoinbaseMaturity;
      maturing.set(height, (maturing.get(height) ?? 0) + credits);
    }
    note();
  }
  // Returns that mature after the last transaction would otherwise have no row.
  matureUpTo(chain().tip.height);
  return { rows, moved };
};

const STATUS = { vote: "voted", revocation: "revoked" } as Record<string, string>;

it("every value of the five exports matches the chain", async () => {
  const own = ownTransactions();
  // Makes sure that the setup produced all four kinds, since the comparisons below would also pass
  // without one of them.
  expect(new Set(own.map(({ tx }) => tx.kind))).toEqual(new Set(["regular", "ticket", "vote", "revocation"]));
  const { rows, moved } = balancesOver(own);

  const transactions = await exported(transactionStats);
  expect(transactions.map(({ time }) => Date.parse(String(time)) / 1000)).toEqual(own.map(({ tx }) => timeOf(tx)));
  expect(transactions).toMatchObject(
    own.map(({ tx, credits, debits, fee }) => ({
      hash: tx.hash,
      type: tx.kind,
      ...inCoins({ fee, amount: credits - debits, credits, debits }),
    })),
  );

  // The number of rows must match too, but columns that `rows` lacks are ignored.
  expect(await exported(balancesStats)).toMatchObject(rows);

  const days = await exported(dailyBalancesStats);
  expect(days.at(-1)).toMatchObject(rows.at(-1)!);
  // Adding decimal fractions leaves rounding errors, so the sums may differ by less than half of
  // the eighth decimal.
  for (const [name, atoms] of Object.entries(moved)) {
    // one day, unless midnight has just passed
    expect(days.reduce((sum, day) => sum + Number(day[name]), 0)).toBeCloseTo(coins(atoms), 8);
  }

  const bought = own.filter(({ tx }) => tx.kind === "ticket");
  const tickets = new Map((await exported(ticketStats)).map((row) => [row.ticketHash, row]));
  expect(tickets.size).toBe(bought.length);
  for (const { tx, price, fee } of bought) {
    // The check against `STATUS` comes first, so `ticketOf` is asked only about votes and
    // revocations.
    const spender = own.find((one) => one.tx.kind in STATUS && ticketOf(one.tx) === tx.hash);
    expect(tickets.get(tx.hash)).toMatchObject({
      status: spender ? STATUS[spender.tx.kind] : expect.stringMatching(/^(immature|live)$/),
      spenderHash: spender?.tx.hash ?? "",
      sentAmount: coins(price + fee),
      returnedAmount: spender ? coins(spender.credits) : "",
    });
  }

  const votes = await exported(voteTimeStats);
  expect(votes.reduce((sum, { count }) => sum + Number(count), 0)).toBe(
    own.filter(({ tx }) => tx.kind === "vote").length,
  );
});
