import { dex } from "#app/bridge.ts";
import type { Command } from "#app/store/index.ts";

/** The coin's number in the registry of coins. */
const ASSET_ID = 42;

/** Tells the exchange client the wallet's new passphrase. A failure is announced. */
export const setWalletPasswordDex =
  (passphrase: string, appPassphrase: string): Command =>
  async (dispatch, getState) => {
    dispatch({ type: "DEX_SETWALLET_PASSWORD_ATTEMPT" });
    try {
      if (!getState().dex.active) throw "Dex isn't active";
      await dex.setWalletPassword(ASSET_ID, passphrase, appPassphrase);
      dispatch({ type: "DEX_SETWALLET_PASSWORD_SUCCESS" });
    } catch (error) {
      dispatch({ type: "DEX_SETWALLET_PASSWORD_FAILED", error });
    }
  };
