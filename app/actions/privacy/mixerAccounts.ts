/**
 * Creates the two accounts of the mixer.
 *
 * Accounts can't be removed, so after a failure the first account may remain. The next attempt with the same names
 * reuses it.
 */
import { balances, requireWalletService } from "#app/selectors/index.ts";
import { type Command, perSession, type State } from "#app/store/index.ts";
import { getNextAccountAttempt } from "../accounts/accountNames.ts";
import { setAccountPassphraseAttempt } from "../accounts/accountPassphrases.ts";
import { getAccountsAttempt, getMixerAcctsSpendableBalances } from "../accounts/balances.ts";
import { runInBackground } from "../core/backgroundWork.ts";
import { setCoinjoinCfg } from "./accountMixer.ts";

/** The numbers of the accounts that were created here, by their names. */
const createdIn = perSession(() => new Map<string, number>());

const accountNamed = (state: State, name: string) => balances(state).find(({ accountName }) => accountName === name);

/** Never throws. */
export const createNeededAccounts =
  (passphrase: string, mixedName: string, changeName: string): Command =>
  async (dispatch, getState, session) => {
    dispatch({ type: "CREATEMIXERACCOUNTS_ATTEMPT" });
    try {
      if (mixedName === changeName) throw new Error("The mixed and the unmixed account need different names");
      for (const name of [mixedName, changeName]) {
        const account = accountNamed(getState(), name);
        if (account && account.accountNumber !== createdIn(session).get(name)) {
          throw new Error(`An account named "${name}" already exists`);
        }
      }
      const mixedNumber = await dispatch(createAccount(passphrase, mixedName));
      const changeNumber = await dispatch(createAccount(passphrase, changeName));
      runInBackground(dispatch(getAccountsAttempt(true)));
      dispatch(setCoinjoinCfg({ mixedNumber, changeNumber }));
      runInBackground(dispatch(getMixerAcctsSpendableBalances()));
    } catch (error) {
      dispatch({ type: "CREATEMIXERACCOUNTS_FAILED", error });
    }
  };

const createAccount =
  (passphrase: string, name: string): Command<number> =>
  async (dispatch, getState, session) => {
    const before = accountNamed(getState(), name);
    if (before) {
      const { accountNumber, encrypted } = before;
      const service = requireWalletService(getState());
      if (!encrypted) {
        await dispatch(setAccountPassphraseAttempt(service, accountNumber, undefined, passphrase, passphrase));
      }
      return accountNumber;
    }
    try {
      const { getNextAccountResponse } = await dispatch(getNextAccountAttempt(passphrase, name));
      return getNextAccountResponse.accountNumber;
    } finally {
      // the call may have failed after the account was created
      const account = accountNamed(getState(), name);
      if (account) createdIn(session).set(name, account.accountNumber);
    }
  };
