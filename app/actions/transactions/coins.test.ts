/**
 * Random operations on the wallet's coins: payments in and out, tickets, mined and removed blocks, interrupted streams,
 * restarts. After each of them the page must show the daemon's balances to the atom, and these must match the chain.
 * QUELMONT_TEST_ROUNDS sets the number of rounds; one takes about half a second.
 */
import fc from "fast-check";
import { afterAll, beforeAll, beforeEach, expect, it, vi } from "vitest";
import { TestNetParams, UNIT_DIVISOR } from "#app/constants/tavrel.ts";
import { sortedAccounts } from "#app/selectors/index.ts";
import { eventually } from "#test/eventually.ts";
import { createHome, type Home, type Launched, launch, PASSPHRASE } from "#test/page/launch.ts";
import { ownCoins } from "#test/page/ownCoins.ts";
import { shortenPauses } from "#test/page/pauses.ts";
import { abandonTransactionAttempt } from "../application/housekeeping.ts";
import {
  clearTransaction,
  constructTransactionAttempt,
  filterUnlockableAccounts,
  getNextAccountAttempt,
  purchaseTicketsAttempt,
  setAccountsPass,
  signTransactionAttempt,
  startTicketBuyerAttempt,
  ticketBuyerCancel,
} from "../ControlActions.ts";
import {
  getAccountMixerServiceAttempt,
  runAccountMixer,
  setCoinjoinCfg,
  stopAccountMixer,
} from "../privacy/accountMixer.ts";
import { balancesStats } from "../statistics/balanceHistory.ts";
import { generateStat } from "../statistics/statCalculation.ts";
import { closeWalletRequest } from "../wallet/walletClosing.ts";

// Vitest hoists this above the imports, so the actions imported above already get the test bridge.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

/**
 * One home, page and chain serve the whole file. Every test and every round starts with the coins
 * that the earlier ones left, so expectations have to be relative or concern a fresh account.
 */
let home: Home;
let page: Launched;
let coinsOnChain: ReturnType<typeof ownCoins>;

/**
 * Reads the store anew at each call. A state kept across an await would miss what arrived
 * meanwhile, and the service may be another one after reopening.
 */
const state = () => page.store.getState();
const service = () => state().grpc.walletService!;

// Random operations may well fail, for example by sending more than an account holds, so
// console.error is silenced.
beforeEach(() => {
  vi.spyOn(console, "error").mockReturnValue();
  shortenPauses();
});

// The order matters: the wallet has to be created before it is opened, and opened before it can
// add an account. The generators below draw account 0 or 1, so "savings" must exist before the
// first round.
beforeAll(async () => {
  home = await createHome();
  page = launch(home);
  coinsOnChain = ownCoins(home.control.network, await page.create("coins"));
  await page.openWallet();
  await page.store.dispatch(setAccountsPass(PASSPHRASE));
  await page.store.dispatch(getNextAccountAttempt(PASSPHRASE, "savings"));
});
afterAll(() => home.remove());

/**
 * Throws while no account has this name. Within `eventually`, that means waiting until the page
 * shows the account.
 */
const numberOf = (name: string) => state().grpc.balances.find(({ accountName }) => accountName === name)!.accountNumber;

const addressOf = async (account: number) => (await page.wallet.getNextAddress(service(), account)).address;

/**
 * Constructs and signs in two steps, as the page does. If no transaction could be constructed,
 * there is no response and nothing is signed: the operation then ends without a payment, which is
 * a valid outcome for a random amount.
 */
const send = async (from: number, destination: string, atoms: number) => {
  const { dispatch } = page.store;
  // as an edited form does: a signed transaction that could not be published would stay
  dispatch(clearTransaction());
  await dispatch(constructTransactionAttempt(from, 0, [{ destination, amount: atoms }]));
  const { constructTxResponse } = state().control;
  if (constructTxResponse)
    await dispatch(signTransactionAttempt(PASSPHRASE, constructTxResponse.unsignedTransaction, from));
};

const account = fc.constantFrom(0, 1);
const atoms = fc.integer({ min: 10_000, max: 60 * UNIT_DIVISOR });
const blocks = fc.integer({ min: 1, max: 4 });
/**
 * Each operation pairs a description, which fast-check prints for a failing round, with the
 * function that does it. The generators are built when the module loads, before there is a page,
 * so addresses and waiting transactions may only be looked up inside `run`.
 */
