import { USED_VSPS, type UsedVSP } from "#app/constants/config.ts";
import { MIN_VSP_VERSION } from "#app/constants/tavrel.ts";
import type { Step } from "#app/store/index.ts";
import { walletConfigOf } from "../core/walletConnection.ts";

/** Stores that the wallet has tickets at this VSP, and the oldest VSP version that was accepted at that time. */
export const updateUsedVSPs =
  (vsp: UsedVSP): Step =>
  (dispatch, getState) => {
    const config = walletConfigOf(getState());
    const before = config.get<UsedVSP[]>(USED_VSPS, []);
    const used = { ...vsp, minVspVersion: MIN_VSP_VERSION };
    const isKnown = before.some(({ host }) => host === vsp.host);
    const usedVSPs = isKnown
      ? before.map((entry) => (entry.host === vsp.host ? { ...entry, ...used } : entry))
      : [...before, used];
    config.set(USED_VSPS, usedVSPs);
    dispatch({ type: "UPDATE_USED_VSPS", usedVSPs });
  };
