/**
 * Unlocks accounts for as long as something needs them, and locks them again.
 *
 * No call that signs or spends carries a passphrase: `unlockAcctAndExecFn` unlocks the accounts, does the work and has
 * them locked. Operations may overlap. An account stays unlocked until the last one that uses it has ended, and while a
 * running service needs it; the locks and unlocks of one account reach the daemon one after the other.
 */

import { wallet } from "#app/bridge.ts";
import {
  balances,
  canDisableProcessManaged,
  getChangeAccount,
  getMixedAccount,
  getRunningIndicator,
  getVSPTicketBuyerAccount,
  getVSPTrackedTicketsCommitAccounts,
  requireWalletService,
  selectedAccountForTicketPurchase,
  unlockableAccounts,
} from "#app/selectors/index.ts";
import { type Command, perSession, type Session, type State, type Step, WalletClosed } from "#app/store/index.ts";
import { runInBackground, waitForAll } from "../core/backgroundWork.ts";
import { enqueue } from "../core/enqueue.ts";
import { logError } from "../core/errorLog.ts";
import { runChange } from "../core/runChange.ts";
import { setNeedsBallotdProcessTickets } from "../staking/ticketProcessing.ts";
import { getVSPTrackedTickets } from "../staking/trackedTickets.ts";
import { getAccountsAttempt, updateAccount } from "./balances.ts";

const MONITOR_PAUSE = 30_000;

/** By account, how many running operations need it unlocked. */
const usesOf = perSession(() => new Map<number, number>());

/** Counts the accounts as in use until the returned function is called. */
const use = (session: Session, accountNumbers: readonly number[]): (() => void) => {
  const counts = usesOf(session);
  const count = (change: 1 | -1) => {
    for (const account of accountNumbers) counts.set(account, (counts.get(account) ?? 0) + change);
  };
  count(1);
  return () => count(-1);
};

const isInUse = (session: Session, accountNumber: number): boolean => Boolean(usesOf(session).get(accountNumber));

/** Leaves out the accounts that must stay unlocked: for the exchange, unpaid VSP fees, the mixer or the auto-buyer. */
export const filterUnlockableAccounts = (accountNumbers: readonly number[], state: State): number[] => {
  const numberOf = (name?: string | null) =>
    name ? balances(state).find(({ accountName }) => accountName === name)?.accountNumber : undefined;
  const needed: unknown[] = [numberOf(state.walletLoader.dexAccount), ...getVSPTrackedTicketsCommitAccounts(state)];
  if (getRunningIndicator(state)) {
    needed.push(
      getMixedAccount(state),
      getChangeAccount(state),
      numberOf(getVSPTicketBuyerAccount(state)),
      numberOf(selectedAccountForTicketPurchase(state)),
    );
  }
  return accountNumbers.filter((number) => !needed.includes(number));
};

const checkEncrypted = (state: State, accountNumber: number): void => {
  const account = balances(state).find((record) => record.accountNumber === accountNumber);
  if (!account) throw "Account not found";
  if (!account.encrypted) throw "Account not encrypted";
};

export const unlockAccount =
  (passphrase: string, accountNumber: number): Command =>
  async (dispatch, getState, session) => {
    dispatch({ type: "UNLOCKACCOUNT_ATTEMPT" });
    try {
      checkEncrypted(getState(), accountNumber);
      await enqueue(session, `lock of account ${accountNumber}`, () =>
        wallet.unlockAccount(requireWalletService(getState()), passphrase, accountNumber),
      );
      dispatch(updateAccount({ accountNumber, unlocked: true }));
      dispatch({ type: "UNLOCKACCOUNT_SUCCESS" });
    } catch (error) {
      dispatch({ type: "UNLOCKACCOUNT_FAILED", error });
      throw error;
    }
  };

/** Locks an account, unless an operation or a service still needs it. */
export const lockAccount =
  (accountNumber: number): Command =>
  async (dispatch, getState, session) => {
    dispatch({ type: "LOCKACCOUNT_ATTEMPT" });
    try {
      checkEncrypted(getState(), accountNumber);
      const isLocked = await enqueue(session, `lock of account ${accountNumber}`, async () => {
        const mayBeLocked = filterUnlockableAccounts([accountNumber], getState()).length > 0;
        if (!mayBeLocked || isInUse(session, accountNumber)) return false;
        const lock = () => wallet.lockAccount(requireWalletService(getState()), accountNumber);
        // after a lost answer, the account is simply locked again
        return runChange(session, lock, lock);
      });
      if (!isLocked) return;
      dispatch(updateAccount({ accountNumber, unlocked: false }));
      dispatch({ type: "LOCKACCOUNT_SUCCESS" });
    } catch (error) {
      dispatch({ type: "LOCKACCOUNT_FAILED", error });
      throw error;
    }
  };

/**
 * Locks every account that nothing needs, not even the fee of a ticket that was bought a moment ago. If the daemon does
 * not tell which accounts are unlocked, locks the given ones.
 */
export const relockAccounts =
  (accountNumbers: readonly number[]): Command =>
  async (dispatch) => {
    await dispatch(getVSPTrackedTickets());
    await dispatch(lockUnneeded(accountNumbers));
  };

