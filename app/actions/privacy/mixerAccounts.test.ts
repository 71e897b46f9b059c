/*
 * Creates the mixer's two accounts on a fake daemon that can fail at chosen moments. The daemon
 * keeps its accounts in a plain array, which `getNextAccount` extends and `getAccounts` lists. The
 * tests then compare that array, the accounts that got a passphrase and the stored configuration.
 * Because accounts can't be removed, the main concern is that lost answers and repeated attempts
 * never leave a duplicate.
 */
import { expect, it, vi } from "vitest";
import { memoryConfig } from "#test/page/bridge.ts";
import { openFakeWallet, testAccount } from "#test/page/fakeWallet.ts";
import { createNeededAccounts } from "./mixerAccounts.ts";

vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

/** A daemon that refuses calls: each entry of `failures` is used once, for the call that it names. */
const openWallet = (failures: Record<string, string[] | undefined> = {}) => {
  // The position in this array is the account's number: the first two are 0 and 1, so the new ones
  // become 2 and 3.
  const accounts = ["default", "savings"];
  const protectedAccounts: number[] = [];
  const config = memoryConfig();
  const fail = (call: string) => {
    // Taking the entry out lets the next attempt succeed.
    const failure = failures[call]?.shift();
    if (failure) throw new Error(failure);
  };
  const opened = openFakeWallet(
    {
      getWalletCfg: () => config,
      // Can fail at two points: before the account exists, and after it was added, when only the
      // answer is lost.
      getNextAccount: async (_service, passphrase, name) => {
        if (passphrase !== "right") throw new Error("invalid passphrase");
        fail(name);
        // `push` returns the new length: the third account gives 3, so its number is 2.
        const accountNumber = accounts.push(name) - 1;
        fail(`answer about ${name}`);
        return { accountNumber };
      },
      setAccountPassphrase: async (_service, number) => {
        fail("passphrase");
        protectedAccounts.push(number);
        return {};
      },
      getAccounts: async () => ({
        accountsList: accounts.map((accountName, accountNumber) => ({ accountName, accountNumber }) as never),
        currentBlockHash: "",
        currentBlockHeight: 1,
      }),
      getBalance: async () => testAccount(0, ""),
    },
    { grpc: { balances: accounts.map((name, number) => testAccount(number, name)) } },
  );
  return {
    ...opened,
    accounts,
    protectedAccounts,
    config,
    create: (passphrase = "right", mixed = "mixed", unmixed = "unmixed") =>
      opened.store.dispatch(createNeededAccounts(passphrase, mixed, unmixed)),
    notice: () => opened.store.getState().snackbar.messages.at(-1),
  };
};

it("creates the two accounts once when the answers are lost", async () => {
  const dropped = ["14 UNAVAILABLE: Connection dropped"];
  // Each call needs its own copy, because `fail` empties the array that it is given.
  const wallet = openWallet({ "answer about mixed": [...dropped], "answer about unmixed": [...dropped] });
  await wallet.create();
  expect(wallet.accounts).toEqual(["default", "savings", "mixed", "unmixed"]);
  expect(wallet.config.values).toEqual(configured);
});

/**
 * The test above may use this although it is declared later, since its body runs only after the
 * whole module was evaluated.
 */
const configured = { mixedaccount: 2, changeaccount: 3, mixedaccbranch: 0, send_from_unmixed: false };

it.each([
  { what: "no name is taken", failures: {} },
  { what: "the second account failed at first", failures: { unmixed: ["the daemon is busy"] } },
  { what: "the first account got no passphrase at first", failures: { passphrase: ["the daemon is busy"] } },
])("creates the two accounts once when $what", async ({ failures }) => {
  const hasFailure = Object.keys(failures).length > 0;
  const wallet = openWallet(failures);
  await wallet.create();
  if (hasFailure) {
    // The configuration is written only once both accounts exist, so a half-finished attempt
    // leaves nothing in it.
    expect(wallet.config.values).toEqual({});
    expect(JSON.stringify(wallet.notice())).toContain("the daemon is busy");
    // After the failure, "mixed" already exists as account 2. The retry accepts the taken name
    // because the session remembers having created that number.
    await wallet.create();
  }
  expect(wallet.accounts).toEqual(["default", "savings", "mixed", "unmixed"]);
  // A retry that protected the first account again would give 2, 2, 3.
  expect(wallet.protectedAccounts).toEqual([2, 3]);
  expect(wallet.config.values).toEqual(configured);
  expect(wallet.store.getState().walletLoader).toMatchObject({ mixedAccount: 2, changeAccount: 3 });
});

// The notice is compared as JSON, where quotes are escaped; hence the backslashes in the first
// pattern.
it.each([
  { what: "a name that is taken", names: ["mixed", "savings"], says: /named \\"savings\\" already exists/ },
  { what: "one name for both", names: ["mixed", "mixed"], says: /different names/ },
  { what: "a wrong passphrase", passphrase: "wrong", names: [], says: /wrongPassphrase/ },
])("creates no account with $what, and shows why", async ({ passphrase, names, says }) => {
  const wallet = openWallet();
  // Where a case gives no passphrase or names, the defaults of `create` apply.
  await wallet.create(passphrase, ...names);
  // In the first case "mixed" is free and comes first, yet it isn't created: both names are
  // checked before either account is made.
  expect(wallet.accounts).toEqual(["default", "savings"]);
  expect(wallet.config.values).toEqual({});
  expect(JSON.stringify(wallet.notice())).toMatch(says);
  expect(wallet.store.getState().grpc.createMixerAccountAttempt).toBe(false);
});
