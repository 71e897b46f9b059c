/** Signs messages with the key of an own address, and checks the signatures of others. */
import { base64 } from "@scure/base";
import { wallet } from "#app/bridge.ts";
import { hexToBytes } from "#app/helpers/byteActions.ts";
import { messageVerificationService, walletService } from "#app/selectors/index.ts";
import { type Command, runRequest, type Step } from "#app/store/index.ts";
import { unlockAcctAndExecFn } from "../accounts/accountLocks.ts";
import { logFailure } from "../core/backgroundWork.ts";

/** Gives the signature in base64, or nothing after a failure. */
export const signMessageAttempt =
  (address: string, message: string, passphrase: string): Command<string | undefined> =>
  async (dispatch, getState) => {
    const signing = runRequest(dispatch, "SIGNMESSAGE", async () => {
      const service = walletService(getState())!;
      const { accountNumber } = await wallet.validateAddress(service, address);
      const sign = () => wallet.signMessage(service, address, message);
      const { signature } = await dispatch(unlockAcctAndExecFn(passphrase, [accountNumber], sign));
      return { getSignMessageSignature: base64.encode(hexToBytes(signature)) };
    });
    return (await logFailure(signing))?.getSignMessageSignature;
  };

export const verifyMessageAttempt =
  (address: string, message: string, signature: string): Command =>
  async (dispatch, getState) => {
    const verifying = runRequest(dispatch, "VERIFYMESSAGE", async () => ({
      getVerifyMessageResponse: await wallet.verifyMessage(
        messageVerificationService(getState())!,
        address,
        message,
        signature,
      ),
    }));
    await logFailure(verifying);
  };

/** These two are commands themselves: they are dispatched as they are. */
export const signMessageCleanStore: Step = (dispatch) => void dispatch({ type: "SIGNMESSAGE_CLEANSTORE" });
export const verifyMessageCleanStore: Step = (dispatch) => void dispatch({ type: "VERIFYMESSAGE_CLEANSTORE" });
