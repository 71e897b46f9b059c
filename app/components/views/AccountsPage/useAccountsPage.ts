/*
 * Supplies the accounts page with the watching-only flag and a callback that requests a new
 * account in the background. The callback keeps its identity while `dispatch` does, which the
 * memoized header relies on.
 */
import { useCallback } from "react";
import { getNextAccountAttempt } from "#app/actions/accounts/accountNames.ts";
import { runInBackground } from "#app/actions/core/backgroundWork.ts";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";

export const useAccountsPage = () => {
  const dispatch = useDispatch();
  return {
    isCreateAccountDisabled: useSelector(selectors.isWatchingOnly),
    onGetNextAccountAttempt: useCallback(
      (passphrase: string, accountName: string) =>
        runInBackground(dispatch(getNextAccountAttempt(passphrase, accountName))),
      [dispatch],
    ),
  };
};
