/**
 * The wallet's private passphrase, and those of its accounts, which are always the same.
 *
 * They are changed one by one in the daemon, so a change that fails half-way is undone. If that fails too, the user is
 * told which accounts have another passphrase.
 */
import { wallet } from "#app/bridge.ts";
import { CHANGE_NOT_MADE } from "#app/constants/messages.ts";
import { IMPORTED_ACCOUNT_NUMBER } from "#app/constants/quelmont.ts";
import type { AccountBalance, ClientKey } from "#app/constants/records.ts";
import { hasReason } from "#app/helpers/errors.ts";
import { balances, requireWalletService } from "#app/selectors/index.ts";
import { type Command, runRequest, type Session, type Step, WalletClosed } from "#app/store/index.ts";
import { waitForAll } from "../core/backgroundWork.ts";
import { enqueue } from "../core/enqueue.ts";
import { runChange } from "../core/runChange.ts";
import { holdWalletOpen } from "../core/walletChanges.ts";
import { setWalletPasswordDex } from "../exchange/exchangePassword.ts";
import { updateAccount } from "./balances.ts";

/** The queue for changes of passphrases and new accounts: an account created meanwhile would keep the old passphrase. */
export const PASSPHRASE_CHANGES = "passphrase changes";

const isOwn = ({ accountNumber }: AccountBalance): boolean => accountNumber !== IMPORTED_ACCOUNT_NUMBER;

/** Whether the daemon accepts the passphrase of a call. */
const isAccepted = async (call: Promise<unknown>): Promise<boolean> => {
  try {
    await call;
    return true;
  } catch (error) {
    if (!hasReason(error, "WRONG_PASSPHRASE")) throw error;
    return false;
  }
};

/** Changing a passphrase to itself shows that it is set. */
const isWalletPassphrase = (service: ClientKey, passphrase: string, isPrivate: boolean): Promise<boolean> =>
  isAccepted(wallet.changePassphrase(service, passphrase, passphrase, isPrivate));

const isAccountPassphrase = (service: ClientKey, accountNumber: number, passphrase: string): Promise<boolean> =>
  isAccepted(wallet.setAccountPassphrase(service, accountNumber, passphrase, passphrase));

const changeWalletPassphrase = (
  session: Session,
  service: ClientKey,
  from: string,
  to: string,
  isPrivate: boolean,
): Promise<object> =>
  runChange(
    session,
    () => wallet.changePassphrase(service, from, to, isPrivate),
    async () => ((await isWalletPassphrase(service, to, isPrivate)) ? {} : undefined),
  );

/** Either the account's old passphrase or the wallet's authorises the change. */
const changeAccountPassphrase = (
  session: Session,
  service: ClientKey,
  accountNumber: number,
  from: string | undefined,
  to: string,
  walletPassphrase?: string,
): Promise<object> =>
  runChange(
    session,
    () => wallet.setAccountPassphrase(service, accountNumber, from, to, walletPassphrase),
    async () => {
      const { accountsList } = await wallet.getAccounts(service);
      const isEncrypted = accountsList.some(
        (account) => account.accountNumber === accountNumber && account.accountEncrypted,
      );
      return isEncrypted && (await isAccountPassphrase(service, accountNumber, to)) ? {} : undefined;
    },
  );

/** Changes an account's passphrase. Either the account's old passphrase or the wallet's authorises the change. */
export const setAccountPassphraseAttempt =
  (
    service: ClientKey,
    accountNumber: number,
    accountPassphrase: string | undefined,
    newPassphrase: string,
    walletPassphrase?: string,
  ): Command =>
  async (dispatch, _getState, session) => {
    await runRequest(dispatch, "SETACCOUNTPASSPHRASE", async () => {
      await changeAccountPassphrase(
        session,
        service,
        accountNumber,
        accountPassphrase,
        newPassphrase,
        walletPassphrase,
      );
      dispatch(updateAccount({ accountNumber, encrypted: true }));
      return {};
    });
  };

/** Whether every account has a passphrase of its own; undefined while no account is known. */
export const checkAllAccountsEncrypted = (): Step<boolean | undefined> => (_dispatch, getState) => {
  const all = balances(getState());
  return all.length > 0 ? all.filter(isOwn).every(({ encrypted }) => encrypted) : undefined;
};

/** Gives every account the wallet's passphrase. A failure is shown once, not for each account. */
export const setAccountsPass =
  (passphrase: string): Command =>
  async (dispatch, getState, session) => {
    await runRequest(dispatch, "SETACCOUNTSPASSPHRASE", async () => {
      const service = requireWalletService(getState());
      const work = balances(getState())
        .filter(isOwn)
        .map(async ({ accountNumber }) => {
          await changeAccountPassphrase(session, service, accountNumber, undefined, passphrase, passphrase);
          dispatch(updateAccount({ accountNumber, encrypted: true }));
        });
      await waitForAll(work);
      return {};
    });
  };

