/**
 * Leaves the open wallet so that nothing of it is there for the next one.
 *
 * The end of its session comes first: its timers, its streams and the commands under way end with it. Then everything
 * that runs outside the page for this wallet is stopped, its daemon in any case. The next wallet opens only after that
 * (`leavingOf`), since the last steps would stop its daemon too.
 */
import { wallet } from "#app/bridge.ts";
import { isTestNet, network } from "#app/selectors/index.ts";
import { type Command, ofApplication, push, type Session } from "#app/store/index.ts";
import { stopAccountMixer } from "./AccountMixerActions.ts";
import { stopDex } from "./DexActions.ts";
import { leaveExchange } from "./exchangeLogout.ts";
import { stopZerira } from "./LNActions.ts";
import { setSelectedWallet } from "./walletLoader.ts";

/** The work of leaving a wallet that is under way, by the application's session. */
const leavings = new WeakMap<Session, Promise<void>>();

export const leavingOf = (application: Session): Promise<void> | undefined => leavings.get(application);

/** Does what leaves a wallet, one after the other. */
const inTurn = (work: Command): Command => {
  const ownWork = ofApplication(work);
  return ofApplication(async (dispatch, _getState, application) => {
    const before = leavingOf(application);
    const leaving = (async () => {
      if (before) await before;
      await dispatch(ownWork);
    })();
    const over = leaving
      .catch(() => {})
      .finally(() => {
        if (leavingOf(application) === over) leavings.delete(application);
      });
    leavings.set(application, over);
    await leaving;
  });
};

/** Ends the session and stops what runs for the wallet. Its state can still be read afterwards. */
const leave: Command = ofApplication(async (dispatch, getState) => {
  const { loader } = getState().walletLoader;
  const isOpen = getState().grpc.walletService !== undefined;
  let failure: { error: unknown } | undefined;
  dispatch({ type: "SESSION_ENDED" });
  try {
    dispatch(setSelectedWallet(null));
    dispatch(stopDex());
    await dispatch(stopZerira());
    await dispatch(stopAccountMixer(true));
    if (loader && isOpen) await wallet.closeWallet(loader);
  } catch (error) {
    failure = { error };
  }
  const isStopped = await wallet.stopWallet();
  if (failure) throw failure.error;
  if (!isStopped) throw new Error("Error stopping tavwallet");
});

const finalCloseWallet = inTurn(async (dispatch, getState) => {
  dispatch({ type: "CLOSEWALLET_ATTEMPT" });
  try {
    await dispatch(leave);
  } catch (error) {
    dispatch({ type: "CLOSEWALLET_FAILED", error });
    dispatch(push("/error"));
    return;
  }
  const { trezor, ledger } = getState();
  dispatch({ type: "CLOSEWALLET_SUCCESS" });
  if (trezor.device) dispatch({ type: "TRZ_WALLET_CLOSED" });
  if (ledger.device) dispatch({ type: "LDG_WALLET_CLOSED" });
  dispatch(push("/getstarted/initial"));
});

/** Closes the wallet and returns to the start screens, unless the exchange client has active orders. Never fails. */
export const closeWalletRequest = (): Command =>
  ofApplication((dispatch, _getState, application) =>
    application.once("closeWallet", async () => {
      if (await dispatch(leaveExchange())) await dispatch(finalCloseWallet);
    }),
  );

/** Leaves a wallet that did not get as far as to be open, and stays on the page. Never fails. */
export const stopUnfinishedWallet = (): Command =>
  inTurn(async (dispatch) => {
    try {
      await dispatch(leave);
      dispatch({ type: "CLOSEWALLET_SUCCESS" });
    } catch (error) {
      dispatch({ type: "STOP_UNFINISHED_WALLET_FAILED", error });
    }
  });

/** Gives a wallet's creation up. Its directory goes too, but never one with a database: that is somebody's wallet. */
export const cancelCreateWallet = (): Command =>
  inTurn(async (dispatch, getState) => {
    const { walletName } = getState().daemon;
    try {
      await dispatch(leave);
      const wallets = await wallet.getAvailableWallets(network(getState()));
      const unfinished = wallets.find((entry) => entry.wallet === walletName && !entry.finished);
      if (unfinished) await wallet.removeWallet(unfinished.wallet, isTestNet(getState()));
      dispatch({ type: "CLOSEWALLET_SUCCESS" });
      dispatch({ type: "CREATEWALLET_GOBACK" });
    } catch (error) {
      dispatch({ type: "WALLETREMOVED_FAILED", error });
    }
  });
