/*
 * Checks when the creation of a wallet account is refused, against a daemon that answers from two
 * shared lists. Each test fills `accounts` with the existing numbers and, where it matters, `used`
 * with those that have received coins. A successful creation appends to `accounts`, so it changes
 * what the next check sees.
 */
import { afterAll, beforeAll, expect, it } from "vitest";
import { startBridge, startDaemon, useTemporaryHome } from "#test/bridge/testBridge.ts";

const IMPORTED = 2 ** 31 - 1;

let restoreHome: () => void;
let daemon: Awaited<ReturnType<typeof startDaemon>>;
let accounts: number[] = [];
let used: number[] = [];

beforeAll(async () => {
  restoreHome = useTemporaryHome();
  daemon = await startDaemon({
    WalletService: {
      accounts: (_call, done) => done(null, { accounts: accounts.map((accountNumber) => ({ accountNumber })) }),
      getTransactions: (call) => {
        const credits = used.map((account) => ({ account }));
        call.write({ minedTransactions: { transactions: [{ credits }] } });
        call.end();
      },
      nextAccount: (_call, done) => {
        // Ordinary accounts are numbered from 0 without gaps, so their count is the next number: 0
        // to 9 give 10.
        const accountNumber = accounts.filter((number) => number !== IMPORTED).length;
        accounts.push(accountNumber);
        done(null, { accountNumber });
      },
    },
  });
});
afterAll(() => {
  daemon.kill();
  restoreHome();
});

it("checks each of several accounts that are created at once", async () => {
  accounts = Array.from({ length: 10 }, (_, number) => number);
  const { wallet } = startBridge();
  const service = await daemon.open(wallet.getWalletService);
  const create = (name: string) => wallet.getNextAccount(service, "passphrase", name);
  // The highest existing account is 9, so the three calls ask for 10, 11 and 12. With nothing
  // used, 10 is the limit.
  expect(await Promise.allSettled(["one", "two", "three"].map(create))).toMatchObject([
    { status: "fulfilled" },
    { status: "rejected" },
    { status: "rejected" },
  ]);
  // A credit in account 10 moves the limit to 20, so 11 is allowed.
  used = [10];
  await create("four");
});

// `unused` is the highest ordinary account before the call. From 9, the new account 10 is within
// the limit. From 10, account 11 needs a credit in account 1 or later, and one in the imported
// account doesn't count.
it.each([
  { unused: 9, usedAccounts: [0], isRefused: false },
  { unused: 10, usedAccounts: [0, IMPORTED], isRefused: true },
  { unused: 10, usedAccounts: [], isRefused: true },
  { unused: 10, usedAccounts: [0, 1], isRefused: false },
])("creates no account that a restored wallet would not find: $unused, $usedAccounts", async (example) => {
  accounts = [...Array.from({ length: example.unused + 1 }, (_, number) => number), IMPORTED];
  used = example.usedAccounts;
  const { wallet } = startBridge();
  const creating = wallet.getNextAccount(await daemon.open(wallet.getWalletService), "passphrase", "next");
  if (example.isRefused) await expect(creating).rejects.toThrow("The last 10 accounts are unused");
  else await expect(creating).resolves.toEqual({ accountNumber: example.unused + 1 });
});
