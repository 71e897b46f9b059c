/** Support of Ledger devices, switched on and off with the wallet. No device can be reached yet. */
import type { Command, Step } from "#app/store/index.ts";

export const enableLedger = (): Step => (dispatch) => {
  dispatch({ type: "LDG_LEDGER_ENABLED" });
};

export const disableLedger = (): Step => (dispatch) => {
  dispatch({ type: "LDG_LEDGER_DISABLED" });
};

export const alertNoConnectedDevice = (): Step => (dispatch) => {
  dispatch({ type: "LDG_NOCONNECTEDDEVICE" });
};

export const getWalletCreationMasterPubKey = (): Command<string> => async (dispatch) => {
  dispatch({ type: "LDG_GETWALLETCREATIONMASTERPUBKEY_ATTEMPT" });
  const error = new Error("Device not connected");
  dispatch({ type: "LDG_GETWALLETCREATIONMASTERPUBKEY_FAILED", error });
  throw error;
};
