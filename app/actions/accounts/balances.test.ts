/*
 * Checks that account records stay correct when full lists, single balance requests and updates
 * overlap. The fake daemon lists the accounts at once but holds back its balance answers, so a
 * test can answer them in another order, or refuse one. Requests are addressed by their position
 * in `asked`, which keeps growing through a test. A test therefore waits for the expected number
 * of requests before it answers one.
 */
import { expect, it, vi } from "vitest";
import type { WalletBridge } from "#app/bridge.ts";
import type { Accounts, Balance } from "#app/constants/records.ts";
import { eventually } from "#test/eventually.ts";
import { heldCalls, openFakeWallet } from "#test/page/fakeWallet.ts";
import {
  getAccountsAttempt,
  getBalanceUpdateAttempt,
  getMixerAcctsSpendableBalances,
  hideAccount,
  showAccount,
  updateAccount,
} from "./balances.ts";

vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

/**
 * This is 2147483647, the last number in the account's path in the first test.
 */
const IMPORTED = 2 ** 31 - 1;

/**
 * Only the total and the spendable amount vary, so a test can tell by one number which answer a
 * record holds.
 */
const balance = (spendable: number): Balance => ({
  total: spendable,
  spendable,
  immatureReward: 0,
  immatureStakeGeneration: 0,
  lockedByTickets: 0,
  votingAuthority: 0,
  unconfirmed: 0,
});

/**
 * Integer keys are enumerated in ascending order, whatever order they were written in, so the
 * accounts and their balance requests follow the account numbers.
 */
const listing = (names: Record<number, string>): Accounts => ({
  accountsList: Object.entries(names).map(([number, accountName]) => ({
    accountNumber: Number(number),
    accountName,
    totalBalance: 0,
    externalKeyCount: 1,
    internalKeyCount: 1,
    importedKeyCount: 0,
    accountEncrypted: true,
    accountUnlocked: false,
  })),
  currentBlockHash: "",
  currentBlockHeight: 1,
});

/** Opens a wallet whose daemon answers a balance request when the test says so. */
const openWallet = (names: Record<number, string> = { 0: "default", 1: "savings", [IMPORTED]: "imported" }) => {
  const { call, asked } = heldCalls<Parameters<WalletBridge["getBalance"]>, Balance>();
  const config = { get: vi.fn(), set: vi.fn(), delete: vi.fn() };
  const { store } = openFakeWallet({
    getAccounts: async () => listing(names),
    getBalance: call,
    getWalletCfg: () => config,
  });
  // Balance requests go out only after the list of accounts has arrived, so they don't exist yet
  // right after a dispatch. The count must match exactly.
  const questions = (count: number) => eventually(() => expect(asked).toHaveLength(count), 1);
  return { store, asked, config, questions, records: () => store.getState().grpc.balances };
};

type Opened = ReturnType<typeof openWallet>;

/** Loads the accounts, and answers the balance requests with these spendable amounts in order. */
const load = async ({ store, asked, questions }: Opened, amounts: number[]) => {
  // Skips the requests of earlier steps. `amounts` needs one entry for each listed account, or the
  // wait for the requests fails.
  const before = asked.length;
  const loading = store.dispatch(getAccountsAttempt(true));
  await questions(before + amounts.length);
  for (const [i, amount] of amounts.entries()) asked[before + i]!.answer(balance(amount));
  await loading;
};

const spendable = ({ records }: Opened) =>
  Object.fromEntries(records().map((record) => [record.accountNumber, record.spendable]));

