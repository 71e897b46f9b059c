/**
 * The open wallet's accounts with their balances, as every screen and command reads them from `grpc.balances`.
 *
 * An account is updated from three sources at once: full lists, single balance requests and the daemon's notifications.
 * Each field keeps the value that was requested or announced last, so a late answer never restores an old amount.
 */

import { wallet } from "#app/bridge.ts";
import { HIDDEN_ACCOUNTS } from "#app/constants/config.ts";
import type { Account, AccountBalance, Accounts, Balance } from "#app/constants/records.ts";
import { required } from "#app/helpers/required.ts";
import {
  balances,
  chainParams,
  getAccountsResponse,
  getChangeAccount,
  getMixedAccount,
  hiddenAccounts,
  requireWalletService,
} from "#app/selectors/index.ts";
import { type Command, runRequest, type State, type Step } from "#app/store/index.ts";
import { type AnswerOrder, answerOrderOf } from "../core/answerOrder.ts";
import { logFailure } from "../core/backgroundWork.ts";
import { retryInWallet } from "../core/retryInWallet.ts";
import { storeChoice } from "../core/storeChoice.ts";
import { walletConfigOf } from "../core/walletConnection.ts";

/** New values of some fields of one account. */
export type AccountUpdate = Partial<AccountBalance> & { accountNumber: number };
export type BalanceUpdate = Balance & { accountNumber: number };

const amountsOf = (balance: Balance): Balance => ({
  total: balance.total,
  spendable: balance.spendable,
  immatureReward: balance.immatureReward,
  immatureStakeGeneration: balance.immatureStakeGeneration,
  lockedByTickets: balance.lockedByTickets,
  votingAuthority: balance.votingAuthority,
  unconfirmed: balance.unconfirmed,
});

const propertiesOf = (account: Account): AccountUpdate => ({
  accountNumber: account.accountNumber,
  accountName: account.accountName,
  externalKeys: account.externalKeyCount,
  internalKeys: account.internalKeyCount,
  importedKeys: account.importedKeyCount,
  encrypted: account.accountEncrypted,
  unlocked: account.accountUnlocked,
});

/** The initial record of an account. */
const emptyAccount = (state: State, accountNumber: number): AccountBalance => ({
  accountNumber,
  accountName: "",
  externalKeys: 0,
  internalKeys: 0,
  importedKeys: 0,
  encrypted: false,
  unlocked: false,
  hidden: false,
  HDPath: `m / 44' / ${chainParams(state).HDCoinType}' / ${accountNumber}'`,
  total: 0,
  spendable: 0,
  immatureReward: 0,
  immatureStakeGeneration: 0,
  lockedByTickets: 0,
  votingAuthority: 0,
  unconfirmed: 0,
});

const place = (accountNumber: number) => `account ${accountNumber}`;

/** Returns the record with those fields of the update that no later update has changed. */
const merged = (
  record: AccountBalance,
  update: AccountUpdate,
  order: AnswerOrder,
  question: number,
): AccountBalance => {
  const account = place(record.accountNumber);
  order.accept(account, question);
  const news = Object.entries(update).filter(([field]) => order.accept(`${account} ${field}`, question));
  return { ...record, ...Object.fromEntries(news) };
};

/** Merges an update into an account's record. `question` is the number of the request that it answers, if any. */
export const updateAccount =
  (update: AccountUpdate, question?: number): Step =>
  (dispatch, getState, session) => {
    const order = answerOrderOf(session);
    const state = getState();
    const all = balances(state);
    const at = all.findIndex(({ accountNumber }) => accountNumber === update.accountNumber);
    const record = merged(all[at] ?? emptyAccount(state, update.accountNumber), update, order, question ?? order.ask());
    dispatch({ type: "GETBALANCE_SUCCESS", balances: at < 0 ? [...all, record] : all.with(at, record) });
  };

/** Lists the accounts; with `withBalances` also their balances. */
export const getAccountsAttempt =
  (withBalances: boolean): Command<Accounts> =>
  async (dispatch, getState, session) => {
    const order = answerOrderOf(session);
    const question = order.ask();
    const { response } = await runRequest(dispatch, "GETACCOUNTS", async () => {
      const listed = await wallet.getAccounts(requireWalletService(getState()));
      if (withBalances) await dispatch(getAccountsBalances(listed.accountsList, question));
      const isNewest = order.accept("accounts", question);
      return { response: isNewest ? listed : required(getAccountsResponse(getState()), "list of accounts") };
    });
    return response;
  };

/** Reads the balance of every listed account. If one request fails, the list stays as it was. */
export const getAccountsBalances =
  (accounts: Account[], listing?: number): Command =>
  async (dispatch) => {
    try {
      await dispatch(readBalances(accounts, listing));
    } catch (error) {
      dispatch({ type: "GETBALANCE_FAILED", error });
    }
  };