/**
 * Changes the private passphrase, of the wallet and its accounts, or the public one. Never fails. The wallet and the
 * application stay open until the change is complete or undone; otherwise some accounts would keep the old passphrase.
 */
export const changePassphraseAttempt =
  (oldPassphrase: string, newPassphrase: string, isPrivate: boolean, dexAppPassword?: string): Command =>
  async (dispatch, _getState, session) => {
    const change = enqueue(session, PASSPHRASE_CHANGES, () =>
      dispatch(changePassphrases(oldPassphrase, newPassphrase, isPrivate, dexAppPassword)),
    );
    dispatch(holdWalletOpen(change));
    await change;
  };

const changePassphrases =
  (oldPassphrase: string, newPassphrase: string, isPrivate: boolean, dexAppPassword?: string): Command =>
  async (dispatch, getState, session) => {
    dispatch({ type: "CHANGEPASSPHRASE_ATTEMPT" });
    try {
      const service = requireWalletService(getState());
      const refusal = await setUnlessSet(
        () => changeWalletPassphrase(session, service, oldPassphrase, newPassphrase, isPrivate),
        async () => isPrivate && (await isWalletPassphrase(service, newPassphrase, isPrivate)),
      );
      if (isPrivate) await dispatch(changeAccounts(oldPassphrase, newPassphrase, refusal));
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

/**
 * Sets a new passphrase. If the old one is refused because an earlier, interrupted change has already set the new one,
 * returns that error; throws any other.
 */
const setUnlessSet = async (set: () => Promise<unknown>, isSet: () => Promise<boolean>): Promise<unknown> => {
  try {
    await set();
    return undefined;
  } catch (refusal) {
    if (hasReason(refusal, "WRONG_PASSPHRASE") && (await isSet())) return refusal;
    throw refusal;
  }
};

/**
 * Changes all accounts to the wallet's new passphrase; if one fails, undoes everything and throws. `refusal` is the
 * wallet's error when it already had the new passphrase. It is thrown if all accounts had the new one too: then no
 * change was interrupted, and the user typed a wrong old passphrase.
 */
const changeAccounts =
  (oldPassphrase: string, newPassphrase: string, refusal?: unknown): Command =>
  async (dispatch, getState, session) => {
    const service = requireWalletService(getState());
    const accounts = balances(getState()).filter(isOwn);
    const change = ({ accountNumber, encrypted }: AccountBalance, from: string, to: string) =>
      encrypted
        ? setUnlessSet(
            () => changeAccountPassphrase(session, service, accountNumber, from, to),
            () => isAccountPassphrase(service, accountNumber, to),
          )
        : changeAccountPassphrase(session, service, accountNumber, undefined, to, newPassphrase).then(() => undefined);

    const outcomes = await Promise.allSettled(accounts.map((account) => change(account, oldPassphrase, newPassphrase)));
    const failure = outcomes.find((outcome) => outcome.status === "rejected");
    // undoing a change that may not have been made does no harm
    const changed = accounts.filter((_, i) => {
      const outcome = outcomes[i];
      return outcome?.status === "fulfilled" || hasReason(outcome?.reason, "OUTCOME_OPEN");
    });
    const markEncrypted = () => {
      for (const { accountNumber } of changed) dispatch(updateAccount({ accountNumber, encrypted: true }));
    };
    if (!failure) {
      const isCompleted = outcomes.some((outcome) => outcome.status === "fulfilled" && outcome.value === undefined);
      if (refusal && !isCompleted) throw refusal;
      return markEncrypted();
    }
    // the old passphrase may have been mistyped, so no account may be changed to it
    if (failure.reason instanceof WalletClosed || refusal) throw failure.reason;

    const [ofAccounts, [ofWallet]] = await Promise.all([
      Promise.allSettled(
        changed.map((account) => change({ ...account, encrypted: true }, newPassphrase, oldPassphrase)),
      ),
      Promise.allSettled([changeWalletPassphrase(session, service, newPassphrase, oldPassphrase, true)]),
    ]);
    // an account without a passphrase of its own has the old one now
    markEncrypted();
    const left = changed.filter((_, i) => ofAccounts[i]?.status === "rejected");
    if (left.length > 0) {
      dispatch({ type: "PASSPHRASES_DIFFER", error: left.map(({ accountName }) => accountName).join(", ") });
    }
    if (ofWallet.status === "rejected") dispatch({ type: "WALLETPASSPHRASE_DIFFERS", error: ofWallet.reason });
    const isUndone = left.length === 0 && ofWallet.status === "fulfilled";
    throw isUndone && hasReason(failure.reason, "OUTCOME_OPEN") ? CHANGE_NOT_MADE : failure.reason;
  };
