/** Creates accounts, names them, and shows their extended keys. */
import { wallet } from "#app/bridge.ts";
import { walletService } from "#app/selectors/index.ts";
import { announced, type Command } from "#app/store/index.ts";
import { setAccountPassphraseAttempt } from "./accountPassphrases.ts";
import { updateAccount } from "./balances.ts";
import { reported } from "./reported.ts";

/** The daemon tells of the new name by a notice of its own, which comes a moment later. */
const RENAMING_DELAY = 1000;

export const renameAccountAttempt =
  (accountNumber: number, newName: string): Command =>
  async (dispatch, getState, session) => {
    dispatch({ type: "RENAMEACCOUNT_ATTEMPT" });
    try {
      await wallet.renameAccount(walletService(getState())!, accountNumber, newName);
      session.after(RENAMING_DELAY, () => dispatch({ type: "RENAMEACCOUNT_SUCCESS" }));
    } catch (error) {
      dispatch({ type: "RENAMEACCOUNT_FAILED", error });
    }
  };

/** Creates an account whose own passphrase is the wallet's. */
export const getNextAccountAttempt =
  (passphrase: string, accountName: string): Command<{ getNextAccountResponse: { accountNumber: number } }> =>
  (dispatch, getState) =>
    announced(dispatch, "GETNEXTACCOUNT", async () => {
      const service = walletService(getState())!;
      const { accountNumber } = await wallet.getNextAccount(service, passphrase, accountName);
      // the daemon's notice of it may still be on its way
      dispatch(updateAccount({ accountNumber, accountName }));
      await dispatch(setAccountPassphraseAttempt(service, accountNumber, undefined, passphrase, passphrase));
      return { getNextAccountResponse: { accountNumber } };
    });

export const getAccountExtendedKeyAttempt =
  (accountNumber: number): Command =>
  async (dispatch, getState) => {
    const asking = announced(dispatch, "GETACCOUNTEXTENDEDKEY", async () => {
      const answer = await wallet.getAccountExtendedKey(walletService(getState())!, accountNumber);
      return { getAccountExtendedKeyResponse: { ...answer, accountNumber } };
    });
    await reported(asking);
  };
