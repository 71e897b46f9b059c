/*
 * Runs the account locking against a fake wallet whose `unlocked` set shows which accounts the
 * daemon holds open. The tests dispatch commands through a real store, then compare that set, the
 * outcome of the work and the state. The first test shuffles overlapping operations at random; the
 * others pin down single cases, such as refused accounts, lost answers, failing locks and services
 * that hold an account. The last two drive the monitor with fake timers, since it acts at
 * intervals of 30 seconds.
 */
import fc from "fast-check";
import { expect, it, vi } from "vitest";
import type { VSPTrackedTickets } from "#app/constants/records.ts";
import type { TrackedTickets } from "#app/reducers/vsp.ts";
import { heldCalls, lockedAccounts, openFakeWallet, testAccount } from "#test/page/fakeWallet.ts";
import {
  filterUnlockableAccounts,
  monitorLockableAccounts,
  relockAccounts,
  unlockAcctAndExecFn,
  unlockAllAcctAndExecFn,
} from "./accountLocks.ts";

// Puts the test bridge in place of the real one, so that wallet calls reach the answers each test
// supplies.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

/**
 * 2147483647, the one account number in these tests whose record is not encrypted.
 */
const IMPORTED = 2 ** 31 - 1;

/**
 * `checkEncrypted` and `unlockableAccounts` depend on `encrypted`, so this flag decides whether an
 * account can take part in locking.
 */
const account = (accountNumber: number) =>
  testAccount(accountNumber, undefined, { encrypted: accountNumber !== IMPORTED });

/**
 * Derived from the helper's optional second parameter, so it follows that signature.
 */
type Changes = NonNullable<Parameters<typeof openFakeWallet>[1]>;

/**
 * Opens a wallet with accounts 0, 1, 2 and IMPORTED. `changes.grpc` is spread after `balances`, so
 * a test can set another field there, such as `accountMixerRunning`, and keep the accounts. `pace`
 * lets a test decide when the daemon's answers arrive.
 */
const openWallet = (changes: Changes = {}, pace?: Parameters<typeof lockedAccounts>[1]) => {
  const balances = [0, 1, 2, IMPORTED].map((number) => account(number));
  const { unlocked, answers } = lockedAccounts(balances, pace);
  return {
    ...openFakeWallet(answers, { ...changes, grpc: { balances, ...changes.grpc } }),
    unlocked,
  };
};

it("keeps the accounts of every operation unlocked until it ends, and none after the last", async () => {
  const operation = fc.record({
    accounts: fc.uniqueArray(fc.constantFrom(0, 1, 2), { minLength: 1 }),
    outcome: fc.constantFrom("done", "failed", "wrong passphrase"),
  });
  // The scheduler picks the order in which daemon answers and work steps complete, so each run
  // interleaves two to four operations differently. They share three accounts, which makes
  // overlaps frequent.
  await fc.assert(
    fc.asyncProperty(fc.scheduler(), fc.array(operation, { minLength: 2, maxLength: 4 }), async (order, operations) => {
      const { store, unlocked } = openWallet({}, (answer) => order.schedule(answer));
      const locked: string[] = [];
      const running = operations.map(({ accounts, outcome }, i) => {
        // Records a locked account instead of throwing: an error thrown inside the work would be
        // taken for the operation's own outcome.
        const check = () => {
          for (const number of accounts) if (!unlocked.has(number)) locked.push(`${number} while ${i} runs`);
        };
        const work = async () => {
          check();
          // Gives other operations a chance to end in the middle of this one. The second check
          // then shows whether one of them locked a shared account.
          await order.schedule(Promise.resolve(), "work");
          check();
          if (outcome === "failed") throw new Error("failed");
        };
        const passphrase = outcome === "wrong passphrase" ? "wrong" : "right";
        // Both outcomes become plain strings, so one rejected operation does not end `Promise.all`
        // while others still run.
        return store.dispatch(unlockAcctAndExecFn(passphrase, accounts, work)).then(
          () => "done",
          (error: Error) => error.message,
        );
      });
      // Releases scheduled steps until all operations have settled, including their relocking.
      await order.waitFor(Promise.all(running));
      expect(locked).toEqual([]);
      expect([...unlocked]).toEqual([]);
      // `lockReleasedAccounts` treats a count above 0 as busy. If a failed operation left it
      // raised, the monitor would skip its checks from then on.
      expect(store.getState().control.unlockAndExecFnRunning).toBe(0);
      // A wrong passphrase must fail its own operation without changing the outcome of those that
      // overlap with it.
      expect(await Promise.all(running)).toEqual(
        operations.map(({ outcome }) => (outcome === "wrong passphrase" ? "invalid passphrase" : outcome)),
      );
    }),
    { numRuns: 200 },
  );
});

