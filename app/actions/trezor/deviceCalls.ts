/** Every call to a device goes through this module, and reaches only the selected device. */
import { DeviceError } from "#app/helpers/deviceError.ts";
import type { Features, Response, TrezorConnect } from "#app/middleware/trezor/interface.ts";
import { type Command, type GetState, ofApplication } from "#app/store/index.ts";
import { existingTrezorLibrary, trezorLibrary } from "./library.ts";
import { dropPrompt } from "./prompts.ts";

export const noDevice = (getState: GetState): boolean => !getState().trezor.device;

const NO_DEVICE = "no trezor device";

export type Operation<Payload> = (library: TrezorConnect, device: string) => Promise<Response<Payload>>;

const explained = (reason: string): DeviceError =>
  new DeviceError(
    reason.includes("Inconsistent state")
      ? "Device returned inconsistent state. Disconnect and reconnect the device."
      : reason,
  );

/** Also completes when the wallet closes, so that the call's flags are reset in the state. */
const callDevice = <Payload extends object>(
  library: TrezorConnect,
  device: string,
  operation: Operation<Payload>,
): Command<Payload> =>
  ofApplication(async (dispatch, getState) => {
    dispatch({ type: "TRZ_CALL_STARTED" });
    const { payload } = await operation(library, device).finally(() => {
      dropPrompt(library);
      dispatch({ type: "TRZ_CALL_ENDED" });
    });
    if (payload.error === undefined) return payload;
    const error = explained(payload.error);
    const { waitingForPin, waitingForPassPhrase, waitingForWord } = getState().trezor;
    if (waitingForPin) dispatch({ type: "TRZ_PIN_CANCELED", error });
    if (waitingForPassPhrase) dispatch({ type: "TRZ_PASSPHRASE_CANCELED", error });
    if (waitingForWord) dispatch({ type: "TRZ_WORD_CANCELED", error });
    throw error;
  });

/** Returns the device's answer. Closing the wallet cancels the call. */
export const deviceRun =
  <Payload extends object>(operation: Operation<Payload>): Command<Payload> =>
  async (dispatch, getState, session) => {
    const { device, udevError } = getState().trezor;
    if (!device)
      throw new DeviceError(udevError ? `${NO_DEVICE}: the udev rules that give access to it are missing` : NO_DEVICE);
    const library = await dispatch(trezorLibrary());
    const forget = session.onEnd(library.cancel);
    try {
      return await dispatch(callDevice(library, device, operation));
    } finally {
      forget();
    }
  };

export const getFeatures = (): Command<Features> => async (dispatch) => {
  const features = await dispatch(deviceRun((library, device) => library.getFeatures({ device })));
  dispatch({ type: "TRZ_GETFEATURES_SUCCESS", features });
  return features;
};

/** Cancels the device's current operation or question. Its prompt closes in any case. */
export const cancelCurrentOperation = (): Command => async (dispatch, getState) => {
  const { pinCallBack, passPhraseCallBack, wordCallBack } = getState().trezor;
  const answer = pinCallBack ?? passPhraseCallBack ?? wordCallBack;
  try {
    // between two questions there is no prompt to cancel
    if (answer) answer("cancelled");
    else dispatch(existingTrezorLibrary())?.cancel();
  } catch (error) {
    dispatch({ type: "TRZ_CANCELOPERATION_FAILED", error });
    throw error;
  }
  dispatch({ type: "TRZ_CANCELOPERATION_SUCCESS" });
};
