/**
 * The entry actions of `getStartedMachine`: each runs its command and sends the result as an event. The page that runs
 * the state machine provides them:
 *
 *     getStartedMachine.provide({ actions: startSteps(dispatch, page) })
 *
 * A wallet that failed to start or to synchronise is left first: its session ends and its daemon is stopped. Then the
 * chart shows the list with the error. Nothing is tried again by itself.
 */
import * as daemon from "#app/actions/DaemonActions.ts";
import * as loader from "#app/actions/WalletLoaderActions.ts";
import { wallet } from "#app/bridge.ts";
import type { SelectedWallet } from "#app/constants/channels.ts";
import { setDaemonRemoteCredentials, WALLET_CREATED_AS_NEW } from "#app/constants/config.ts";
import { TESTNET } from "#app/constants/quelmont.ts";
import { hasReason, plainMessage } from "#app/helpers/errors.ts";
import { T } from "#app/i18n/T.tsx";
import * as selectors from "#app/selectors/index.ts";
import { type Dispatch, push, type State, WalletClosed } from "#app/store/index.ts";
import type { GetStartedContext, GetStartedEvent } from "./getStartedMachine.ts";

/** The functions of the page that the steps need. */
export type StartPage = {
  showNavLinks: () => void;
};

type Entered = {
  context: GetStartedContext;
  /** the event that entered the state */
  event: GetStartedEvent;
  self: { send: (event: GetStartedEvent) => void; getSnapshot: () => { status: string } };
};

const ERROR_PAGE_DELAY = 500;

const P_521_ERROR = (
  <T
    id="getStarted.P_521_error"
    m="Connection error. Probably you got this error because Quelmont no longer supports the P-521 curve. To fix it, you need to remove the rpc.cert and rpc.key and restart tavd with the --tlscurve=P-256 param to allow it to generate a cert and key with that supported curve."
  />
);

/** Sends a step's result to the state machine, unless the page has been left. */
const step =
  (work: (entered: Entered) => Promise<GetStartedEvent | undefined>) =>
  (entered: Entered): void => {
    const answer = (event?: GetStartedEvent) => {
      if (event && entered.self.getSnapshot().status === "active") entered.self.send(event);
    };
    work(entered).then(answer, (error) => {
      // whoever closed the wallet or the node sends the event
      if (!(error instanceof WalletClosed || error instanceof daemon.NodeClosed)) throw error;
    });
  };

const needsNoPassphrase = ({ value }: SelectedWallet, passPhrase?: string) =>
  Boolean(passPhrase || value.isWatchingOnly || value.isTrezor || value.isLedger);

const isBeingCreated = ({ network, finished, value }: SelectedWallet) =>
  !finished && wallet.getWalletCfg(network === TESTNET, value.wallet).get(WALLET_CREATED_AS_NEW, null) !== null;

