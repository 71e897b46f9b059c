/** The application's start and exit: listens for the daemons' messages, and has everything stopped. */

import { wallet } from "#app/bridge.ts";
import { errorText } from "#app/helpers/errors.ts";
import { getJSON } from "#app/helpers/httpJson.ts";
import { releases } from "#app/helpers/serviceAnswers.ts";
import { getWalletName, isTestNet } from "#app/selectors/index.ts";
import { type Command, ofApplication, push, type State, type Step } from "#app/store/index.ts";
import { runInBackground } from "../core/backgroundWork.ts";
import { changeWallet } from "../core/walletChanges.ts";
import { logoutExchange } from "../exchange/exchangeLogout.ts";
import { semverCompatible } from "../wallet/walletVersion.ts";

export const quelmontInit = (): Step => (dispatch) => {
  dispatch(registerForErrors());
  void dispatch(checkQuelmontVersion());
};

/** Whether a wallet is shown, or loaded and about to be shown. */
const showsWallet = ({ router, grpc }: State): boolean => {
  const { pathname } = router.location;
  return pathname.startsWith("/getstarted")
    ? grpc.balances.length > 0
    : !/^\/(error|closing|shutdown)\b/.test(pathname);
};

export const registerForErrors = (): Step =>
  ofApplication((dispatch, getState) => {
    wallet.onErrorReceived((_event, isFullNode, reason) => {
      const error = errorText(reason);
      dispatch(isFullNode ? { type: "DAEMON_ERROR", error } : { type: "WALLET_ERROR", error });
      // without its daemon, the wallet's page would keep showing outdated data
      if (!isFullNode && showsWallet(getState())) dispatch(push("/walletError"));
    });
    wallet.onWarningReceived((_event, isFullNode, warning) => {
      dispatch(isFullNode ? { type: "DAEMON_WARNING", warning } : { type: "WALLET_WARNING", warning });
    });
  });

/** Looks for a newer release: the first in the list is the newest. Sends no request unless the user allowed it. */
export const checkQuelmontVersion = (): Command =>
  ofApplication(async (dispatch, getState) => {
    try {
      const { data } = await getJSON(wallet.getServiceEndpoints().RELEASES_URL, releases);
      const msg = data[0].tag_name;
      const isUpToDate = semverCompatible(msg.slice(1), getState().daemon.appVersion);
      if (isUpToDate) wallet.log("info", "Quelmont version up to date.");
      else dispatch({ type: "QUELMONT_VERSION", msg });
    } catch (error) {
      console.error("Unable to check latest quelmont release version.", error);
    }
  });

/** Closes the application, unless the exchange client has active orders. */
export const shutdownApp = (): Command =>
  ofApplication(async (dispatch) => {
    if (await dispatch(logoutExchange())) dispatch(finalShutdown());
  });

/** Shows the shutdown page, on which the main process stops the daemons. Work that can't be interrupted ends first. */
export const finalShutdown = (): Step =>
  ofApplication((dispatch, getState) => {
    const { currentBlockHeight } = getState().grpc;
    try {
      if (currentBlockHeight) wallet.setLastHeight(currentBlockHeight);
    } catch (error) {
      // a full disk must not keep the application open
      wallet.log("error", `Error storing the last height: ${error}`);
    }
    dispatch({ type: "SHUTDOWN_REQUESTED" });
    wallet.onDaemonStopped(() => dispatch({ type: "DAEMONSTOPPED" }));
    runInBackground(dispatch(changeWallet(async () => dispatch({ type: "SESSION_ENDED" }))));
    dispatch(push("/shutdown"));
  });

export const cleanShutdown = (): Command<true> => changeWallet(() => wallet.cleanShutdown());

export const getVavaLastLineLogs = (): Command<string> => ofApplication(() => wallet.getVavaLastLogLine());
/** Reads the last line of the wallet daemon's log. */
export const getVaviduridLogs = (): Command<string> => ofApplication(() => wallet.getVaviduridLastLogLine());
export const getPrivacyLogs = (): Command<string> => ofApplication(() => wallet.getPrivacyLogs());
export const getDexLogs = (): Command<string | null> => (_dispatch, getState) =>
  wallet.getDexLogs(wallet.getWalletPath(isTestNet(getState()), getWalletName(getState()) ?? ""));
