/** The parts of the exchange client that opening and closing a wallet need. */
import { dex, wallet } from "#app/bridge.ts";
import { DEX_ACCOUNT } from "#app/constants/config.ts";
import { accounts, currentLocaleName, isTestNet } from "#app/selectors/index.ts";
import type { Command, Step } from "#app/store/index.ts";
import { runInBackground } from "../core/backgroundWork.ts";
import { walletConfigOf } from "../core/walletConnection.ts";

export { setWalletPasswordDex } from "./exchangePassword.ts";

/** Whether the client has been initialised with a passphrase. */
export const dexCheckInit = (): Command => async (dispatch) => {
  dispatch({ type: "DEX_CHECKINIT_ATTEMPT" });
  try {
    dispatch({ type: "DEX_CHECKINIT_SUCCESS", res: Boolean(await dex.checkInit()) });
  } catch (error) {
    dispatch({ type: "DEX_CHECKINIT_FAILED", error });
  }
};

/** Starts the client for the open wallet. A failure is dispatched and does not stop the caller. */
export const startDex = (): Command => async (dispatch, getState, session) => {
  dispatch({ type: "DEX_STARTUP_ATTEMPT" });
  try {
    const state = getState();
    const testnet = isTestNet(state);
    const directory = wallet.getWalletPath(testnet, state.daemon.walletName ?? "");
    const serverAddress = await session.until(dex.start(directory, testnet, currentLocaleName(state)));
    if (!serverAddress) throw new Error("The exchange client gave no address");
    dispatch({ type: "DEX_STARTUP_SUCCESS", serverAddress });
    runInBackground(dispatch(dexCheckInit()));
    const { dexAccount } = getState().walletLoader;
    if (accounts(getState()).some(({ accountName }) => accountName === dexAccount)) return;
    dispatch({ type: "RESET_DEXACCOUNT" });
    walletConfigOf(getState()).set(DEX_ACCOUNT, null);
  } catch (error) {
    dispatch({ type: "DEX_STARTUP_FAILED", error });
  }
};

/** Stops the client, also one that is still starting. */
export const stopDex = (): Step => (dispatch, getState) => {
  const { active, startAttempt } = getState().dex;
  if (!active && !startAttempt) return;
  dex.stop().catch((error) => wallet.log("error", `error stopping dex: ${error}`));
  dispatch({ type: "DEX_STOPPED" });
};

/** Logs out of the client. Fails with an explanation while orders are active. */
export const logoutDex = (): Command<unknown> => () => dex.logout();