it("lists every account with its balance, its path and whether it is hidden", async () => {
  const opened = openWallet();
  // Comes before loading, because the records take `hidden` from this list when the balances
  // arrive.
  opened.store.dispatch({ type: "UPDATEHIDDENACCOUNTS", hiddenAccounts: [0] });
  await load(opened, [5, 6, 7]);
  expect(opened.records()).toMatchObject([
    { accountNumber: 0, accountName: "default", spendable: 5, hidden: true, encrypted: true },
    { accountNumber: 1, accountName: "savings", spendable: 6, hidden: false },
    { accountNumber: IMPORTED, spendable: 7, HDPath: expect.stringMatching(/^m \/ 44' \/ \d+' \/ 2147483647'$/) },
  ]);
});

it("keeps the balance that was requested last, in whatever order the daemon answers", async () => {
  const opened = openWallet({ 0: "default" });
  const { store, asked, questions } = opened;
  const loading = store.dispatch(getAccountsAttempt(true));
  // The list takes its number before it asks for balances. Waiting for its request makes it older
  // than the two single requests that follow.
  await questions(1);
  const first = store.dispatch(getBalanceUpdateAttempt(0, 0));
  const second = store.dispatch(getBalanceUpdateAttempt(0, 0));
  await questions(3);
  // The newest request is answered first with 30. The answers 20 and 10 belong to older requests,
  // so their amounts are ignored, although the list still supplies the account's name.
  asked[2]!.answer(balance(30));
  await second;
  asked[1]!.answer(balance(20));
  await first;
  asked[0]!.answer(balance(10));
  await loading;
  expect(spendable(opened)).toEqual({ 0: 30 });
});

it("keeps an account's update that arrives while the accounts are being listed", async () => {
  const opened = openWallet({ 0: "default", 1: "old name" });
  const { store, asked, questions } = opened;
  const loading = store.dispatch(getAccountsAttempt(true));
  await questions(2);
  // Both updates are newer than the list being read. Account 1 keeps its new name but takes its
  // balance from the list, as the update held no amounts. Account 2 is not in the list and is kept
  // because it was updated after the list was requested.
  store.dispatch(updateAccount({ accountNumber: 1, accountName: "new name" }));
  store.dispatch(updateAccount({ accountNumber: 2, accountName: "just created" }));
  asked[0]!.answer(balance(1));
  asked[1]!.answer(balance(2));
  await loading;
  expect(opened.records().map(({ accountName }) => accountName)).toEqual(["default", "new name", "just created"]);
  expect(spendable(opened)).toEqual({ 0: 1, 1: 2, 2: 0 });
});

it("keeps every balance when one request fails, and still lists the accounts", async () => {
  const opened = openWallet({ 0: "default", 1: "savings" });
  await load(opened, [5, 6]);
  const before = opened.records();
  const loading = opened.store.dispatch(getAccountsAttempt(true));
  // Two requests from the first load and two from this one.
  await opened.questions(4);
  opened.asked[2]!.answer(balance(50));
  opened.asked[3]!.refuse(new Error("busy"));
  await expect(loading).resolves.toMatchObject({ accountsList: { length: 2 } });
  // The same array, not just an equal one: the 50 that did arrive was not stored either.
  expect(opened.records()).toBe(before);
});

it("hides and shows an account, in the wallet's settings and in its record", async () => {
  const opened = openWallet({ 0: "default", 1: "savings" });
  await load(opened, [5, 6]);
  const { store, config, records } = opened;
  store.dispatch(hideAccount(1));
  // Hiding an account twice must not list it twice.
  store.dispatch(hideAccount(1));
  expect(config.set).toHaveBeenLastCalledWith("hiddenaccounts", [1]);
  expect(records()[1]).toMatchObject({ hidden: true });
  // The duplicate shows that showing an account removes all its entries: [1, 0, 1] becomes [0].
  store.dispatch({ type: "UPDATEHIDDENACCOUNTS", hiddenAccounts: [1, 0, 1] });
  store.dispatch(showAccount(1));
  expect(config.set).toHaveBeenLastCalledWith("hiddenaccounts", [0]);
  expect(records()[1]).toMatchObject({ hidden: false });
});

it("reads the mixer's spendable balance only from the accounts that exist", async () => {
  const { store, asked, questions } = openWallet();
  // Sets an old amount while there are no mixer accounts. Reading must clear it without asking the
  // daemon, which the count of one request further down confirms.
  store.dispatch({ type: "MIXERACCOUNTS_SPENDABLE_BALANCE", balances: { mixedAccountSpendableBalance: 1 } });
  await store.dispatch(getMixerAcctsSpendableBalances());
  expect(store.getState().grpc.mixedAccountSpendableBalance).toBeUndefined();
  store.dispatch({ type: "CREATEMIXERACCOUNTS_SUCCESS", mixedAccount: 1, changeAccount: 2, mixedAccountBranch: 0 });
  const reading = store.dispatch(getMixerAcctsSpendableBalances());
  await questions(1);
  asked[0]!.answer(balance(7));
  // The second account is asked about only after the first was answered, so waiting for both
  // requests at once would never succeed.
  await questions(2);
  asked[1]!.answer(balance(8));
  await reading;
  expect(asked.map(({ args }) => args[1])).toEqual([1, 2]);
  expect(store.getState().grpc).toMatchObject({ mixedAccountSpendableBalance: 7, changeAccountSpendableBalance: 8 });
});
