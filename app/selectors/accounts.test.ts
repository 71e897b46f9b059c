/*
 * Checks how balance records become totals, picker options, mixer exclusions and a sorted list of
 * wallets. Each test builds a state, mostly through `withBalances`, and compares what the
 * selectors return with worked values. The records in `four` are shared: an empty account, a
 * hidden one, one with coins and the imported one. The test about reuse compares with `toBe`,
 * because there it matters that the same object comes back and not merely an equal one.
 */
import { expect, it } from "vitest";
import type { AvailableWallet } from "#app/constants/channels.ts";
import { ATOMS, type CurrencyDisplay, TAV } from "#app/constants/quelmont.ts";
import type { AccountBalance } from "#app/constants/records.ts";
import { slices } from "#app/reducers/index.ts";
import { testAccount } from "#test/page/fakeWallet.ts";
import { testState } from "#test/page/testState.ts";
import * as selectors from "./index.ts";

const account = (accountNumber: number, changes: Partial<AccountBalance> = {}) =>
  testAccount(accountNumber, `account-${accountNumber}`, changes);
/**
 * Needs both marks of the imported account: the selectors for totals and pickers recognise it by
 * its name, whereas `unlockableAccounts` goes by its number.
 */
const imported = account(2 ** 31 - 1, { accountName: "imported", spendable: 7, total: 7, unconfirmed: 2 });
const four = [
  account(0),
  account(1, { hidden: true }),
  account(2, { spendable: 5, total: 6, unconfirmed: 1 }),
  imported,
];

/**
 * Spreads the initial settings so that replacing the currency leaves the other settings at their
 * defaults.
 */
const withBalances = (balances: AccountBalance[], walletLoader = {}, currencyDisplay: CurrencyDisplay = TAV) =>
  testState({
    grpc: { balances },
    walletLoader,
    settings: { currentSettings: { ...slices.settings.initial.currentSettings, currencyDisplay } },
  });
const values = (options: { value: number }[]) => options.map(({ value }) => value);

it("offers hidden accounts for spending only, and the imported account neither for spending nor for receiving", () => {
  const state = withBalances(four);
  expect(values(selectors.visibleAccounts(state))).toEqual([0, 2]);
  expect(values(selectors.spendingAccounts(state))).toEqual([0, 2]);

  // Account 1 is hidden but has 3 to spend, and account 0 is empty but still offered. The expected
  // [1, 0] also shows that options keep the order of the balances.
  const hiddenCoins = withBalances([account(1, { hidden: true, spendable: 3 }), account(0)]);
  expect(values(selectors.visibleAccounts(hiddenCoins))).toEqual([0]);
  expect(values(selectors.spendingAccounts(hiddenCoins))).toEqual([1, 0]);
});

it("counts the imported account's coins as locked", () => {
  const state = withBalances(four);
  // 6 of account 2 and 7 of the imported account make 13. Of these, 5 are spendable because the
  // imported 7 do not count, which leaves 13 - 5 = 8 locked.
  expect(selectors.totalBalance(state)).toBe(13);
  expect(selectors.spendableTotalBalance(state)).toBe(5);
  expect(selectors.lockedTotalBalance(state)).toBe(8);
  expect(selectors.unconfirmedTotalBalance(state)).toBe(1);
});

it.each([
  { spendable: 150_000_000, unit: TAV, text: "1.5 TAV" },
  { spendable: 150_000_000, unit: ATOMS, text: "150000000 atoms" },
  { spendable: 10, unit: TAV, text: "1e-7 TAV" },
])("shows $spendable atoms as $text", ({ spendable, unit, text }) => {
  // The unit is cast because the table's literals widen to plain strings.
  const [option] = selectors.visibleAccounts(withBalances([account(0, { spendable })], {}, unit as CurrencyDisplay));
  expect(option).toMatchObject({ spendableAndUnit: text, label: `account-0: ${text}`, spendable });
});