it("does nothing with an account that has no passphrase of its own", async () => {
  const { store } = openWallet();
  const work = vi.fn();
  // `checkEncrypted` throws plain strings, hence `toBe` and not `toThrow`. Account 7 in the next
  // line is absent from the balances.
  await expect(store.dispatch(unlockAcctAndExecFn("right", [IMPORTED], work))).rejects.toBe("Account not encrypted");
  await expect(store.dispatch(unlockAcctAndExecFn("right", [7], work))).rejects.toBe("Account not found");
  expect(work).not.toHaveBeenCalled();
});

it("unlocks all accounts, and keeps them unlocked with leaveUnlock", async () => {
  const { store, unlocked } = openWallet();
  await store.dispatch(unlockAllAcctAndExecFn("right", async () => {}, true));
  expect([...unlocked].sort()).toEqual([0, 1, 2]);
  // The fourth record is IMPORTED, which `unlockableAccounts` leaves out, so it stays locked
  // without causing an error.
  expect(store.getState().grpc.balances.map((record) => record.unlocked)).toEqual([true, true, true, false]);
  // The argument is merely a fallback. The daemon's list names 0, 1 and 2 as unlocked, so an empty
  // array still locks all three.
  await store.dispatch(relockAccounts([]));
  expect([...unlocked]).toEqual([]);
});

it("locks the given accounts when the daemon does not tell which are unlocked", async () => {
  const { store, unlocked, answers } = openWallet();
  await store.dispatch(unlockAllAcctAndExecFn("right", async () => {}, true));
  // With no list from the daemon, `lockUnneeded` falls back on the given accounts: 1 is locked,
  // while 0 and 2 stay open.
  answers.getAccounts = async () => {
    throw new Error("busy");
  };
  await store.dispatch(relockAccounts([1]));
  expect([...unlocked].sort()).toEqual([0, 2]);
});

it("locks an account again when the daemon does not confirm the lock", async () => {
  const { store, answers, unlocked } = openWallet();
  const { lockAccount } = answers;
  let isLost = false;
  answers.lockAccount = async (...args) => {
    // Flips on each call: the first lock is dropped before it reaches the fake daemon, the second
    // goes through. The account can therefore end up locked only if the command is sent again.
    isLost = !isLost;
    if (isLost) throw "14 UNAVAILABLE: Connection dropped";
    return lockAccount!(...args);
  };
  expect(await store.dispatch(unlockAcctAndExecFn("right", [0], async () => "signed"))).toBe("signed");
  expect([...unlocked]).toEqual([]);
});

it("fails when an account cannot be locked after the work", async () => {
  const { store, answers } = openWallet();
  answers.lockAccount = async () => {
    throw new Error("disk full");
  };
  // The work succeeds, but its result is given up: the relocking in the `finally` block rejects,
  // and that error replaces the returned value.
  await expect(store.dispatch(unlockAcctAndExecFn("right", [1], async () => "result"))).rejects.toThrow("disk full");
  // The array must also match in length, so the user sees one notice, although the lock, the
  // relock and the whole operation each dispatch a failure.
  expect(store.getState().snackbar.messages).toMatchObject([{ values: { originalError: "Error: disk full" } }]);
});

/**
 * Fills in just the commitment account of each ticket, the field these cases depend on.
 */
const trackedFrom = (...accounts: number[]): TrackedTickets => ({
  vsp: { host: "vsp", tickets: accounts.map((commitmentAccount) => ({ commitmentAccount }) as never) },
});

