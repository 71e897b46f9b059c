/** Small things that a screen asks for outside the page. */
import { wallet } from "#app/bridge.ts";
import { currentBlockHeight, walletService } from "#app/selectors/index.ts";
import { announced, type Command, goBack, ofApplication, type Step } from "#app/store/index.ts";
import { getAccountsAttempt } from "../accounts/balances.ts";
import { reported, unattended } from "../core/reported.ts";
import { reviseTransactions } from "../transactions/transactionRevision.ts";

/** Has the wallet forget a transaction that waits for its block, and leaves the page that showed it. */
export const abandonTransactionAttempt =
  (txHash: string): Command =>
  async (dispatch, getState) => {
    const abandoning = announced(dispatch, "ABANDONTRANSACTION", async () => {
      await wallet.abandonTransaction(walletService(getState())!, txHash);
      return { txHash };
    });
    if (!(await reported(abandoning))) return;
    // its coins are there again, and what spent its outputs went with it: the daemon tells of neither
    unattended(dispatch(getAccountsAttempt(true)));
    unattended(dispatch(reviseTransactions(currentBlockHeight(getState()))));
    dispatch(goBack());
  };

export const copySeedToClipboard = (words: string): Step =>
  ofApplication((dispatch) => {
    wallet.copyToClipboard(words);
    dispatch({ type: "SEEDCOPIEDTOCLIPBOARD" });
  });

export const listenForAppReloadRequest = (reload: () => unknown): Step =>
  ofApplication(() => {
    wallet.onAppReloadRequested(() => reload());
  });
