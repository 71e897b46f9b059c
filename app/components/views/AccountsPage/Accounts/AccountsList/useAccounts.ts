/*
 * Gathers what the accounts page needs from the store and wraps its actions as functions of an
 * account number. Opening the page starts a reload in the background, so the accounts already in
 * the store are shown meanwhile. The shared hook of the same name is imported under another one
 * and supplies the renaming.
 */
import { getAccountExtendedKeyAttempt } from "#app/actions/accounts/accountNames.ts";
import { getAccountsAttempt, hideAccount, showAccount } from "#app/actions/accounts/balances.ts";
import { runInBackground } from "#app/actions/core/backgroundWork.ts";
import { useMountEffect, useAccounts as useSharedAccounts } from "#app/hooks/index.ts";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";

/** The accounts, reloaded each time the page opens, and the commands for a single account. */
export const useAccounts = () => {
  const dispatch = useDispatch();
  useMountEffect(() => runInBackground(dispatch(getAccountsAttempt(true))));
  const { onRenameAccount } = useSharedAccounts();
  // Together with the next flag this makes up `isLoading`. The reload on opening is not part of
  // it, so it does not by itself replace the list.
  const isCreating = useSelector(selectors.getNextAccountRequestAttempt);
  const isRenaming = useSelector(selectors.renameAccountRequestAttempt);
  return {
    accounts: useSelector(selectors.sortedAccounts),
    mixedAccount: useSelector(selectors.getMixedAccount),
    changeAccount: useSelector(selectors.getChangeAccount),
    dexAccount: useSelector(selectors.dexAccount),
    isLoading: isCreating || isRenaming,
    /** with the number of its account */
    accountExtendedKey: useSelector(({ control }) => control.getAccountExtendedKeyResponse),
    walletName: useSelector(selectors.getWalletName),
    hasTickets: useSelector(selectors.hasTickets),
    onRenameAccount,
    onHideAccount: (accountNumber: number) => dispatch(hideAccount(accountNumber)),
    onShowAccount: (accountNumber: number) => dispatch(showAccount(accountNumber)),
    // Returns no key: the answer arrives through the store as `accountExtendedKey`, replacing the
    // one before.
    onGetAccountExtendedKey: (accountNumber: number) =>
      runInBackground(dispatch(getAccountExtendedKeyAttempt(accountNumber))),
  };
};
