/** Signs messages with the key of an own address, and checks the signatures of others. */
import { base64 } from "@scure/base";
import { wallet } from "#app/bridge.ts";
import { hexToBytes } from "#app/helpers/byteActions.ts";
import { requireMessageVerificationService, requireWalletService } from "#app/selectors/index.ts";
import type { Command, Session, Step } from "#app/store/index.ts";
import { unlockAcctAndExecFn } from "../accounts/accountLocks.ts";
import { answerOrderOf } from "../core/answerOrder.ts";

/** Ends the wait for earlier answers. Gives what tells whether the answer to this question is still waited for. */
const askFor = (session: Session, what: "signature" | "verification"): (() => boolean) => {
  const order = answerOrderOf(session);
  const question = order.ask();
  order.takes(what, question);
  return () => !order.isOutdated(what, question);
};

/** Gives the signature in base64, or nothing after a failure. */
export const signMessageAttempt =
  (address: string, message: string, passphrase: string): Command<string | undefined> =>
  async (dispatch, getState, session) => {
    const isWanted = askFor(session, "signature");
    dispatch({ type: "SIGNMESSAGE_ATTEMPT" });
    try {
      const service = requireWalletService(getState());
      const { accountNumber } = await wallet.validateAddress(service, address);
      const sign = () => wallet.signMessage(service, address, message);
      const { signature } = await dispatch(unlockAcctAndExecFn(passphrase, [accountNumber], sign));
      const getSignMessageSignature = base64.encode(hexToBytes(signature));
      if (isWanted()) dispatch({ type: "SIGNMESSAGE_SUCCESS", getSignMessageSignature });
      return getSignMessageSignature;
    } catch (error) {
      dispatch({ type: "SIGNMESSAGE_FAILED", error });
      return undefined;
    }
  };

/** The daemon gets bytes, and different texts can stand for the same ones: only the one right text is let through. */
const checkSignature = (signature: string): void => {
  try {
    base64.decode(signature);
  } catch {
    throw new Error("The signature is not valid Base64");
  }
};

export const verifyMessageAttempt =
  (address: string, message: string, signature: string): Command =>
  async (dispatch, getState, session) => {
    const isWanted = askFor(session, "verification");
    dispatch({ type: "VERIFYMESSAGE_ATTEMPT" });
    try {
      checkSignature(signature);
      const service = requireMessageVerificationService(getState());
      const getVerifyMessageResponse = await wallet.verifyMessage(service, address, message, signature);
      if (isWanted()) dispatch({ type: "VERIFYMESSAGE_SUCCESS", getVerifyMessageResponse });
    } catch (error) {
      dispatch({ type: "VERIFYMESSAGE_FAILED", error });
    }
  };

/** These two are commands themselves: they are dispatched as they are. */
export const signMessageCleanStore: Step = (dispatch, _getState, session) => {
  askFor(session, "signature");
  dispatch({ type: "SIGNMESSAGE_CLEANSTORE" });
};
export const verifyMessageCleanStore: Step = (dispatch, _getState, session) => {
  askFor(session, "verification");
  dispatch({ type: "VERIFYMESSAGE_CLEANSTORE" });
};
