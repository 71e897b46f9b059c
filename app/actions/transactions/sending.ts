/**
 * Builds, signs and publishes transactions.
 *
 * The send form asks for a new transaction with every change of its fields. One is built at a time; of the requests
 * that arrive meanwhile, only the newest is kept. Each transaction stores the fields that it was built from: only one
 * for which `isConstructedFrom` confirms that the form still shows them may be signed.
 */

import { wallet } from "#app/bridge.ts";
import type { AddressValidation, ChangeDestination, ClientKey } from "#app/constants/records.ts";
import { type AddressError, isValidAddress } from "#app/helpers/addresses.ts";
import { hexToBytes, rawToHex } from "#app/helpers/byteActions.ts";
import { errorMessage, hasReason } from "#app/helpers/errors.ts";
import { type DecodedTransaction, decodeRawTransaction, transactionHash } from "#app/helpers/msgTx.ts";
import type { AccountAddress, ConstructionOrigin, ConstructionResult } from "#app/reducers/control.ts";
import {
  getChangeAccount,
  getMixedAccount,
  isTestNet,
  network,
  requireChangeAccount,
  requireDecodeMessageService,
  requireWalletService,
} from "#app/selectors/index.ts";
import { type Command, perSession, runRequest, type Step, WalletClosed } from "#app/store/index.ts";
import { unlockAcctAndExecFn } from "../accounts/accountLocks.ts";
import { runInBackground } from "../core/backgroundWork.ts";
import { runChange } from "../core/runChange.ts";
import { holdWalletOpen } from "../core/walletChanges.ts";

type SentOutput = ConstructionOrigin["outputs"][number];
/** An output as the send form keeps it; `amount` is empty until it is typed. */
type FormOutput = { data: { destination: string; amount?: number | null } };

type Request = ConstructionOrigin & { confirmations: number };

/** One wallet's construction queue: the running request and the newest waiting one. */
type ConstructionQueue = { next?: Request; current?: Request; cleared?: Request; running?: Promise<void> };

const queueOf = perSession((): ConstructionQueue => ({}));

const sentOutput = (output: SentOutput | FormOutput): SentOutput => {
  const { destination, amount } = "data" in output ? output.data : output;
  return { destination, amount: amount ?? 0 };
};

const isSameOutput = (a: SentOutput, b: SentOutput | undefined): boolean =>
  a.destination === b?.destination && a.amount === b.amount;

/** Whether the transaction pays what the form shows. When everything is sent, the wallet determines the amount. */
export const isConstructedFrom = (
  { origin }: Pick<ConstructionResult, "origin">,
  form: { account: number; outputs: readonly (SentOutput | FormOutput)[]; sendAll: boolean },
): boolean => {
  if (origin?.account !== form.account || origin.sendAll !== form.sendAll) return false;
  const outputs = form.outputs.map(sentOutput);
  return (
    origin.outputs.length === outputs.length &&
    origin.outputs.every((output, i) =>
      form.sendAll ? output.destination === outputs[i]?.destination : isSameOutput(output, outputs[i]),
    )
  );
};

/**
 * Builds an unsigned transaction after the current one is finished. Resolves when the newest request is done; rejects
 * only when there is no address for the change.
 */
export const constructTransactionAttempt =
  (
    account: number,
    confirmations: number,
    outputs: readonly (SentOutput | FormOutput)[],
    sendAll = false,
    revision?: number,
  ): Command =>
  (dispatch, _getState, session) => {
    const queue = queueOf(session);
    queue.next = { account, confirmations, outputs: outputs.map(sentOutput), sendAll, revision };
    queue.running ??= dispatch(constructNewest(queue));
    return queue.running;
  };

const constructNewest =
  (queue: ConstructionQueue): Command =>
  async (dispatch) => {
    try {
      while (queue.next) {
        queue.current = queue.next;
        queue.next = undefined;
        try {
          await dispatch(construct(queue.current, () => queue.cleared === queue.current));
        } catch (error) {
          if (!queue.next) throw error;
        }
      }
    } finally {
      queue.current = undefined;
      queue.running = undefined;
    }
  };

