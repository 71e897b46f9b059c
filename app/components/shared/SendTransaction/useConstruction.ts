import { useEffect, useEffectEvent } from "react";
import { isConstructedFrom } from "#app/actions/transactions/sending.ts";
import { isComplete, type SendForm } from "./sendForm.tsx";
import type { useSendTransaction } from "./useSendTransaction.ts";

const PAUSE_MS = 300;

/**
 * Has the wallet build a transaction shortly after the last change of the form. Returns whether the current transaction
 * was built from exactly what the form shows; no other may be signed or exported.
 */
export const useConstruction = (form: SendForm, store: ReturnType<typeof useSendTransaction>): boolean => {
  const { revision, account, outputs, isSendAll } = form;
  const { isBeingSent } = store;
  const isReady = isComplete(form);

  const construct = useEffectEvent(() => {
    const built = outputs.map(({ data: { destination, amount } }) => ({ destination, amount: amount ?? 0 }));
    if (account) store.attemptConstructTransaction(account.value, 0, built, isSendAll, revision);
  });
  // a changed balance can change the selected coins, and whether there are enough
  const spendable = account?.spendable;
  // biome-ignore lint/correctness/useExhaustiveDependencies: as above
  useEffect(() => {
    // another transaction would pay the same again, from other coins
    if (!isReady || isBeingSent) return;
    const timer = setTimeout(construct, PAUSE_MS);
    return () => clearTimeout(timer);
  }, [isReady, isBeingSent, revision, spendable]);

  const clear = useEffectEvent(store.onClearTransaction);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a transaction is cleared when its revision is outdated
  useEffect(() => () => clear(), [revision]);

  const built = store.constructTxResponse;
  return (
    isReady &&
    account !== undefined &&
    built?.origin?.revision === revision &&
    isConstructedFrom(built, { account: account.value, outputs, sendAll: isSendAll })
  );
};
