import { getAccountExtendedKeyAttempt } from "#app/actions/accounts/accountNames.ts";
import { getAccountsAttempt, hideAccount, showAccount } from "#app/actions/accounts/balances.ts";
import { runInBackground } from "#app/actions/core/backgroundWork.ts";
import { useMountEffect, useAccounts as useSharedAccounts } from "#app/hooks/index.ts";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";

/** The accounts as the page shows them, read anew each time it is opened, and what can be done with one of them. */
export const useAccounts = () => {
  const dispatch = useDispatch();
  useMountEffect(() => runInBackground(dispatch(getAccountsAttempt(true))));
  const { onRenameAccount } = useSharedAccounts();
  const isCreating = useSelector(selectors.getNextAccountRequestAttempt);
  const isRenaming = useSelector(selectors.renameAccountRequestAttempt);
  return {
    accounts: useSelector(selectors.sortedAccounts),
    mixedAccount: useSelector(selectors.getMixedAccount),
    changeAccount: useSelector(selectors.getChangeAccount),
    dexAccount: useSelector(selectors.dexAccount),
    isLoading: isCreating || isRenaming,
    /** with the number of the account that it belongs to */
    accountExtendedKey: useSelector(({ control }) => control.getAccountExtendedKeyResponse),
    walletName: useSelector(selectors.getWalletName),
    hasTickets: useSelector(selectors.hasTickets),
    onRenameAccount,
    onHideAccount: (accountNumber: number) => dispatch(hideAccount(accountNumber)),
    onShowAccount: (accountNumber: number) => dispatch(showAccount(accountNumber)),
    onGetAccountExtendedKey: (accountNumber: number) =>
      runInBackground(dispatch(getAccountExtendedKeyAttempt(accountNumber))),
  };
};
