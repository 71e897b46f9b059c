/*
 * Holds the picked account and turns the two ways of connecting one into store actions. The mixed
 * account is offered to the page as the one to leave out.
 */
import { useState } from "react";
import { createDexAccount, selectDexAccount } from "#app/actions/DexActions.ts";
import type { AccountOption } from "#app/selectors/accounts.ts";
import { dexAccountAttempt, dexSelectAccountAttempt, getMixedAccount } from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";

export const useCreateDexAcctPage = () => {
  const dispatch = useDispatch();
  const [account, setAccount] = useState<AccountOption>();
  const mixedAccount = useSelector(getMixedAccount);
  return {
    account,
    setAccount,
    /** Mixed coins must not be used for trading, because that would link them to others. */
    leftOut: mixedAccount ? [mixedAccount] : undefined,
    dexAccountAttempt: useSelector(dexAccountAttempt),
    dexSelectAccountAttempt: useSelector(dexSelectAccountAttempt),
    // A missing or empty passphrase dispatches nothing.
    onCreateDexAccount: (passphrase: string | null, name: string) =>
      passphrase && dispatch(createDexAccount(passphrase, name)),
    // Does nothing until an account is picked, and passes on its name, not the whole option.
    onSelectDexAccount: () => account && void dispatch(selectDexAccount(account.name)),
  };
};
