/*
 * Collects what a send button needs: the state of the transaction, read from the store, and the
 * commands that sign or publish it. Signing with a passphrase uses the arguments of the caller,
 * whereas signing on a device takes the built transaction from the store.
 */
import { runInBackground } from "#app/actions/core/backgroundWork.ts";
import { signTransactionAttemptLedger } from "#app/actions/LedgerActions.ts";
import { signTransactionAttemptTrezor } from "#app/actions/TrezorActions.ts";
import { publishTransactionAttempt, signTransactionAttempt } from "#app/actions/transactions/sending.ts";
import * as selectors from "#app/selectors/index.ts";
import type { Step } from "#app/store/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";

const signOnDevice = (): Step => (dispatch, getState) => {
  // Read when the step runs, not when the button was drawn, so it is the transaction that is
  // current at the click.
  const constructed = selectors.constructTxResponse(getState());
  // Without a built transaction the device isn't asked at all.
  if (!constructed) return;
  const { unsignedTransaction } = constructed;
  // A hardware wallet that isn't a Trezor is treated as a Ledger.
  const signing = selectors.isTrezor(getState())
    ? signTransactionAttemptTrezor(unsignedTransaction, constructed)
    : signTransactionAttemptLedger(unsignedTransaction);
  runInBackground(dispatch(signing));
};

/** The built transaction, the way in which this wallet signs it, and whether that is running. */
export const useSendTransactionButton = () => {
  const dispatch = useDispatch();
  return {
    unsignedTransaction: useSelector(selectors.unsignedTransaction),
    signedTransaction: useSelector(selectors.signedTransaction),
    isSendingTransaction: useSelector(selectors.isSendingTransaction),
    isOnDevice: useSelector(selectors.isHardwareWallet),
    onAttemptSignTransaction: (...asked: Parameters<typeof signTransactionAttempt>) =>
      runInBackground(dispatch(signTransactionAttempt(...asked))),
    onAttemptSignOnDevice: () => dispatch(signOnDevice()),
    onPublish: (signed: string) => runInBackground(dispatch(publishTransactionAttempt(signed))),
  };
};