it("reuses every option except that of the account that changed", () => {
  const before = withBalances(four);
  const [first, third] = selectors.visibleAccounts(before);
  const changed = account(2, { spendable: 6 });
  // Passes the same record objects for the accounts that did not change, since options are cached
  // by the identity of the record.
  const after = { ...before, grpc: { ...before.grpc, balances: [four[0]!, four[1]!, changed, imported] } };
  expect(selectors.visibleAccounts(after)[0]).toBe(first);
  expect(selectors.visibleAccounts(after)[1]).not.toBe(third);

  const list = selectors.visibleAccounts(after);
  // Replaces the hidden account's record and drops the imported one. Neither is visible, so the
  // filtered list has the same elements as before and the earlier array must be returned.
  const unseen = {
    ...after,
    grpc: { ...after.grpc, balances: [four[0]!, account(1, { hidden: true, total: 9 }), changed] },
  };
  expect(selectors.visibleAccounts(unseen), "a hidden account changed").toBe(list);
});

it.each([
  {
    mixedAccount: 2,
    allowSendFromUnmixed: false,
    leftOut: [0, 1, 2 ** 31 - 1],
    fromPicker: [0, 1, 2 ** 31 - 1],
    first: 2,
  },
  { mixedAccount: 2, allowSendFromUnmixed: true, leftOut: [0, 1, 2 ** 31 - 1], fromPicker: [], first: 2 },
  { mixedAccount: 0, allowSendFromUnmixed: false, leftOut: [], fromPicker: [], first: 0 },
  { mixedAccount: 1, allowSendFromUnmixed: true, leftOut: [0, 2, 2 ** 31 - 1], fromPicker: [], first: undefined },
])(
  "with mixed account $mixedAccount and unmixed sending $allowSendFromUnmixed",
  ({ leftOut, fromPicker, first, ...loader }) => {
    // `loader` holds what is left of the row, `mixedAccount` and `allowSendFromUnmixed`, and goes
    // into the `walletLoader` slice as it is.
    const state = withBalances(four, loader);
    expect(selectors.getNotMixedAccounts(state)).toEqual(leftOut);
    expect(selectors.getNotMixedAcctIfAllowed(state)).toEqual(fromPicker);
    // Mixed account 1 is hidden, so it has no visible option and the result is undefined instead
    // of a fallback to account 0.
    expect(selectors.defaultSpendingAccount(state)?.value).toBe(first);
    expect(selectors.getMixedAccountName(state)).toBe(
      loader.mixedAccount ? `account-${loader.mixedAccount}` : undefined,
    );
  },
);

it("never offers the imported account for unlocking", () => {
  const state = withBalances([account(0), account(3, { encrypted: false }), imported]);
  expect(selectors.unlockableAccounts(state)).toEqual([account(0)]);
});

it("lists the network's wallets: the one used last first, and those never used in the order of the folder", () => {
  const wallet = (name: string, lastAccess?: number): AvailableWallet => ({
    network: "mainnet",
    wallet: name,
    finished: true,
    lastAccess,
  });
  // "b" and "a" have no last access and are deliberately not in alphabetical order, so the
  // expected result shows that the sort leaves them as they came.
  const availableWallets = [wallet("b"), wallet("old", 1_000), wallet("a"), wallet("new", 2_000)];
  const daemon = {
    availableWallets: [...availableWallets, { ...wallet("other", 3_000), network: "testnet" as const }],
  };
  const options = selectors.sortedAvailableWallets(testState({ daemon }));
  expect(options.map(({ label }) => label)).toEqual(["new (mainnet)", "old (mainnet)", "b (mainnet)", "a (mainnet)"]);
  expect(options[0]).toMatchObject({ value: availableWallets[3], lastAccess: new Date(2_000) });
  expect(options[2]!.lastAccess).toBeUndefined();
  expect(selectors.sortedAvailableWallets(testState())).toEqual([]);
});
