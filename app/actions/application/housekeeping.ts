/** Small commands: abandoning a transaction, copying the seed, and reloading the page from the menu. */
import { wallet } from "#app/bridge.ts";
import { currentBlockHeight, requireWalletService } from "#app/selectors/index.ts";
import { type Command, goBack, ofApplication, runRequest, type Step } from "#app/store/index.ts";
import { getAccountsAttempt } from "../accounts/balances.ts";
import { logFailure, runInBackground } from "../core/backgroundWork.ts";
import { waitBeforeReload } from "../core/walletChanges.ts";
import { reviseTransactions } from "../transactions/transactionRevision.ts";

/** Has the wallet forget an unconfirmed transaction, and leaves the page that showed it. */
export const abandonTransactionAttempt =
  (txHash: string): Command =>
  async (dispatch, getState) => {
    const { pathname } = getState().router.location;
    const abandoning = runRequest(dispatch, "ABANDONTRANSACTION", async () => {
      await wallet.abandonTransaction(requireWalletService(getState()), txHash);
      return { txHash };
    });
    if (!(await logFailure(abandoning))) return;
    // its coins are spendable again, and transactions that spent its outputs are gone too: the daemon sends no
    // notification of either
    runInBackground(dispatch(getAccountsAttempt(true)));
    runInBackground(dispatch(reviseTransactions(currentBlockHeight(getState()))));
    // the user may have left that page already
    if (getState().router.location.pathname === pathname) dispatch(goBack());
  };

export const copySeedToClipboard = (words: string): Step =>
  ofApplication((dispatch) => {
    wallet.copyToClipboard(words);
    dispatch({ type: "SEEDCOPIEDTOCLIPBOARD" });
  });

export const listenForAppReloadRequest = (reload: () => unknown): Step =>
  ofApplication((dispatch) => {
    wallet.onAppReloadRequested(() => runInBackground(dispatch(waitBeforeReload()).then(reload)));
  });
