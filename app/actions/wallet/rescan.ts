/** Has the wallet search the chain again for its transactions, and first for its used addresses. */

import { wallet } from "#app/bridge.ts";
import { errorText } from "#app/helpers/errors.ts";
import { requireWalletService } from "#app/selectors/index.ts";
import type { Command, Step } from "#app/store/index.ts";
import { runInBackground } from "../core/backgroundWork.ts";
import { getStartupWalletInfo, startWalletServices } from "./walletServices.ts";

/**
 * Rescans from a height, from a block (its hash in wire order), or from the first block. Resolves at the end, also when
 * it is cancelled; rejects with the error's text.
 */
export const rescanAttempt =
  (beginHeight?: number | null, beginHash?: Uint8Array, startWalletServicesAfter = false): Command =>
  (dispatch, getState, session) =>
    new Promise((resolve, reject) => {
      dispatch(rescanCancel());
      const from = beginHeight ?? (beginHash ? null : 0);
      const rescanCall = wallet.rescan(requireWalletService(getState()), from, beginHash);
      const isCurrent = () => getState().control.rescanCall === rescanCall;
      dispatch({ type: "RESCAN_ATTEMPT", request: { beginHeight: from ?? 0 }, rescanCall });
      session.follow(rescanCall, {
        data: (rescanResponse) => {
          if (isCurrent()) dispatch({ type: "RESCAN_PROGRESS", rescanCall, rescanResponse });
        },
        end: (error) => {
          // cancelled, perhaps by a newer rescan
          if (!isCurrent()) return resolve();
          if (error) {
            console.error("Rescan error", errorText(error));
            dispatch({ type: "RESCAN_FAILED", error: errorText(error) });
            return reject(errorText(error));
          }
          resolve();
          dispatch({ type: "RESCAN_COMPLETE" });
          runInBackground(dispatch(startWalletServicesAfter ? startWalletServices() : getStartupWalletInfo()));
        },
      });
    });

export const rescanCancel = (): Step => (dispatch, getState) => {
  const { rescanCall } = getState().control;
  if (!rescanCall) return;
  dispatch({ type: "RESCAN_CANCEL" });
  rescanCall.cancel();
};

export const discoverUsageAttempt =
  (gapLimit: number | string): Command =>
  async (dispatch, getState) => {
    dispatch({ type: "DISCOVERUSAGE_ATTEMPT" });
    try {
      const service = requireWalletService(getState());
      await wallet.discoverUsage(service, Number(gapLimit));
      dispatch({ type: "DISCOVERUSAGE_SUCCESS" });
      await wallet.loadActiveDataFilters(service);
      runInBackground(dispatch(rescanAttempt(0)));
    } catch (error) {
      dispatch({ type: "DISCOVERUSAGE_FAILED", error });
    }
  };