const construct =
  (request: Request, isCleared: () => boolean): Command =>
  async (dispatch, getState) => {
    const { confirmations, ...origin } = request;
    const { account, outputs, sendAll } = origin;
    const state = getState();
    const service = requireWalletService(state);
    if (!sendAll && account === 0 && getMixedAccount(state) === 0 && getChangeAccount(state)) {
      dispatch({ type: "CONSTRUCTTX_FAILED", error: "unmixed account set but no mix account found." });
      return;
    }
    const change = sendAll ? undefined : await dispatch(changeDestination(account));
    dispatch({ type: "CONSTRUCTTX_ATTEMPT", constructTxRequestAttempt: true });
    try {
      const constructed = sendAll
        ? await wallet.constructSendAllTransaction(
            service,
            account,
            confirmations,
            outputs.map(({ destination }) => ({ data: { destination } })),
          )
        : await wallet.constructTransaction(service, account, confirmations, outputs, change);
      const { unsignedTransaction, changeIndex } = constructed;
      const { changeScriptByAccount } = getState().control;
      const changeScript = sendAll ? undefined : outputScripts(unsignedTransaction)[changeIndex];
      dispatch({
        type: "CONSTRUCTTX_SUCCESS",
        constructTxResponse: { ...constructed, rawTx: unsignedTransaction, origin },
        changeScriptByAccount: changeScript
          ? { ...changeScriptByAccount, [account]: changeScript }
          : changeScriptByAccount,
      });
      if (isCleared()) dispatch({ type: "CLEARTX" });
    } catch (error) {
      if (error instanceof WalletClosed) throw error;
      if (hasReason(error, "TOO_MANY_UNUSED_ADDRESSES")) {
        // the next construction requests a new change address
        runInBackground(wallet.getNextAddress(service, account, 1));
      }
      if (isCleared()) return;
      const isLowBalance = hasReason(error, "INSUFFICIENT_BALANCE");
      dispatch({ type: isLowBalance ? "CONSTRUCTTX_FAILED_LOW_BALANCE" : "CONSTRUCTTX_FAILED", error });
    }
  };

const outputScripts = (transaction: string): Uint8Array[] =>
  decodeRawTransaction(hexToBytes(transaction)).outputs.map(({ script }) => script);

/**
 * The destination of the change: the same as in the account's last unpublished transaction, so that no address is
 * wasted. The change of mixed coins goes to the unmixed account; otherwise the wallet chooses an address.
 */
const changeDestination =
  (account: number): Command<ChangeDestination | undefined> =>
  async (dispatch, getState) => {
    const state = getState();
    const script = state.control.changeScriptByAccount[account];
    if (script) return { script };
    if (!getChangeAccount(state) || account !== getMixedAccount(state)) return undefined;
    const { address } = await dispatch(getNextChangeAddressAttempt());
    return { address };
  };

export const getNextChangeAddressAttempt = (): Command<AccountAddress> => async (dispatch, getState) => {
  const { getNextChangeAddressResponse } = await runRequest(dispatch, "GETNEXTCHANGEADDRESS", async () => {
    const accountNumber = requireChangeAccount(getState());
    const next = await wallet.getNextAddress(requireWalletService(getState()), accountNumber, 0);
    return { getNextChangeAddressResponse: { ...next, accountNumber } };
  });
  return getNextChangeAddressResponse;
};

/** Discards the built transaction, and the one that is being built. */
export const clearTransaction = (): Step => (dispatch, _getState, session) => {
  const queue = queueOf(session);
  queue.next = undefined;
  queue.cleared = queue.current;
  dispatch({ type: "CLEARTX" });
};

/**
 * Signs the transaction, which the user has to confirm, and then publishes it. From the confirmation until the daemon's
 * answer the wallet stays open. Never throws.
 */
export const signTransactionAttempt =
  (passphrase: string, unsignedTx: string, account: number): Command =>
  (dispatch) => {
    const signing = dispatch(sign(passphrase, unsignedTx, account, () => dispatch(holdWalletOpen(signing))));
    return signing;
  };

