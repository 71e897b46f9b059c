import { useEffect, useReducer } from "react";
import { runInBackground } from "#app/actions/core/backgroundWork.ts";
import type { AccountOption } from "#app/selectors/accounts.ts";
import { newSendForm, type SendForm, sendForm } from "./sendForm.tsx";
import type { useSendTransaction } from "./useSendTransaction.ts";

type Store = ReturnType<typeof useSendTransaction>;

const newestOf = (store: Store, account: AccountOption): AccountOption | undefined =>
  [...store.spendingAccounts, ...store.visibleAccounts].find(({ value }) => value === account.value);

/**
 * The form's state, updated from the wallet: validated addresses, newest balances, own addresses, and published
 * transactions.
 */
export const useOutputs = (store: Store, first: Partial<SendForm>, receiveAccount?: number) => {
  const [form, change] = useReducer(sendForm, first, newSendForm);
  const { isSendSelf, account } = form;
  // only the user may change a form whose transaction is being sent
  const { isBeingSent } = store;

  const newest = account ? newestOf(store, account) : store.defaultSpendingAccount;
  useEffect(() => {
    if (newest && !isBeingSent) change({ type: "accountChosen", account: newest });
  }, [newest, isBeingSent]);

  const isExpected = receiveAccount === undefined || receiveAccount === store.nextAddressAccountNumber;
  // a hidden account is not shown in the form, so nothing may be sent to it
  const ownAddress = isExpected && store.nextAddressAccount ? store.nextAddress : undefined;
  useEffect(() => {
    if (isSendSelf && !isBeingSent) change({ type: "ownAddressCame", address: ownAddress });
  }, [isSendSelf, ownAddress, isBeingSent]);

  const setAddress = (key: string, address: string) => {
    change({ type: "addressTyped", key, address });
    if (!address) return;
    const checked = store.validateAddress(address);
    runInBackground(checked.then(({ isValid }) => change({ type: "addressChecked", key, address, isValid })));
  };

  return { form, change, setAddress };
};
