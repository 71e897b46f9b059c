import { useCallback } from "react";
import { getNextAccountAttempt } from "#app/actions/accounts/accountNames.ts";
import { unattended } from "#app/actions/core/reported.ts";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";

export const useAccountsPage = () => {
  const dispatch = useDispatch();
  return {
    isCreateAccountDisabled: useSelector(selectors.isWatchingOnly),
    onGetNextAccountAttempt: useCallback(
      (passphrase: string, accountName: string) => unattended(dispatch(getNextAccountAttempt(passphrase, accountName))),
      [dispatch],
    ),
  };
};
