/** Creates accounts, names them, and shows their extended keys. */
import { wallet } from "#app/bridge.ts";
import { balances, requireWalletService } from "#app/selectors/index.ts";
import { type Command, runRequest } from "#app/store/index.ts";
import { logFailure, runInBackground } from "../core/backgroundWork.ts";
import { enqueue } from "../core/enqueue.ts";
import { runChange } from "../core/runChange.ts";
import { saveAutoBuyerSettings } from "../staking/ticketSettings.ts";
import { PASSPHRASE_CHANGES, setAccountPassphraseAttempt } from "./accountPassphrases.ts";
import { updateAccount } from "./balances.ts";

/** The daemon confirms the new name with a notification a moment later. */
const RENAMING_DELAY = 1000;

/**
 * Renames in the daemon first, then carries the new name into the balances, the loaded
 * transactions and the auto-buyer's settings. A failure is dispatched and not thrown, so a caller
 * cannot tell it from the returned promise.
 */
export const renameAccountAttempt =
  (accountNumber: number, newName: string): Command =>
  async (dispatch, getState, session) => {
    dispatch({ type: "RENAMEACCOUNT_ATTEMPT" });
    // Read before `updateAccount` overwrites it, since transactions and settings are matched by
    // the old name.
    const oldName = balances(getState()).find((account) => account.accountNumber === accountNumber)?.accountName;
    try {
      const service = requireWalletService(getState());
      await runChange<unknown>(
        session,
        () => wallet.renameAccount(service, accountNumber, newName),
        async () => {
          // Used when the answer to the rename is lost: the change counts as made if the account
          // with this number now bears the new name.
          const { accountsList } = await wallet.getAccounts(service);
          return accountsList.find(
            (account) => account.accountNumber === accountNumber && account.accountName === newName,
          );
        },
      );
      dispatch(updateAccount({ accountNumber, accountName: newName }));
      // transactions that are being loaded now still carry the old name
      const renameLoaded = async () => oldName && dispatch({ type: "ACCOUNT_RENAMED", oldName, newName });
      // Waits its turn in the queue for transactions without holding up the rename.
      runInBackground(enqueue(session, "transactions", renameLoaded));
      const { account, balanceToMaintain = 0, maxFeePercentage = 0 } = getState().vsp;
      // The auto-buyer's account is stored by name and would no longer be found under the old one.
      // For example, "savings" becomes "holidays" with the same balance and fee limit. The first
      // test matters when no account is set: two undefined names would be equal.
      if (account && account === oldName) {
        dispatch(saveAutoBuyerSettings({ atomValue: balanceToMaintain }, { name: newName }, maxFeePercentage));
      }
      session.after(RENAMING_DELAY, () => dispatch({ type: "RENAMEACCOUNT_SUCCESS" }));
    } catch (error) {
      dispatch({ type: "RENAMEACCOUNT_FAILED", error });
    }
  };

/** Creates an account with the wallet's passphrase. Shows no notice: the caller reports a failure. */
export const createAccount =
  (passphrase: string, accountName: string): Command<number> =>
  (dispatch, _getState, session) =>
    enqueue(session, PASSPHRASE_CHANGES, () => dispatch(create(passphrase, accountName)));

/**
 * Must run inside the `PASSPHRASE_CHANGES` queue, as `createAccount` arranges, because it also
 * sets a passphrase.
 */
const create =
  (passphrase: string, accountName: string): Command<number> =>
  async (dispatch, getState, session) => {
    const service = requireWalletService(getState());
    // Taken before the request, to recognise the new account if the answer is lost. With 0 and 1
    // known, an account 2 of the right name is the new one, while an older account of the same
    // name is passed over.
    const known = new Set(balances(getState()).map(({ accountNumber }) => accountNumber));
    const { accountNumber } = await runChange(
      session,
      () => wallet.getNextAccount(service, passphrase, accountName),
      async () => {
        const { accountsList } = await wallet.getAccounts(service);
        return accountsList.find((account) => account.accountName === accountName && !known.has(account.accountNumber));
      },
    );
    // the daemon's notification of the new account may not have arrived yet
    dispatch(updateAccount({ accountNumber, accountName }));
    // If this step fails, the caller gets an error although the account already exists in the
    // daemon.
    await dispatch(setAccountPassphraseAttempt(service, accountNumber, undefined, passphrase, passphrase));
    return accountNumber;
  };

/** Creates an account with the wallet's passphrase, and shows the outcome as a notice. */
export const getNextAccountAttempt =
  (passphrase: string, accountName: string): Command<{ getNextAccountResponse: { accountNumber: number } }> =>
  (dispatch) =>
    runRequest(dispatch, "GETNEXTACCOUNT", async () => ({
      getNextAccountResponse: { accountNumber: await dispatch(createAccount(passphrase, accountName)) },
    }));

export const getAccountExtendedKeyAttempt =
  (accountNumber: number): Command =>
  async (dispatch, getState) => {
    const asking = runRequest(dispatch, "GETACCOUNTEXTENDEDKEY", async () => {
      const answer = await wallet.getAccountExtendedKey(requireWalletService(getState()), accountNumber);
      // The number is added so that the stored answer tells whose key it holds.
      return { getAccountExtendedKeyResponse: { ...answer, accountNumber } };
    });
    await logFailure(asking);
  };
