/** A store with an open wallet, for components that use one. */
import { configureStore, createPageHistory, type State } from "#app/store/index.ts";
import { testAccount } from "#test/page/fakeWallet.ts";
import { testState } from "#test/page/testState.ts";

const coins = 100_000_000;

/**
 * Takes the amount in whole coins and stores it in the smallest unit, so 42.5 becomes
 * 4,250,000,000. Spendable and total are equal, which means that nothing is locked.
 */
const account = (accountNumber: number, accountName: string, spendable: number) =>
  testAccount(accountNumber, accountName, {
    spendable: spendable * coins,
    total: spendable * coins,
    externalKeys: 20,
    internalKeys: 20,
    HDPath: `m / 44' / 1' / ${accountNumber}'`,
  });

/**
 * The numbers 1 and 2 must fit the mixed and change accounts that sampleStore sets. The long name
 * and the eight decimals test narrow layouts.
 */
export const sampleAccounts = [
  account(0, "default", 42.5),
  account(1, "mixed", 1204.12345678),
  account(2, "unmixed", 3.2),
  account(3, "Savings for the boat that has no name yet", 12),
];

/**
 * The two slices with defaults are merged after the other changes; spreading the changes alone
 * would replace a whole slice, and a test that sets one field of grpc would lose its balances. A
 * default history is created anew for each call.
 */
export const sampleStore = (
  changes: { [Slice in keyof State]?: Partial<State[Slice]> } = {},
  history = createPageHistory(),
) =>
  configureStore(
    testState({
      ...changes,
      grpc: { balances: sampleAccounts, walletService: "gallery", ...changes.grpc },
      walletLoader: { mixedAccount: 1, changeAccount: 2, ...changes.walletLoader },
    }),
    history,
  );