const happening = fc.oneof(
  fc.record({ account, atoms }).map(({ account, atoms }) => ({
    what: `pay ${atoms} to account ${account}`,
    run: async () => home.control.pay(await addressOf(account), atoms),
  })),
  fc.record({ account, atoms }).map(({ account, atoms }) => ({
    what: `send ${atoms} from account ${account} away`,
    run: () => send(account, TestNetParams.TreasuryAddress, atoms),
  })),
  fc.record({ account, atoms }).map(({ account, atoms }) => ({
    what: `move ${atoms} from account ${account} to the other`,
    // `1 - account` turns 0 into 1 and 1 into 0, which is why the accounts drawn must be exactly
    // these two.
    run: async () => send(account, await addressOf(1 - account), atoms),
  })),
  fc.record({ account, count: fc.integer({ min: 1, max: 3 }) }).map(({ account, count }) => ({
    what: `buy ${count} tickets from account ${account}`,
    run: () => {
      const option = { value: account, name: "", spendable: 0, encrypted: true };
      return page.store.dispatch(
        purchaseTicketsAttempt(PASSPHRASE, option, count, { host: "vsp.example.org", pubkey: "key" }),
      );
    },
  })),
  fc.constant({
    what: "have a ticket miss its vote",
    run: async () => {
      // Takes the first live ticket of the chain; without one, the operation does nothing.
      const [ticket] = home.control.network.chain.liveTickets.keys();
      if (ticket) await home.control.missVote(ticket);
    },
  }),
  fc.nat().map((which) => ({
    what: `abandon what waits in place ${which}`,
    run: async () => {
      const waiting = state().grpc.unminedTransactions;
      // The remainder fits any number to the list: 7 with three waiting picks index 1. With an
      // empty list it is NaN, nothing is chosen, and the operation is skipped.
      const chosen = waiting[which % waiting.length];
      if (chosen) await page.store.dispatch(abandonTransactionAttempt(chosen.txHash));
    },
  })),
  fc.nat().map((which) => ({
    what: `rule out what waits in place ${which}`,
    run: async () => {
      // Chooses from the chain's own unmined transactions, not from the page's list, and goes past
      // the page's actions: the wallet has to find out by itself.
      const waiting = [...home.control.network.chain.unmined.keys()];
      const chosen = waiting[which % waiting.length];
      if (chosen) await home.control.network.ask("drop", chosen);
    },
  })),
  blocks.map((count) => ({ what: `mine ${count}`, run: () => home.control.mine(count) })),
  blocks.map((count) => ({
    what: `mine ${count} for the wallet`,
    run: async () => home.control.mine(count, await addressOf(0)),
  })),
  fc
    .integer({ min: 1, max: 3 })
    .map((count) => ({ what: `take back ${count}`, run: () => home.control.detach(count) })),
  fc.constant({
    what: "lose the notifications",
    run: () => home.control.loseStream({ program: "vavidurid", call: "TransactionNotifications" }),
  }),
);

/**
 * What the daemon reports for each account, in the page's order, so that the two arrays can be
 * compared place by place.
 */
const held = () =>
  Promise.all(
    sortedAccounts(state()).map(async ({ accountNumber }) => ({
      accountNumber,
      ...(await page.wallet.getBalance(service(), accountNumber, 0)),
    })),
  );

/**
 * Turns records into sorted "hash height" strings, so that order does not count but a duplicate
 * does. Unmined records have a negative height and stay whatever the limit: from 50 on, -1 and 50
 * are kept and 49 is dropped.
 */
const placed = (records: Iterable<{ txHash: string | null; height: number }>, fromHeight = 0) =>
  [...records]
    .flatMap(({ txHash, height }) => (height < 0 || height >= fromHeight ? [`${txHash} ${height}`] : []))
    .sort();

/**
 * Every transaction with its block height, as the page and as the daemon list it. A wallet that was reopened has loaded
 * only its newest blocks.
 */
const transactions = async () => {
  const { regularTransactions, stakeTransactions } = state().grpc;
  const loaded = [...regularTransactions, ...stakeTransactions];
  // Only mined records set the lower limit of the comparison. If none is loaded, the minimum is
  // Infinity, and just the unmined ones remain in `listed`.
  const heights = loaded.flatMap(({ height }) => (height > 0 ? [height] : []));
  const { mined, unmined } = await page.wallet.getTransactions(service(), 1, -1);
  return { loaded: placed(loaded), listed: placed([...mined, ...unmined], Math.min(...heights)) };
};

/**
 * Closing has to finish before the page is shown again; then the same wallet is chosen and opened.
 */