export const startSteps = (dispatch: Dispatch, page: StartPage) => {
  const read = <T,>(selector: (state: State) => T): T => dispatch((_dispatch, getState) => selector(getState()));

  const leaveWallet = async (error: unknown) => {
    if (error instanceof WalletClosed) throw error;
    await dispatch(loader.stopUnfinishedWallet());
    return plainMessage(error);
  };

  return {
    isAtPreStart: step(async ({ context: { error } }) => {
      const {
        rpcPresent,
        rpcUser = "",
        rpcPass = "",
        rpcCert = "",
        rpcHost = "",
        rpcPort = "",
      } = wallet.getCLIOptions();
      // a node from the command line is used in this run, whatever the settings say
      const isSPV = !rpcPresent && read(selectors.isSPV);
      const modes = { isSPV, isAdvancedDaemon: read(selectors.isAdvancedDaemon) };
      if (modes.isSPV || read(selectors.getDaemonSynced)) {
        const selectedWallet = dispatch(loader.getSelectedWallet()) ?? undefined;
        // The page was reloaded while it created this wallet. Its daemon may still use the first seed, so the user must not
        // get another one before the daemon has exited: then the wallet either exists or has no seed yet.
        if (selectedWallet && isBeingCreated(selectedWallet)) await dispatch(loader.stopUnfinishedWallet());
        return { type: selectedWallet ? "SUBMIT_CHOOSE_WALLET" : "CHOOSE_WALLET", selectedWallet, ...modes };
      }
      if (rpcPresent) {
        const remoteCredentials = setDaemonRemoteCredentials(rpcUser, rpcPass, rpcCert, rpcHost, rpcPort);
        return { type: "START_CLI_REMOTE_DAEMON", remoteCredentials };
      }
      return { type: modes.isAdvancedDaemon ? "START_ADVANCED_DAEMON" : "START_REGULAR_DAEMON", error, ...modes };
    }),
    isAtStartSPV: step(async () => ({ type: "CONTINUE" })),

    isAtStartingDaemon: step(async ({ event }) => {
      try {
        const started = await dispatch(daemon.startDaemon({ appdata: "appdata" in event ? event.appdata : undefined }));
        return { type: "CONNECT_DAEMON", payload: { started, ...started } };
      } catch (error) {
        if (error instanceof daemon.NodeClosed) throw error;
        return { type: "ERROR_STARTING_DAEMON", payload: { error } };
      }
    }),
    isAtStoppingDaemon: step(async () => {
      await dispatch(daemon.closeDaemonRequest());
      return { type: "START_ADVANCED_DAEMON" };
    }),
    isAtConnectingDaemon: step(async ({ event }) => {
      const remoteCredentials = "remoteCredentials" in event ? event.remoteCredentials : undefined;
      try {
        await dispatch(daemon.connectDaemon(remoteCredentials, Boolean(remoteCredentials)));
        return { type: "SYNC_DAEMON" };
      } catch (error) {
        if (error instanceof daemon.NodeClosed) throw error;
        return {
          type: "ERROR_CONNECTING_DAEMON",
          payload: { error: hasReason(error, "TLS_HANDSHAKE") ? P_521_ERROR : error },
        };
      }
    }),
    isAtSyncingDaemon: step(async () => {
      try {
        await dispatch(daemon.syncDaemon());
        return { type: "CHECK_NETWORK_MATCH" };
      } catch (error) {
        if (error instanceof daemon.NodeClosed) throw error;
        return { type: "ERROR_SYNCING_DAEMON", payload: { error } };
      }
    }),
    isAtCheckNetworkMatch: step(async () => {
      try {
        await dispatch(daemon.checkNetworkMatch());
        return { type: "CHOOSE_WALLET" };
      } catch (error) {
        // otherwise no other node could be started, and a reloaded page would use this one
        await dispatch(daemon.closeDaemonRequest());
        return { type: "ERROR_NETWORK_DAEMON", payload: { error } };
      }
    }),
    isAtDaemonError: step(async ({ context, event, self }) => {
      const error = "payload" in event && event.payload && "error" in event.payload ? event.payload.error : undefined;
      if (!error) return undefined;
      if (context.isAdvancedDaemon) return { type: "START_ADVANCED_DAEMON", payload: { error } };
      await new Promise((resolve) => setTimeout(resolve, ERROR_PAGE_DELAY));
      if (self.getSnapshot().status === "active") dispatch(push("/error"));
      return undefined;
    }),

    isAtChoosingWallet: step(async () => {
      page.showNavLinks();
      try {
        const { availableWallets } = await dispatch(daemon.getAvailableWallets());
        await dispatch(daemon.checkDisplayWalletGradients(availableWallets));
        return { type: "WALLETS_LISTED" };
      } catch (error) {
        return { type: "AVAILABLE_WALLET_ERROR", error };
      }
    }),
    isAtStartWallet: step(async ({ context: { selectedWallet, passPhrase } }) => {
      if (!selectedWallet) return { type: "ERROR", error: "No wallet is selected" };
      const opened = (isDiscovered: boolean): GetStartedEvent => {
        const isReady = isDiscovered || needsNoPassphrase(selectedWallet, passPhrase);
        return { type: isReady ? "SYNC_RPC" : "WALLET_DISCOVERACCOUNTS_PASS" };
      };
      // a reloaded page continues with the open wallet, whatever steps are missing
      dispatch(loader.setSelectedWallet(selectedWallet));
      try {
        return opened(await dispatch(daemon.startWallet(selectedWallet)));
      } catch (error) {
        if (error === loader.OPENWALLET_INPUTPRIVPASS) return opened(false);
        if (error === loader.OPENWALLET_INPUT) return { type: "WALLET_PUBPASS_INPUT" };
        if (!selectedWallet.finished && hasReason(error, "NO_WALLET_DATABASE")) {
          if (selectedWallet.value.isWatchingOnly) {
            await leaveWallet(error);
            return { type: "COMPLETE_WATCHING_WALLET" };
          }
          return { type: "SHOW_CREATE_WALLET", isNew: (error as loader.OpenFailure).walletCreatedAsNew };
        }
        return { type: "ERROR", error: await leaveWallet(error) };
      }
    }),
    isSyncingRPC: step(async ({ context: { isSPV, isAdvancedDaemon, passPhrase } }) => {
      if (read(selectors.synced)) return { type: "WALLET_SYNCED" };
      try {
        await dispatch(isSPV ? loader.spvSyncAttempt(passPhrase) : loader.startRpcRequestFunc(passPhrase));
      } catch (error) {
        if (error === loader.OPENWALLET_INPUTPRIVPASS) return { type: "WALLET_DISCOVERACCOUNTS_PASS" };
        const isSynchronised = !isSPV && hasReason(error, "WALLET_SYNCED_ALREADY");
        if (!isSynchronised) {
          const isNodeLost = !isSPV && !(error instanceof WalletClosed) && (await dispatch(daemon.forgetLostNode()));
          const payload = { error: await leaveWallet(error) };
          // The list of wallets is shown only once the node was started again, and then without this error. A remote node
          // can't be started from here.
          const isRestarting = isNodeLost && !isAdvancedDaemon && !wallet.getCLIOptions().rpcPresent;
          if (isRestarting) dispatch({ type: "DAEMON_RESTARTED", error: payload.error });
          return { type: isNodeLost ? "NODE_LOST" : "ERROR_SYNCING_WALLET", payload };
        }
      }
      return { type: read(selectors.autoWalletLaunching) ? "SHOW_SETTING_UP_WALLET" : "WALLET_SYNCED" };
    }),
  };
};
