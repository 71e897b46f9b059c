/**
 * Closes the open wallet so that nothing of it remains for the next one.
 *
 * Once nothing holds the wallet open, its session ends, and with it the wallet's timers, streams and running commands.
 * Then everything that runs outside the page for this wallet is stopped, in any case its daemon. Opening or closing
 * another wallet waits for that, since the last steps would stop the next daemon too.
 */

import { wallet } from "#app/bridge.ts";
import type { ClientKey } from "#app/constants/records.ts";
import { hasReason } from "#app/helpers/errors.ts";
import { isTestNet } from "#app/selectors/index.ts";
import { type Command, ofApplication, push } from "#app/store/index.ts";
import { logError } from "../core/errorLog.ts";
import { changeWallet } from "../core/walletChanges.ts";
import { stopDex } from "../exchange/exchangeClient.ts";
import { logoutExchange } from "../exchange/exchangeLogout.ts";
import { stopZerira } from "../lightning/lightningNode.ts";
import { stopAccountMixer } from "../privacy/accountMixer.ts";
import { setSelectedWallet } from "./walletLoader.ts";

/** How long to wait for the daemon to close the wallet; after that it is stopped anyway. */
const CLOSE_TIMEOUT_MS = 20_000;

/** A wallet whose daemon has exited is already closed. */
const closeOpenWallet = (loader: ClientKey): Promise<void> =>
  wallet.closeWallet(loader).catch((error) => {
    if (!hasReason(error, "DAEMON_GONE")) throw error;
  });

/** Stops everything of the open wallet, then calls `next` before another wallet can open. */
const leave = (next: () => unknown = () => {}): Command =>
  ofApplication((dispatch) =>
    dispatch(
      changeWallet(async () => {
        await dispatch(stopAll);
        await next();
      }),
    ),
  );

const stopAll: Command = ofApplication(async (dispatch, getState, application) => {
  const { loader } = getState().walletLoader;
  const isOpen = getState().grpc.walletService !== undefined;
  const failures: unknown[] = [];
  dispatch({ type: "CLOSEWALLET_ATTEMPT" });
  dispatch({ type: "SESSION_ENDED" });
  const leaveDaemon = async () => {
    await dispatch(stopZerira());
    await dispatch(stopAccountMixer(true));
    if (loader && isOpen) await closeOpenWallet(loader);
    return true;
  };
  try {
    dispatch(setSelectedWallet(null));
    dispatch(stopDex());
    const isAnswered = await Promise.race([leaveDaemon(), application.pause(CLOSE_TIMEOUT_MS)]);
    if (!isAnswered) wallet.log("error", "the wallet daemon doesn't answer: it is stopped without closing its wallet");
  } catch (error) {
    failures.push(error);
  }
  try {
    if (!(await wallet.stopWallet())) throw new Error("Error stopping tavwallet");
  } catch (error) {
    failures.push(error);
  }
  if (failures.length > 0) {
    const [error] = failures;
    dispatch({ type: "CLOSEWALLET_FAILED", error });
    throw error;
  }
  dispatch({ type: "CLOSEWALLET_SUCCESS" });
});

/** Closes the wallet and returns to the start screens, unless the exchange client has active orders. Never fails. */
export const closeWalletRequest = (): Command =>
  ofApplication((dispatch, _getState, application) =>
    application.once("closeWallet", async () => {
      if (await dispatch(logoutExchange())) await dispatch(finalCloseWallet());
    }),
  );

/** The pages that can stay while the wallet closes. */
const needsNoWallet = /^\/($|getstarted|error|shutdown|closing|invalidRPCVersion)/;

type Closing = {
  /** Called after the closing, before the start screens are shown. */
  next?: () => unknown;
  /** What the user sees meanwhile. */
  page?: "/closing" | "/closing/restart";
};

/** Closes the wallet without asking the exchange. */
export const finalCloseWallet = ({ next, page = "/closing" }: Closing = {}): Command =>
  ofApplication((dispatch, getState, application) =>
    application.once("finalCloseWallet", async () => {
      // the page of the shutdown stays until the window closes
      const show = (path: string) => getState().daemon.shutdownRequested || dispatch(push(path));
      if (!needsNoWallet.test(getState().router.location.pathname)) show(page);
      try {
        await dispatch(leave(next));
      } catch (error) {
        logError("The wallet could not be closed", error);
        show("/error");
        return;
      }
      const { trezor, ledger } = getState();
      if (trezor.device) dispatch({ type: "TRZ_WALLET_CLOSED" });
      if (ledger.device) dispatch({ type: "LDG_WALLET_CLOSED" });
      show("/getstarted/initial");
    }),
  );

/** Closes a wallet that has not finished opening, and leaves the pages that need one. Never throws. */
export const stopUnfinishedWallet = (): Command =>
  ofApplication(async (dispatch, getState) => {
    try {
      await dispatch(leave());
    } catch (error) {
      dispatch({ type: "STOP_UNFINISHED_WALLET_FAILED", error });
    }
    // A daemon that exits before the wallet is set up shows the wallet's error page, from which no link leads back.
    if (!needsNoWallet.test(getState().router.location.pathname)) dispatch(push("/getstarted/initial"));
  });

/** Cancels the creation of a wallet. Deletes its directory too, unless it contains a database or other data. */
export const cancelCreateWallet = (): Command =>
  ofApplication(async (dispatch, getState) => {
    const { walletName } = getState().daemon;
    const removeUnfinished = () => walletName && wallet.removeUnfinishedWallet(walletName, isTestNet(getState()));
    try {
      await dispatch(leave(removeUnfinished));
      dispatch({ type: "CREATEWALLET_GOBACK" });
    } catch (error) {
      dispatch({ type: "WALLETREMOVED_FAILED", error });
    }
  });
