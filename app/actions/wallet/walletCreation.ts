/** Creates the database of a new wallet, in the daemon that was started for it. */

import { wallet } from "#app/bridge.ts";
import * as keys from "#app/constants/config.ts";
import { hasReason } from "#app/helpers/errors.ts";
import { network, requireLoader } from "#app/selectors/index.ts";
import { type Command, runRequest, type State } from "#app/store/index.ts";
import { runChange } from "../core/runChange.ts";
import { walletConfigOf } from "../core/walletConnection.ts";
import { getWalletServiceAttempt } from "../core/walletServiceConnections.ts";

/** Returns true if the wallet exists. The daemon that should have created it may have exited. */
const findCreated = async (state: State): Promise<true | undefined> => {
  try {
    await wallet.openWallet(requireLoader(state), "");
    return true;
  } catch (error) {
    if (hasReason(error, "WALLET_OPEN_ALREADY")) return true;
    if (hasReason(error, "NO_WALLET_DATABASE")) return undefined;
    if (!hasReason(error, "DAEMON_GONE")) throw error;
    const listed = await wallet.getAvailableWallets(network(state));
    return listed.some((known) => known.wallet === state.daemon.walletName && known.finished) || undefined;
  }
};

/** Without an answer, a wallet that exists counts as created: the user must not believe that its seed is worthless. */
const create =
  (request: () => Promise<unknown>): Command =>
  async (_dispatch, getState, session) => {
    const state = getState();
    await session.until(runChange(session, request, () => findCreated(state)));
  };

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
        const loader = requireLoader(getState());
        await dispatch(create(() => wallet.createWallet(loader, publicPassphrase, privatePassphrase, seed)));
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
        const loader = requireLoader(getState());
        await dispatch(create(() => wallet.createWatchingOnlyWallet(loader, extendedPubKey, publicPassphrase)));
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
