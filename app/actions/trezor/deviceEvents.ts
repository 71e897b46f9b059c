/** Turns the Trezor library's events into actions, and its questions into prompts. */
import type { DeviceEvent, DevicePayload, InterfaceEvent, TrezorConnect } from "#app/middleware/trezor/interface.ts";
import type { Dispatch, GetState, Session, Step } from "#app/store/index.ts";
import { promptLater } from "./prompts.ts";

export const BOOTLOADER_MODE = "bootloader";

/**
 * In bootloader mode the mode itself serves as the identity, so a device that enters or leaves it
 * counts as changed even though it is the same hardware.
 */
const identityOf = ({ id, mode }: DevicePayload): string => (mode === BOOTLOADER_MODE ? BOOTLOADER_MODE : id);

export const alertNoConnectedDevice = (): Step => (dispatch) => {
  dispatch({ type: "TRZ_NOCONNECTEDDEVICE" });
};

export const onConnect = (dispatch: Dispatch, payload: DevicePayload): void => {
  dispatch({ type: "TRZ_LOADDEVICE", device: identityOf(payload), deviceLabel: payload.label });
};

/**
 * Only the identity is compared: a new label on the selected device dispatches nothing.
 */
export const onChange = (dispatch: Dispatch, getState: GetState, payload: DevicePayload): void => {
  const device = identityOf(payload);
  if (device === getState().trezor.device) return;
  dispatch({ type: "TRZ_SELECTEDDEVICE_CHANGED", device, deviceLabel: payload.label });
};

/**
 * The loss of a device other than the selected one leaves the selection as it is.
 */
export const onDisconnect = (dispatch: Dispatch, getState: GetState, payload: DevicePayload): void => {
  if (identityOf(payload) === getState().trezor.device) dispatch(alertNoConnectedDevice());
};

/**
 * An event that is neither a connect nor a disconnect is handled as a change, and only when its
 * payload is "acquired".
 */
const onDeviceEvent = (dispatch: Dispatch, getState: GetState, { type, payload }: DeviceEvent): void => {
  if (type === "device-connect") onConnect(dispatch, payload);
  else if (type === "device-disconnect") onDisconnect(dispatch, getState, payload);
  else if (payload.type === "acquired") onChange(dispatch, getState, payload);
};

const onInterfaceEvent = (
  library: TrezorConnect,
  dispatch: Dispatch,
  getState: GetState,
  session: Session,
  event: InterfaceEvent,
): void => {
  // The question is logged at once, but the action that shows it is left to `promptLater`.
  const prompt = (question: string, open: () => void) => {
    console.log(`${question} requested, waiting two seconds to respond`);
    promptLater(library, session, open);
  };
  switch (event.type) {
    case "REQUEST_CONFIRMATION":
      // Other views get no response here.
      if (event.payload.view !== "no-backup") break;
      promptLater(library, session, () => {
        // Declines the confirmation on the user's behalf and reports the missing backup to the
        // state.
        library.uiResponse({ type: "RECEIVE_CONFIRMATION", payload: false });
        dispatch({ type: "TRZ_NOTBACKEDUP" });
      });
      break;
    case "REQUEST_PIN":
      prompt("pin", () =>
        dispatch({
          type: "TRZ_PIN_REQUESTED",
          // The callback is kept in the state, where `cancelCurrentOperation` finds it and calls
          // it with "cancelled". Any truthy first argument cancels the call on the device;
          // otherwise the second argument is sent as the answer. The passphrase and word callbacks
          // follow the same convention.
          pinCallBack: (cancelled, pin = "") =>
            cancelled ? library.cancel() : library.uiResponse({ type: "RECEIVE_PIN", payload: pin }),
        }),
      );
      break;
    case "REQUEST_PASSPHRASE":
      prompt("passphrase", () =>
        dispatch({
          type: "TRZ_PASSPHRASE_REQUESTED",
          passPhraseCallBack: (cancelled, value = "") =>
            cancelled
              ? library.cancel()
              : library.uiResponse({ type: "RECEIVE_PASSPHRASE", payload: { value, save: true } }),
        }),
      );
      break;
    case "REQUEST_WORD":
      prompt("word", () => {
        // A word is asked for only while a device is being recovered. The state is read when the
        // prompt opens, not when the event arrives, so a recovery that ended in between leads to a
        // cancel.
        if (!getState().trezor.performingRecoverDevice) return library.cancel();
        dispatch({
          type: "TRZ_WORD_REQUESTED",
          wordCallBack: (cancelled, word = "") =>
            cancelled ? library.cancel() : library.uiResponse({ type: "RECEIVE_WORD", payload: word }),
        });
      });
      break;
    case "FIRMWARE_PROGRESS":
      console.log(`Trezor update progress: ${event.payload.progress}%`);
  }
};

/**
 * Takes `getState` rather than a state, because the handlers run later and must compare each event
 * with the device selected at that time.
 */
export const setDeviceListeners = (
  library: TrezorConnect,
  dispatch: Dispatch,
  getState: GetState,
  session: Session,
): void => {
  library.on("transport", (event) => {
    // Every transport event other than a start is treated as a loss, and its error is passed on.
    if (event.type === "transport-start") dispatch({ type: "TRZ_DEVICETRANSPORT_START" });
    else dispatch({ type: "TRZ_DEVICETRANSPORT_LOST", error: event.payload.error });
  });
  library.on("device", (event) => onDeviceEvent(dispatch, getState, event));
  library.on("interface", (event) => onInterfaceEvent(library, dispatch, getState, session, event));
};