const readBalances =
  (accounts: Account[], listing?: number): Command =>
  async (dispatch, getState, session) => {
    const order = answerOrderOf(session);
    const listed = listing ?? order.ask();
    const question = order.ask();
    const service = requireWalletService(getState());
    const answers = await Promise.all(
      accounts.map(({ accountNumber }) => wallet.getBalance(service, accountNumber, 0)),
    );
    const state = getState();
    const known = new Map(balances(state).map((record) => [record.accountNumber, record]));
    const records = accounts.map((account, i) => {
      const { accountNumber } = account;
      const before = known.get(accountNumber) ?? emptyAccount(state, accountNumber);
      known.delete(accountNumber);
      const named = merged(before, propertiesOf(account), order, listed);
      const record = merged(named, { accountNumber, ...amountsOf(required(answers[i], "balance")) }, order, question);
      return { ...record, hidden: hiddenAccounts(state).includes(accountNumber) };
    });
    // accounts created since the list was read
    const added = [...known.values()].filter(({ accountNumber }) => order.isOutdated(place(accountNumber), listed));
    dispatch({ type: "GETBALANCE_SUCCESS", balances: [...records, ...added] });
  };

const FIRST_BALANCES_RETRIES = 5;

/** Loads the accounts of a wallet that is opening. Without their balances, the wallet would look empty. */
export const getFirstBalances = (): Command => (dispatch) =>
  retryInWallet(async () => {
    const { accountsList } = await dispatch(getAccountsAttempt(false));
    await dispatch(readBalances(accountsList));
  }, FIRST_BALANCES_RETRIES);

/** Reads one account's balance. Returns nothing when the daemon refuses. */
export const getBalanceUpdateAttempt =
  (accountNumber: number, requiredConfirmations: number): Command<BalanceUpdate | undefined> =>
  async (dispatch, getState, session) => {
    const question = answerOrderOf(session).ask();
    let balance: Balance;
    try {
      balance = await wallet.getBalance(requireWalletService(getState()), accountNumber, requiredConfirmations);
    } catch (error) {
      dispatch({ type: "GETBALANCE_FAILED", error });
      return undefined;
    }
    return dispatch(getBalanceUpdateSuccess(accountNumber, balance, question));
  };

export const getBalanceUpdateSuccess =
  (accountNumber: number, balance: Balance, question?: number): Step<BalanceUpdate> =>
  (dispatch) => {
    const update = { accountNumber, ...amountsOf(balance) };
    dispatch(updateAccount(update, question));
    return update;
  };

/** Resolves when each account's balance was read or refused. */
export const getAccountNumbersBalances =
  (accountNumbers: readonly number[]): Command =>
  async (dispatch) => {
    await Promise.all(accountNumbers.map((accountNumber) => dispatch(getBalanceUpdateAttempt(accountNumber, 0))));
  };

const setHidden =
  (accountNumber: number, hidden: boolean): Step =>
  (dispatch, getState) => {
    const before = hiddenAccounts(getState());
    const others = before.filter((number) => number !== accountNumber);
    const after = hidden && others.length === before.length ? [...before, accountNumber] : hidden ? before : others;
    if (!dispatch(storeChoice(() => walletConfigOf(getState()).set(HIDDEN_ACCOUNTS, after)))) return;
    dispatch({ type: "UPDATEHIDDENACCOUNTS", hiddenAccounts: after });
    dispatch(updateAccount({ accountNumber, hidden }));
  };

export const hideAccount = (accountNumber: number): Step => setHidden(accountNumber, true);
export const showAccount = (accountNumber: number): Step => setHidden(accountNumber, false);

/** Returns the balance in atoms and leaves the store unchanged. */
export const getAcctSpendableBalance =
  (accountNumber: number): Command<number | undefined> =>
  async (_dispatch, getState) =>
    (await wallet.getBalance(requireWalletService(getState()), accountNumber, 0))?.spendable;

/** Returns the spendable balance of the mixer's two accounts, if they exist. */
export const getMixerAcctsSpendableBalances = (): Command => async (dispatch, getState, session) => {
  const order = answerOrderOf(session);
  const question = order.ask();
  const spendable = async (account?: number | null) =>
    account ? await dispatch(getAcctSpendableBalance(account)) : undefined;
  const mixedAccountSpendableBalance = await spendable(getMixedAccount(getState()));
  const changeAccountSpendableBalance = await spendable(getChangeAccount(getState()));
  if (!order.accept("the mixer's accounts", question)) return;
  dispatch({
    type: "MIXERACCOUNTS_SPENDABLE_BALANCE",
    balances: { mixedAccountSpendableBalance, changeAccountSpendableBalance },
  });
};

export const getAccountNumberAttempt =
  (accountName: string): Command =>
  async (dispatch, getState) => {
    const asking = runRequest(dispatch, "GETACCOUNTNUMBER", async () => ({
      getAccountNumberResponse: await wallet.getAccountNumber(requireWalletService(getState()), accountName),
    }));
    await logFailure(asking);
  };