const sign =
  (passphrase: string, unsignedTx: string, account: number, onAccepted: () => void): Command =>
  async (dispatch, getState) => {
    dispatch({ type: "SIGNTX_ATTEMPT" });
    try {
      const sign = () => {
        const decoder = requireDecodeMessageService(getState());
        return wallet.signTransaction(requireWalletService(getState()), decoder, unsignedTx, onAccepted);
      };
      const { transaction } = await dispatch(unlockAcctAndExecFn(passphrase, [account], sign));
      dispatch(sendSigned(transaction));
    } catch (error) {
      if (isTestNet(getState())) {
        const details = { error: errorMessage(error), rawTx: unsignedTx, acctNumber: account };
        wallet.log("warn", `Sign Transaction Failed: ${JSON.stringify(details)}`);
      }
      dispatch({ type: "SIGNTX_FAILED", error });
    }
  };

/** Publishes a transaction that was just signed. If that fails, the send form publishes the same one again. */
export const sendSigned =
  (signedTransaction: string): Step =>
  (dispatch) => {
    dispatch({ type: "SIGNTX_SUCCESS", signedTransaction });
    runInBackground(dispatch(publishTransactionAttempt(signedTransaction)));
  };

const isSameScript = (a: Uint8Array, b: Uint8Array): boolean =>
  a.length === b.length && a.every((byte, i) => byte === b[i]);

/** Returns nothing if the wallet doesn't know the transaction. */
const findInWallet = async (service: ClientKey, transactionHash: string) => {
  try {
    await wallet.getTransaction(service, transactionHash);
    return { transactionHash };
  } catch (error) {
    if (hasReason(error, "NOT_FOUND")) return undefined;
    throw error;
  }
};

/**
 * Publishes a signed transaction, in hexadecimal or as bytes, and keeps the wallet open meanwhile. It counts as sent if
 * the wallet lists it, whatever the daemon answered. Never throws.
 */
export const publishTransactionAttempt =
  (signedTx: string | Uint8Array): Command =>
  (dispatch) => {
    const publishing = dispatch(publish(signedTx));
    dispatch(holdWalletOpen(publishing));
    return publishing;
  };

const publish =
  (signedTx: string | Uint8Array): Command =>
  async (dispatch, getState, session) => {
    dispatch({ type: "PUBLISHTX_ATTEMPT" });
    try {
      const transaction = typeof signedTx === "string" ? signedTx : rawToHex(signedTx);
      // decode before publishing: a decoding error afterwards would report a sent transaction as failed
      const decoded = decodeRawTransaction(hexToBytes(transaction));
      const service = requireWalletService(getState());
      const find = () => findInWallet(service, transactionHash(decoded));
      const sent = await runChange(session, () => wallet.publishTransaction(service, transaction), find).catch(
        async (error) => {
          const found = await find().catch(() => undefined);
          if (!found) throw error;
          return found;
        },
      );
      dispatch(published(sent.transactionHash, decoded));
    } catch (error) {
      dispatch({ type: "PUBLISHTX_FAILED", error });
    }
  };

/** Marks the change addresses of a sent transaction as used. */
const published =
  (hash: string, { outputs }: DecodedTransaction): Step =>
  (dispatch, getState) => {
    const unpaid = Object.entries(getState().control.changeScriptByAccount).filter(
      ([, change]) => !outputs.some(({ script }) => isSameScript(change, script)),
    );
    dispatch({ type: "PUBLISHTX_SUCCESS", hash, changeScriptByAccount: Object.fromEntries(unpaid) });
  };

/**
 * Looks among the wallet's new transactions for one that was signed on another machine, or whose signing or publishing
 * failed here: the form must not pay the same again.
 */
export const recognizeSent =
  (received: readonly { txHash: string | null }[]): Step =>
  (dispatch, getState) => {
    const { builtTransactions, publishTransactionRequestAttempt } = getState().control;
    if (publishTransactionRequestAttempt) return;
    for (const transaction of builtTransactions) {
      const decoded = decodeRawTransaction(hexToBytes(transaction));
      const hash = transactionHash(decoded);
      if (received.some(({ txHash }) => txHash === hash)) return dispatch(published(hash, decoded));
    }
  };

type Validation = (AddressValidation & { error: null }) | { isValid: false; error: AddressError | unknown };

/** Checks an address first by its format, then with the wallet. Never throws. */
export const validateAddress =
  (address: string): Command<Validation> =>
  async (_dispatch, getState) => {
    try {
      const error = isValidAddress(address, network(getState()));
      if (error) return { isValid: false, error };
      return { ...(await wallet.validateAddress(requireWalletService(getState()), address)), error: null };
    } catch (error) {
      return { isValid: false, error };
    }
  };
