import { dex } from "#app/bridge.ts";
import { COIN_ASSET } from "#app/constants/tavrel.ts";
import { type Command, runRequest } from "#app/store/index.ts";
import { logFailure } from "../core/backgroundWork.ts";
import { callExchange } from "./exchangeCalls.ts";

/** Changes the exchange client's password to the wallet's new passphrase. A failure is dispatched. */
export const setWalletPasswordDex =
  (passphrase: string, appPassphrase: string): Command =>
  async (dispatch, getState) => {
    const changing = runRequest(dispatch, "DEX_SETWALLET_PASSWORD", async () => {
      await callExchange(getState(), () => dex.setWalletPassword(COIN_ASSET, passphrase, appPassphrase));
      return {};
    });
    await logFailure(changing);
  };
