/**
 * The wallet's private passphrase, and those of its accounts, which are always the same.
 *
 * They are changed one by one in the daemon, so a change that fails half-way is taken back. The user hears of what could
 * not be taken back: it has another passphrase than the rest.
 */
import { wallet } from "#app/bridge.ts";
import { IMPORTED_ACCOUNT_NUMBER } from "#app/constants/quelmont.ts";
import type { AccountBalance, ClientKey } from "#app/constants/records.ts";
import { balances, requireWalletService } from "#app/selectors/index.ts";
import { type Command, runRequest, type Step, WalletClosed } from "#app/store/index.ts";
import { setWalletPasswordDex } from "../exchange/exchangePassword.ts";
import { updateAccount } from "./balances.ts";

const isOwn = ({ accountNumber }: AccountBalance): boolean => accountNumber !== IMPORTED_ACCOUNT_NUMBER;

/** The account's old passphrase or the wallet's authorises the change. */
export const setAccountPassphraseAttempt =
  (
    service: ClientKey,
    accountNumber: number,
    accountPassphrase: string | undefined,
    newPassphrase: string,
    walletPassphrase?: string,
  ): Command =>
  async (dispatch) => {
    await runRequest(dispatch, "SETACCOUNTPASSPHRASE", async () => {
      await wallet.setAccountPassphrase(service, accountNumber, accountPassphrase, newPassphrase, walletPassphrase);
      dispatch(updateAccount({ accountNumber, encrypted: true }));
      return {};
    });
  };

/** Whether every account has a passphrase of its own; nothing while no account is known. */
export const checkAllAccountsEncrypted = (): Step<boolean | undefined> => (_dispatch, getState) => {
  const all = balances(getState());
  return all.length > 0 ? all.filter(isOwn).every(({ encrypted }) => encrypted) : undefined;
};

/** Gives every account the wallet's passphrase. */
export const setAccountsPass =
  (passphrase: string): Command =>
  async (dispatch, getState) => {
    await runRequest(dispatch, "SETACCOUNTSPASSPHRASE", async () => {
      const service = requireWalletService(getState());
      const work = balances(getState())
        .filter(isOwn)
        .map(({ accountNumber }) =>
          dispatch(setAccountPassphraseAttempt(service, accountNumber, undefined, passphrase, passphrase)),
        );
      await Promise.allSettled(work);
      await Promise.all(work);
      return {};
    });
  };

/** Changes the private passphrase, of the wallet and its accounts, or the public one. Never fails. */
export const changePassphraseAttempt =
  (oldPassphrase: string, newPassphrase: string, isPrivate: boolean, dexAppPassword?: string): Command =>
  async (dispatch, getState) => {
    dispatch({ type: "CHANGEPASSPHRASE_ATTEMPT" });
    try {
      await wallet.changePassphrase(requireWalletService(getState()), oldPassphrase, newPassphrase, isPrivate);
      if (isPrivate) await dispatch(changeAccounts(oldPassphrase, newPassphrase));
    } catch (error) {
      dispatch({ type: "CHANGEPASSPHRASE_FAILED", error });
      return;
    }
    const { walletLoader, dex } = getState();
    const isTrading = balances(getState()).some(({ accountName }) => accountName === walletLoader.dexAccount);
    if (isPrivate && dex.active && dexAppPassword && isTrading) {
      await dispatch(setWalletPasswordDex(newPassphrase, dexAppPassword));
    }
    dispatch({ type: "CHANGEPASSPHRASE_SUCCESS" });
  };

/** Follows the wallet, whose passphrase has changed already, with all accounts; or takes all of it back, and fails. */
const changeAccounts =
  (oldPassphrase: string, newPassphrase: string): Command =>
  async (dispatch, getState) => {
    const service = requireWalletService(getState());
    const accounts = balances(getState()).filter(isOwn);
    const change = ({ accountNumber, encrypted }: AccountBalance, from: string, to: string) =>
      encrypted
        ? wallet.setAccountPassphrase(service, accountNumber, from, to)
        : wallet.setAccountPassphrase(service, accountNumber, undefined, to, newPassphrase);

    const outcomes = await Promise.allSettled(accounts.map((account) => change(account, oldPassphrase, newPassphrase)));
    const failure = outcomes.find((outcome) => outcome.status === "rejected");
    const changed = accounts.filter((_, i) => outcomes[i]!.status === "fulfilled");
    const markEncrypted = () => {
      for (const { accountNumber } of changed) dispatch(updateAccount({ accountNumber, encrypted: true }));
    };
    if (!failure) return markEncrypted();
    if (failure.reason instanceof WalletClosed) throw failure.reason;

    const restored = await Promise.allSettled([
      ...changed.map((account) => change({ ...account, encrypted: true }, newPassphrase, oldPassphrase)),
      wallet.changePassphrase(service, newPassphrase, oldPassphrase, true),
    ]);
    // one that had no passphrase of its own has the old one now
    markEncrypted();
    const names = [...changed.map(({ accountName }) => accountName), "the wallet itself"];
    const left = names.filter((_, i) => restored[i]!.status === "rejected");
    if (left.length > 0) dispatch({ type: "PASSPHRASES_DIFFER", error: left.join(", ") });
    throw failure.reason;
  };
