/** Support of Trezor devices, switched on and off with the wallet. No device can be reached yet. */
import { trezord } from "#app/bridge.ts";
import { type Command, ofApplication, type Step } from "#app/store/index.ts";

/** Done once the program that reaches the devices runs; one that runs already is left as it is. */
export const enableTrezor = (): Command =>
  ofApplication(async (dispatch) => {
    dispatch({ type: "TRZ_TREZOR_ENABLED" });
    await trezord.start();
    dispatch({ type: "TRZ_TREZORD_STARTED" });
  });

export const disableTrezor = (): Command =>
  ofApplication(async (dispatch) => {
    try {
      await trezord.stop();
    } finally {
      dispatch({ type: "TRZ_TREZOR_DISABLED" });
    }
  });

export const alertNoConnectedDevice = (): Step => (dispatch) => {
  dispatch({ type: "TRZ_NOCONNECTEDDEVICE" });
};

/** Finds none yet. */
export const loadDeviceList = (): Command => async (dispatch) => {
  dispatch(alertNoConnectedDevice());
};

export const getWalletCreationMasterPubKey = (): Command<string | undefined> => async (dispatch) => {
  dispatch({ type: "TRZ_GETWALLETCREATIONMASTERPUBKEY_ATTEMPT" });
  dispatch({ type: "TRZ_GETWALLETCREATIONMASTERPUBKEY_FAILED", error: "Device not connected" });
  return undefined;
};
