/** Creates the database of a new wallet, in the daemon that was started for it. */

import { wallet } from "#app/bridge.ts";
import * as keys from "#app/constants/config.ts";
import { requireLoader } from "#app/selectors/index.ts";
import { type Command, runRequest } from "#app/store/index.ts";
import { walletConfigOf } from "../core/walletConnection.ts";
import { getWalletServiceAttempt } from "../core/walletServiceConnections.ts";

/**
 * Creates the wallet from a seed. A new one has no accounts to discover; a restored one has. A second call meanwhile
 * returns the first one's result: its failure must not delete the wallet.
 */
export const createWalletRequest =
  (publicPassphrase: string, privatePassphrase: string, seed: string, isNew: boolean): Command<true> =>
  (dispatch, getState, session) =>
    session.once<true>("createWallet", async () => {
      dispatch({ type: "CREATEWALLET_ATTEMPT", existing: !isNew });
      try {
        const config = walletConfigOf(getState());
        // stored first, because the application could exit after the database is written: a restored wallet would still
        // need its accounts discovered
        config.set(keys.DISCOVER_ACCOUNTS, isNew);
        await session.until(wallet.createWallet(requireLoader(getState()), publicPassphrase, privatePassphrase, seed));
        config.delete(keys.WALLET_CREATED_AS_NEW);
        void wallet.setIsWatchingOnly(false);
        dispatch({ type: "UPDATEDISCOVERACCOUNTS", complete: isNew });
      } catch (error) {
        dispatch({ type: "CREATEWALLET_FAILED", error });
        throw error;
      }
      dispatch({ type: "CREATEWALLET_SUCCESS" });
      void dispatch(getWalletServiceAttempt());
      return true;
    });

/** Creates a watching-only wallet, or one whose keys are on a device. */
export const createWatchOnlyWalletRequest =
  (extendedPubKey: string, isLedger = false, isTrezor = false, publicPassphrase = ""): Command<true> =>
  (dispatch, getState, session) =>
    session.once<true>("createWallet", async () => {
      await runRequest(dispatch, "CREATEWATCHONLYWALLET", async () => {
        await session.until(
          wallet.createWatchingOnlyWallet(requireLoader(getState()), extendedPubKey, publicPassphrase),
        );
        const config = walletConfigOf(getState());
        config.set(keys.IS_WATCH_ONLY, true);
        if (isTrezor) config.set(keys.TREZOR, true);
        if (isLedger) config.set(keys.LEDGER, true);
        config.delete(keys.DISCOVER_ACCOUNTS);
        config.delete(keys.WALLET_CREATED_AS_NEW);
        void wallet.setIsWatchingOnly(true);
        return {};
      });
      void dispatch(getWalletServiceAttempt());
      return true;
    });
