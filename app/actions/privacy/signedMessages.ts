/** Signs messages with the key of an own address, and checks the signatures of others. */
import { base64 } from "@scure/base";
import { wallet } from "#app/bridge.ts";
import { hexToBytes } from "#app/helpers/byteActions.ts";
import { requireMessageVerificationService, requireWalletService } from "#app/selectors/index.ts";
import type { Command, Session, Step } from "#app/store/index.ts";
import { unlockAcctAndExecFn } from "../accounts/accountLocks.ts";
import { answerOrderOf } from "../core/answerOrder.ts";

/** Ignores the answers to earlier requests. Returns a function that tells whether this request is still the latest. */
const askFor = (session: Session, what: "signature" | "verification"): (() => boolean) => {
  const order = answerOrderOf(session);
  const question = order.ask();
  order.accept(what, question);
  return () => !order.isOutdated(what, question);
};

/** Returns the signature in base64, or undefined after a failure. */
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

/**
 * The daemon receives bytes, and several base64 texts can encode the same bytes: only the canonical text is accepted.
 */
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

/** These two are commands themselves, not functions that return one. */
export const signMessageCleanStore: Step = (dispatch, _getState, session) => {
  askFor(session, "signature");
  dispatch({ type: "SIGNMESSAGE_CLEANSTORE" });
};
export const verifyMessageCleanStore: Step = (dispatch, _getState, session) => {
  askFor(session, "verification");
  dispatch({ type: "VERIFYMESSAGE_CLEANSTORE" });
};
