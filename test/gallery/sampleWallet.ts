/** A store with an open wallet, for components that use one. */
import type { AccountBalance } from "#app/constants/records.ts";
import { configureStore, createPageHistory, type State } from "#app/store/index.ts";
import { testState } from "#test/page/testState.ts";

const coins = 100_000_000;

const account = (accountNumber: number, accountName: string, spendable: number): AccountBalance => ({
  accountNumber,
  accountName,
  spendable: spendable * coins,
  total: spendable * coins,
  immatureReward: 0,
  immatureStakeGeneration: 0,
  lockedByTickets: 0,
  votingAuthority: 0,
  unconfirmed: 0,
  externalKeys: 20,
  internalKeys: 20,
  importedKeys: 0,
  encrypted: true,
  unlocked: false,
  hidden: false,
  HDPath: `m / 44' / 1' / ${accountNumber}'`,
});

export const sampleAccounts = [
  account(0, "default", 42.5),
  account(1, "mixed", 1204.12345678),
  account(2, "unmixed", 3.2),
  account(3, "Savings for the boat that has no name yet", 12),
];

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
