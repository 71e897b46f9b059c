/*
 * Gives a component the name of the mixed account, read from the store, and a command that
 * dispatches the renaming of an account and hands the result to the background runner.
 */
import { renameAccountAttempt } from "#app/actions/accounts/accountNames.ts";
import { runInBackground } from "#app/actions/core/backgroundWork.ts";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";

export const useAccounts = () => {
  const dispatch = useDispatch();
  return {
    /** the account's name; null while no mixed account is configured */
    mixedAccount: useSelector(selectors.getMixedAccountName) ?? null,
    onRenameAccount: (accountNumber: number, newName: string) =>
      runInBackground(dispatch(renameAccountAttempt(accountNumber, newName))),
  };
};
