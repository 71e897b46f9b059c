/** The Lightning node, as far as a wallet's opening and closing need it. Nothing starts its daemon yet. */
import { LN_WALLET_EXISTS } from "#app/constants/config.ts";
import type { Command } from "#app/store/index.ts";
import { walletConfigOf } from "../core/walletConnection.ts";

/** Tells whether the open wallet has a Lightning wallet. */
export const checkLnWallet = (): Command => async (dispatch, getState) => {
  const exists = walletConfigOf(getState()).get<boolean>(LN_WALLET_EXISTS, false);
  dispatch({ type: "LNWALLET_CHECKED", exists });
};

/** Does nothing while no daemon runs. */
export const stopZerira = (): Command => async (_dispatch, getState) => {
  if (getState().ln.active) throw new Error("The Lightning daemon cannot be stopped yet");
};
