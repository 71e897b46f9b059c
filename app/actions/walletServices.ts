/**
 * What starts once the wallet has synced: the remaining services of its daemon, the data that the first screens show, and
 * the streams that keep it fresh.
 */
import type { Command } from "#app/store/index.ts";
import { getAccountMixerServiceAttempt } from "./AccountMixerActions.ts";
import { startDex } from "./DexActions.ts";
import { discoverAvailableVSPs } from "./VSPActions.ts";
import {
  getDecodeMessageServiceAttempt,
  getTicketBuyerServiceAttempt,
  getVotingServiceAttempt,
} from "./walletServiceConnections.ts";

/** Starts them once at a time: whoever asks again meanwhile gets the same outcome. */
export const startWalletServices = (): Command => (dispatch, _getState, session) =>
  session.once("startWalletServices", async () => {
    dispatch({ type: "STARTWALLETSERVICE_ATTEMPT" });
    try {
      await dispatch(startWalletServicesTrigger());
    } catch (error) {
      dispatch({ type: "STARTWALLETSERVICE_FAILED", error });
      throw error;
    }
    dispatch({ type: "STARTWALLETSERVICE_SUCCESS" });
  });

/** Steps that are not waited for report for themselves; one that is waited for and fails ends the sequence. */
export const startWalletServicesTrigger = (): Command => async (dispatch, getState) => {
  const { privacyEnabled, dexEnabled } = getState().walletLoader;
  void dispatch(getTicketBuyerServiceAttempt());
  if (privacyEnabled) void dispatch(getAccountMixerServiceAttempt());
  await dispatch(discoverAvailableVSPs());
  void dispatch(getVotingServiceAttempt());
  void dispatch(getDecodeMessageServiceAttempt());
  if (dexEnabled) await dispatch(startDex());
};
