/*
 * Loads the unspent outputs of the selected account and keeps the latest result. An effect starts
 * a request when the shown account has no listing yet. The account stored in the listing ties the
 * steps together: late answers and the returned values are both checked against it.
 */
import { useEffect, useEffectEvent, useState } from "react";
import { listUnspentOutputs } from "#app/actions/transactions/transactionInputs.ts";
import type { UnspentOutput } from "#app/constants/records.ts";
import { errorMessage } from "#app/helpers/errors.ts";
import type { AccountOption } from "#app/selectors/accounts.ts";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";

type Listing = { account?: number; outputs?: UnspentOutput[]; failure?: string };

/**
 * The coins of one account. They are loaded when the dialog opens, and for another account; the answer to an outdated
 * request is dropped.
 */
export const useListUtxo = (isShown: boolean) => {
  const dispatch = useDispatch();
  const first = useSelector(selectors.defaultSpendingAccount);
  const [chosen, setAccount] = useState<AccountOption>();
  const [listing, setListing] = useState<Listing>({});
  const account = chosen ?? first;
  const number = account?.value;

  const onListUnspentOutputs = useEffectEvent(async (accountNumber: number) => {
    // Compares with the state when the answer arrives: if account 1 was requested while 0 was
    // pending, the answer for 0 changes nothing.
    const show = (result: Omit<Listing, "account">) =>
      setListing((newest) => (newest.account === accountNumber ? { account: accountNumber, ...result } : newest));
    // Storing the account first drops the former result and makes isDue false, so the effect does
    // not ask twice.
    setListing({ account: accountNumber });
    try {
      show({ outputs: await dispatch(listUnspentOutputs(accountNumber)) });
    } catch (error) {
      show({ failure: errorMessage(error) });
    }
  });
  // A failed listing keeps its account too, so it is not requested again until another account's
  // listing has replaced it.
  const isDue = isShown && number !== undefined && listing.account !== number;
  useEffect(() => {
    if (isDue) onListUnspentOutputs(number);
  }, [isDue, number]);

  // Right after a choice the listing still belongs to the former account, whose coins must not
  // appear under the new one.
  const { outputs, failure } = listing.account === number ? listing : {};
  return { account, setAccount, unspentOutputs: outputs, failure, isListing: !outputs && !failure };
};