const reopen = async () => {
  await page.store.dispatch(closeWalletRequest());
  page.show();
  await page.choose("coins");
  await page.openWallet();
};

const total = () => state().grpc.balances.reduce((sum, account) => sum + account.total, 0);

/** The balances after the last event of the balance history. */
const historyTotal = async () => {
  const { data } = await page.store.dispatch(generateStat({ calcFunction: balancesStats }));
  return data.at(-1)?.series.total ?? 0;
};

/**
 * The test's time limit grows with this: 15 rounds allow 75 seconds, while 12 or fewer get the
 * minimum of 60.
 */
const ROUNDS = Number(process.env.QUELMONT_TEST_ROUNDS ?? 15);

it(
  "shows the daemon's balances, which match the chain, after any operation",
  async () => {
    // An operation that is not waited for overlaps with the following ones. Only 0 out of the
    // values 0 to 7 reopens the wallet.
    const round = fc.record({
      happenings: fc.array(fc.record({ happening, isWaitedFor: fc.boolean() }), { maxLength: 14 }),
      isReopened: fc.integer({ min: 0, max: 7 }).map((chance) => chance === 0),
    });
    // `endOnFailure` reports the first failing round as it is. Shrinking would repeat smaller
    // rounds on the coins that the failed one left, so their results would say little.
    await fc.assert(
      fc.asyncProperty(round, async ({ happenings, isReopened }) => {
        const running: Promise<unknown>[] = [];
        for (const { happening, isWaitedFor } of happenings) {
          running.push(happening.run());
          // Waits for the latest operation only; earlier ones may still be running. All of them
          // have to end before the wallet may be closed or the balances compared.
          if (isWaitedFor) await running.at(-1);
        }
        await Promise.all(running);
        if (isReopened) await reopen();
        await home.control.mine(1);
        // Two independent sources: first the sum against the chain, then each account against the
        // daemon. Both are retried because the page learns of changes with a delay.
        await eventually(() => expect(total()).toBe(coinsOnChain(state().grpc.balances)));
        await eventually(async () => expect(sortedAccounts(state())).toMatchObject(await held()));
        // Ends only this round early. Later rounds go on with the reopened wallet and do compare
        // the lists, from the lowest loaded height on.
        if (isReopened) return;
        await eventually(async () => {
          const { loaded, listed } = await transactions();
          expect(loaded).toEqual(listed);
        });
        // Mining belongs inside the retry, as another transaction may appear between two attempts.
        await eventually(async () => {
          // the balance history only includes mined transactions
          if (home.control.network.chain.unmined.size > 0) await home.control.mine(1);
          expect(await historyTotal()).toBe(total());
        });
      }),
      { numRuns: ROUNDS, endOnFailure: true },
    );
  },
  Math.max(60_000, ROUNDS * 5000),
);

/**
 * Creates an account with a single coin of 100 TAV: the others keep what the random rounds left, including voting
 * tickets.
 */
const openAccountWithOneCoin = async (name: string) => {
  const coin = 100 * UNIT_DIVISOR;
  await page.store.dispatch(getNextAccountAttempt(PASSPHRASE, name));
  const number = await eventually(() => numberOf(name));
  const balance = () => state().grpc.balances.find(({ accountNumber }) => accountNumber === number)!.total;
  // The account must hold its full coin again and nothing may be waiting in the whole wallet, not
  // just in this account.
  const holdsItsCoin = () =>
    eventually(() => {
      expect([balance(), state().grpc.unminedTransactions]).toEqual([coin, []]);
      expect(total()).toBe(coinsOnChain(state().grpc.balances));
    });
  await home.control.pay(await addressOf(number), coin);
  await home.control.mine(1);
  await holdsItsCoin();
  /** Resolves with the payment's hash once the page shows it. */
  const pay = async (atoms: number) => {
    // Both are noted before sending: the hashes to recognise the new transaction, the balance to
    // measure the change.
    const [known, before] = [state().grpc.unminedTransactions.map(({ txHash }) => txHash), balance()];
    await send(number, TestNetParams.TreasuryAddress, atoms);
    // Strictly less, because the fee comes on top: paying 1 out of 100 must leave under 99.
    await eventually(() => expect(balance()).toBeLessThan(before - atoms));
    return eventually(() => state().grpc.unminedTransactions.find(({ txHash }) => !known.includes(txHash))!.txHash);
  };
  return { pay, holdsItsCoin };
};

