/** The user's settings for the wallet's next tickets. */
import { AUTOBUYER_SETTINGS, REMEMBERED_VSP_HOST, type SelectedVSP } from "#app/constants/config.ts";
import type { Step } from "#app/store/index.ts";
import { storeChoice } from "../core/storeChoice.ts";
import { walletConfigOf } from "../core/walletConnection.ts";

/** The VSP that is preselected for the wallet's next purchases; null clears it. */
export const setRememberedVspHost =
  (rememberedVspHost: SelectedVSP | null): Step =>
  (dispatch, getState) => {
    const write = () => walletConfigOf(getState()).set(REMEMBERED_VSP_HOST, rememberedVspHost);
    if (dispatch(storeChoice(write))) dispatch({ type: "SET_REMEMBERED_VSP_HOST", rememberedVspHost });
  };

/** The fee limit is stored in whole percents. */
export const saveAutoBuyerSettings =
  (balanceToMaintain: { atomValue: number }, account: { name: string }, maxFeePercentage: number | string): Step =>
  (dispatch, getState) => {
    const autobuyerSettings = {
      balanceToMaintain: Math.trunc(balanceToMaintain.atomValue),
      account: account.name,
      maxFeePercentage: Math.trunc(Number(maxFeePercentage)),
    };
    const write = () => walletConfigOf(getState()).set(AUTOBUYER_SETTINGS, autobuyerSettings);
    if (dispatch(storeChoice(write))) dispatch({ type: "SET_AUTOBUYER_SETTINGS", autobuyerSettings });
  };

/** False after the user has skipped the registration of tickets with VSPs, so that the next start offers it again. */
export const setCanDisableProcessManaged =
  (value: boolean): Step =>
  (dispatch) =>
    void dispatch({ type: "SET_CANDISABLEPROCESSMANAGED", value });