// The mixer's accounts are given by number; those of the exchange and the ticket purchases by
// name, which is looked up in the balances. The resting mixer shows that its accounts are held
// only while it runs.
it.each<{ what: string; state: Changes; mayBeLocked: number[] }>([
  { what: "nothing runs", state: {}, mayBeLocked: [0, 1, 2] },
  { what: "the exchange has an account", state: { walletLoader: { dexAccount: "account 1" } }, mayBeLocked: [0, 2] },
  { what: "a VSP still gets its fee", state: { vsp: { trackedTickets: trackedFrom(0, 2) } }, mayBeLocked: [1] },
  { what: "a mixer rests", state: { walletLoader: { mixedAccount: 1, changeAccount: 2 } }, mayBeLocked: [0, 1, 2] },
  {
    what: "a mixer runs",
    state: { walletLoader: { mixedAccount: 1, changeAccount: 2 }, grpc: { accountMixerRunning: true } },
    mayBeLocked: [0],
  },
  {
    what: "the auto-buyer runs",
    state: { vsp: { ticketAutoBuyerRunning: true, account: "account 2" } },
    mayBeLocked: [0, 1],
  },
  {
    what: "tickets are bought",
    state: { control: { purchaseTicketsRequestAttempt: true }, vsp: { selectedAccountForTicketPurchase: "account 0" } },
    mayBeLocked: [1, 2],
  },
])("may lock $mayBeLocked when $what", ({ state, mayBeLocked }) => {
  const { store } = openWallet(state);
  expect(filterUnlockableAccounts([0, 1, 2], store.getState())).toEqual(mayBeLocked);
});

it("locks an account once its last fee is paid, but not while an operation runs", async () => {
  vi.useFakeTimers();
  try {
    const { store, unlocked, answers } = openWallet({
      vsp: { trackedTickets: trackedFrom(1, 2), canDisableProcessManaged: false },
    });
    const getVSPTrackedTickets = vi.fn(async (): Promise<VSPTrackedTickets[]> => []);
    answers.getVSPTrackedTickets = getVSPTrackedTickets;
    await store.dispatch(unlockAllAcctAndExecFn("right", async () => {}, true));
    store.dispatch(monitorLockableAccounts());
    // Starting the monitor again stops the earlier timer, so one interval later there is still a
    // single request.
    store.dispatch(monitorLockableAccounts());

    const { call: work, asked } = heldCalls<[], void>();
    // `leaveUnlock` keeps the operation from relocking at its end, so the request counted below
    // comes from the monitor.
    const operation = store.dispatch(unlockAcctAndExecFn("right", [0], work, true));
    // A check falls due after 30 seconds, but the held work counts as a running operation, so the
    // monitor returns before it asks for tickets.
    await vi.advanceTimersByTimeAsync(30_000);
    expect(getVSPTrackedTickets).not.toHaveBeenCalled();
    asked[0]!.answer();
    await operation;
    // The next check gets an empty ticket list, so accounts 1 and 2 are released. Locking then
    // covers whatever the daemon reports as unlocked and not needed, which includes account 0.
    await vi.advanceTimersByTimeAsync(30_000);
    expect(getVSPTrackedTickets).toHaveBeenCalledTimes(1);
    expect([...unlocked]).toEqual([]);
  } finally {
    // Restored even after a failed expectation, since fake timers would otherwise carry over into
    // later tests.
    vi.useRealTimers();
  }
});

it("stops without an error when the wallet closes, also between two steps", async () => {
  vi.useFakeTimers();
  try {
    // The request stays unanswered, so the session ends while the monitor is waiting for the
    // daemon.
    const { call, asked } = heldCalls<unknown[], VSPTrackedTickets[]>();
    const { store } = openFakeWallet({ getVSPTrackedTickets: call });
    store.dispatch({ type: "SESSION_OPENED" });
    store.dispatch({ type: "GETWALLETSERVICE_SUCCESS", walletService: "wallet" });
    store.dispatch(monitorLockableAccounts());
    await vi.advanceTimersByTimeAsync(30_000);
    expect(asked).toHaveLength(1);
    store.dispatch({ type: "SESSION_ENDED" });
    // an unhandled rejection fails the whole test run
    await vi.advanceTimersByTimeAsync(60_000);
    // The 60 seconds span two more intervals, in which no further request may go out.
    expect(asked).toHaveLength(1);
  } finally {
    vi.useRealTimers();
  }
});