it("restores the coins of an abandoned transaction, and removes what spent its change", async () => {
  const { pay, holdsItsCoin } = await openAccountWithOneCoin("abandoning");
  // Leaves a little under 1 as change, the account's only coin. The next payment of 0.5 must
  // therefore spend that change, and cannot outlive the first one. Afterwards the balance must be
  // 100 again.
  const first = await pay(99 * UNIT_DIVISOR);
  await pay(UNIT_DIVISOR / 2);
  await page.store.dispatch(abandonTransactionAttempt(first));
  await holdsItsCoin();
});

it("restores the coins of a transaction that a block made invalid", async () => {
  const { pay, holdsItsCoin } = await openAccountWithOneCoin("ruled out");
  // The payment is dropped while it waits, so the block mined next cannot contain it, and the page
  // must give back both amount and fee.
  await home.control.network.ask("drop", await pay(UNIT_DIVISOR));
  await home.control.mine(1);
  await holdsItsCoin();
});

it("mixes, also after buying tickets, and buys automatically, with the accounts unlocked until both stop", async () => {
  const { dispatch } = page.store;
  // Asks the daemon, since the page's state alone would not prove that an account is locked.
  const unlocked = async () => {
    const { accountsList } = await page.wallet.getAccounts(service());
    return accountsList.filter(({ accountUnlocked }) => accountUnlocked).map(({ accountNumber }) => accountNumber);
  };
  /** Some of these transactions pay the fees of earlier tickets. */
  const needlesslyUnlocked = async () => filterUnlockableAccounts(await unlocked(), state());
  for (const name of ["mixed", "unmixed"]) await dispatch(getNextAccountAttempt(PASSPHRASE, name));
  const [mixedAccount, changeAccount] = [numberOf("mixed"), numberOf("unmixed")];
  await dispatch(getAccountMixerServiceAttempt());
  dispatch(setCoinjoinCfg({ mixedNumber: mixedAccount, changeNumber: changeAccount }));
  await home.control.pay(await addressOf(changeAccount), 100 * UNIT_DIVISOR);
  await home.control.mine(1);

  await dispatch(runAccountMixer({ passphrase: PASSPHRASE, mixedAccount, changeAccount, mixedAccountBranch: 0 }));
  expect(state().grpc.accountMixerRunning).toBe(true);
  await eventually(() => expect(state().grpc.mixedAccountSpendableBalance).toBeGreaterThan(0));
  expect(await unlocked()).toContain(changeAccount);

  // Counted beforehand, since the random rounds may have left tickets; only an increase shows that
  // this purchase worked.
  const bought = state().grpc.stakeTransactions.size;
  const buying = { value: mixedAccount, name: "mixed", spendable: 0, encrypted: true };
  await dispatch(purchaseTicketsAttempt(PASSPHRASE, buying, 1, { host: "vsp.example.org", pubkey: "key" }));
  await eventually(() => expect(state().grpc.stakeTransactions.size).toBeGreaterThan(bought));
  // The mixer must be running after the purchase too, without being started again here.
  await eventually(() => expect(state().grpc.accountMixerRunning).toBe(true));
  await dispatch(stopAccountMixer());
  // Checked at once, without retrying: stopping must not resolve before the change account is
  // locked.
  expect(await unlocked()).not.toContain(changeAccount);

  // one coin for a single ticket, one for the VSP's fee
  for (const coins of [30, 1]) await home.control.pay(await addressOf(mixedAccount), coins * UNIT_DIVISOR);
  await home.control.mine(1);
  const known = state().grpc.stakeTransactions.size;
  await dispatch(startTicketBuyerAttempt(PASSPHRASE, buying, 0, { host: "vsp.example.org", pubkey: "key" }));
  await eventually(() => expect(state().grpc.stakeTransactions.size).toBeGreaterThan(known));
  // The mixer has stopped by now, so it is the ticket buyer that needs the change account unlocked
  // as well.
  expect(await unlocked()).toEqual(expect.arrayContaining([mixedAccount, changeAccount]));
  await dispatch(ticketBuyerCancel());
  // Retried, because fees still being paid can keep an account unlocked for a while after the
  // buyer stops.
  await eventually(async () => expect(await needlesslyUnlocked()).toEqual([]));
});

it("shows the same after the wallet was closed and reopened", async () => {
  const before = { balances: await held(), ...(await transactions()) };
  await reopen();
  expect(sortedAccounts(state())).toMatchObject(before.balances);
  // The reopened page may list fewer transactions than before, but none that the daemon did not
  // list earlier with the same height.
  expect(before.listed).toEqual(expect.arrayContaining((await transactions()).loaded));
});
