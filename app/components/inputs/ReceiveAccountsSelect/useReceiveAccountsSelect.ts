import { useEffect, useRef } from "react";
import { getNextAddressAttempt } from "#app/actions/accounts/addresses.ts";
import { runInBackground } from "#app/actions/core/backgroundWork.ts";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";

/** The account of the displayed address, and a function to select another one. */
export const useReceiveAccountsSelect = (account?: number | null) => {
  const dispatch = useDispatch();
  const nextAddressAccount = useSelector(selectors.nextAddressAccount);
  // each answer renders this component again, so it must not send a request at every render
  const asked = useRef(nextAddressAccount?.value);

  const askNextAddress = (accountNumber: number) => {
    asked.current = accountNumber;
    runInBackground(dispatch(getNextAddressAttempt(accountNumber)));
  };

  // biome-ignore lint/correctness/useExhaustiveDependencies: only another account needs another address
  useEffect(() => {
    if (typeof account === "number" && account !== asked.current) askNextAddress(account);
  }, [account]);

  return { nextAddressAccount, askNextAddress };
};