/** Relies on the tracked tickets in the state. */
const lockUnneeded =
  (accountNumbers: readonly number[]): Command =>
  async (dispatch) => {
    dispatch({ type: "RELOCKACCOUNTS_ATTEMPT" });
    const unlocked = await dispatch(unlockedAccounts()).catch((error) => {
      if (error instanceof WalletClosed) throw error;
      return accountNumbers;
    });
    try {
      await waitForAll(unlocked.map((accountNumber) => dispatch(lockAccount(accountNumber))));
    } catch (error) {
      dispatch({ type: "RELOCKACCOUNTS_FAILED", error });
      throw error;
    }
    dispatch({ type: "RELOCKACCOUNTS_SUCCESS" });
  };

const unlockedAccounts = (): Command<number[]> => async (dispatch, getState) => {
  const { accountsList } = await dispatch(getAccountsAttempt(true));
  const lockable = new Set(unlockableAccounts(getState()).map(({ accountNumber }) => accountNumber));
  return accountsList
    .filter(({ accountNumber, accountUnlocked }) => accountUnlocked && lockable.has(accountNumber))
    .map(({ accountNumber }) => accountNumber);
};

/**
 * Does work that needs these accounts unlocked. With `leaveUnlock` they are not locked afterwards: whoever started a
 * service that needs them locks them when it ends.
 */
export const unlockAcctAndExecFn =
  <Result>(
    passphrase: string,
    accountNumbers: readonly number[],
    work: () => Promise<Result>,
    leaveUnlock = false,
  ): Command<Result> =>
  async (dispatch, _getState, session) => {
    const accounts = [...new Set(accountNumbers)];
    dispatch({ type: "UNLOCKANDEXECFN_ATTEMPT" });
    const endUse = use(session, accounts);
    try {
      const result = await dispatch(unlockedFor(passphrase, accounts, work, endUse, leaveUnlock));
      dispatch({ type: "UNLOCKANDEXECFN_SUCCESS" });
      return result;
    } catch (error) {
      dispatch({ type: "UNLOCKANDEXECFN_FAILED", error });
      throw error;
    }
  };

const unlockedFor =
  <Result>(
    passphrase: string,
    accounts: readonly number[],
    work: () => Promise<Result>,
    endUse: () => void,
    leaveUnlock: boolean,
  ): Command<Result> =>
  async (dispatch) => {
    try {
      await waitForAll(accounts.map((account) => dispatch(unlockAccount(passphrase, account))));
    } catch (error) {
      endUse();
      await dispatch(relockAccounts(accounts)).catch((relockError) => {
        dispatch({ type: "LOCKACCOUNT_FAILED", error: relockError });
      });
      throw error;
    }
    try {
      return await work();
    } finally {
      endUse();
      if (!leaveUnlock) await dispatch(relockAccounts(accounts));
    }
  };

/**
 * Locks what an earlier page has left unlocked, for example because it was reloaded while the user was confirming a
 * transaction.
 */
export const lockForgottenAccounts = (): Command => (dispatch, getState) =>
  dispatch(relockAccounts(unlockableAccounts(getState()).map(({ accountNumber }) => accountNumber)));

/** Does work that needs every account unlocked that has a passphrase of its own. */
export const unlockAllAcctAndExecFn =
  <Result>(passphrase: string, work: () => Promise<Result>, leaveUnlock = false): Command<Result> =>
  (dispatch, getState) => {
    const all = unlockableAccounts(getState()).map(({ accountNumber }) => accountNumber);
    return dispatch(unlockAcctAndExecFn(passphrase, all, work, leaveUnlock));
  };

/** Checks at intervals for accounts whose last VSP fee is paid, and locks them. */
export const monitorLockableAccounts = (): Step => (dispatch, getState, session) => {
  getState().control.monitorLockableAccountsTimer?.();
  const timer = session.every(MONITOR_PAUSE, () =>
    runInBackground(session.once("monitor", () => dispatch(lockReleasedAccounts()))),
  );
  dispatch({ type: "MONITORLOCKACBLEACCOUNTS_STARTED", timer });
};

export const stopMonitorLockableAccounts = (): Step => (dispatch, getState) => {
  getState().control.monitorLockableAccountsTimer?.();
  dispatch({ type: "MONITORLOCKACBLEACCOUNTS_STOPPED" });
};

const lockReleasedAccounts = (): Command => async (dispatch, getState) => {
  const isBusy = () => getState().control.unlockAndExecFnRunning > 0;
  if (isBusy()) return;
  const before = getVSPTrackedTicketsCommitAccounts(getState());
  await dispatch(getVSPTrackedTickets());
  const state = getState();
  const after = getVSPTrackedTicketsCommitAccounts(state);
  if (after.length === 0 && canDisableProcessManaged(state) && !getRunningIndicator(state)) {
    dispatch(setNeedsBallotdProcessTickets(false));
  }
  const released = before.filter((account) => !after.includes(account));
  // an operation that has started meanwhile locks the accounts when it ends
  if (isBusy() || filterUnlockableAccounts(released, state).length === 0) return;
  await dispatch(lockUnneeded(released)).catch((error) => logError("Accounts could not be locked", error));
};
