/*
 * Collects what the send form reads from the store, and the requests it makes, in one object that
 * `SendTransaction` shares with `useOutputs`, `useConstruction` and `Form`. Selected values cause
 * a new render when they change. Requests go out as dispatched actions, and a built transaction or
 * a new address comes back through the selectors, while an address check answers through its
 * promise.
 */
import { getNextAddressAttempt } from "#app/actions/accounts/addresses.ts";
import { runInBackground } from "#app/actions/core/backgroundWork.ts";
import { clearTransaction, constructTransactionAttempt, validateAddress } from "#app/actions/transactions/sending.ts";
import * as selectors from "#app/selectors/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";

/** The send form's selectors and commands. */
export const useSendTransaction = () => {
  const dispatch = useDispatch();
  // The object and its functions are new on each render, so effects depend on single values of it
  // or use `useEffectEvent`. The selector hooks run inside the literal and must stay
  // unconditional.
  return {
    defaultSpendingAccount: useSelector(selectors.defaultSpendingAccount),
    visibleAccounts: useSelector(selectors.visibleAccounts),
    spendingAccounts: useSelector(selectors.spendingAccounts),
    notMixedAccounts: useSelector(selectors.getNotMixedAcctIfAllowed),

    constructTxResponse: useSelector(selectors.constructTxResponse),
    constructTxLowBalance: useSelector(selectors.constructTxLowBalance),
    unsignedRawTx: useSelector(selectors.unsignedRawTx),
    estimatedFee: useSelector(selectors.estimatedFee),
    estimatedSignedSize: useSelector(selectors.estimatedSignedSize),
    totalSpent: useSelector(selectors.totalSpent),
    isSendingTransaction: useSelector(selectors.isSendingTransaction),
    isBeingSent: useSelector(selectors.isBeingSent),
    publishTxResponse: useSelector(selectors.publishTxResponse),

    nextAddress: useSelector(selectors.nextAddress),
    /** Undefined for a hidden account. */
    nextAddressAccount: useSelector(selectors.nextAddressAccount),
    nextAddressAccountNumber: useSelector(({ control }) => control.getNextAddressResponse?.accountNumber),

    isTrezor: useSelector(selectors.isTrezor),
    isLedger: useSelector(selectors.isLedger),
    isWatchingOnly: useSelector(selectors.isWatchingOnly),
    getRunningIndicator: useSelector(selectors.getRunningIndicator),

    // The last argument is the form's revision: a response whose origin has revision 4 no longer
    // counts once the form is at 5.
    attemptConstructTransaction: (...asked: Parameters<typeof constructTransactionAttempt>) =>
      runInBackground(dispatch(constructTransactionAttempt(...asked))),
    // The promise is returned because `setAddress` needs `isValid` for the key and address it
    // asked about.
    validateAddress: (address: string) => dispatch(validateAddress(address)),
    onClearTransaction: () => dispatch(clearTransaction()),
    onGetNextAddressAttempt: (accountNumber: number) => runInBackground(dispatch(getNextAddressAttempt(accountNumber))),
  };
};
