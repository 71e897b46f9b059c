/**
 * The full node from its start to the moment a wallet may use it: started or external, connected, synchronised, and on
 * the network that the user chose. The start-up state machine runs these steps in order.
 */

import { wallet } from "#app/bridge.ts";
import type { DaemonRpcCredentials } from "#app/constants/config.ts";
import { CONNECTION_DROPPED, DIFF_CONNECTION_ERROR } from "#app/constants/messages.ts";
import { hasReason } from "#app/helpers/errors.ts";
import { isTestNet } from "#app/selectors/index.ts";
import { type Command, type GetState, ofApplication, push, runRequest, type Step } from "#app/store/index.ts";
import { shutdownApp } from "../application/applicationLife.ts";
import { runInBackground } from "../core/backgroundWork.ts";
import { logError } from "../core/errorLog.ts";

export const TIME_TO_TIMEOUT = 15_000;
const TIMEOUT_EXCEED = "timeout exceed";
const RETRY_DELAY = 3000;
const POLL_DELAY = 1000;

/** Thrown to those who wait for a node that was closed, for example because the user gave up. This is no fault. */
export class NodeClosed extends Error {
  constructor() {
    super("the full node was closed");
    this.name = "NodeClosed";
  }
}

/** Returns a function that throws `NodeClosed` once the current node was closed. */
const checkingNode = (getState: GetState) => {
  const { nodeClosings } = getState().daemon;
  return () => {
    if (getState().daemon.nodeClosings !== nodeClosings) throw new NodeClosed();
  };
};

export type StartedDaemon = { appdata?: string; credentials?: DaemonRpcCredentials };

/** Returns nothing when the node runs already. */
export const startDaemon = ({ appdata }: { appdata?: string } = {}): Command<StartedDaemon | undefined> =>
  ofApplication((dispatch, getState, application) => {
    const known = getState().daemon;
    return application.once(`startDaemon ${known.nodeClosings}`, async () => {
      const checkNode = checkingNode(getState);
      dispatch({ type: "DAEMONSTART_ATTEMPT" });
      if (known.daemonStarted) {
        const { credentials, appdata, daemonRemote } = known;
        dispatch({ type: "DAEMONSTART_SUCCESS", credentials, appdata, daemonRemote });
        return undefined;
      }
      try {
        const launched = await wallet.startDaemon({ appdata }, isTestNet(getState()));
        checkNode();
        const started: StartedDaemon = {};
        if (launched) {
          const { rpc_user, rpc_pass, rpc_cert, rpc_host, rpc_port } = launched;
          started.credentials = { rpc_user, rpc_pass, rpc_cert, rpc_host, rpc_port };
          if ("vavaAppdata" in launched) started.appdata = launched.vavaAppdata;
        }
        dispatch({ type: "DAEMONSTART_SUCCESS", ...started });
        return started;
      } catch (error) {
        checkNode();
        dispatch({ type: "DAEMONSTART_FAILURE", err: error });
        throw error;
      }
    });
  });

/**
 * Connects to the node with these credentials, or else to the one that was started. While a node reports work of its
 * own, such as a database upgrade, the connection is retried.
 */
export const connectDaemon = (rpcCreds?: DaemonRpcCredentials, isRemote = false): Command<unknown> =>
  ofApplication(async (dispatch, getState, application) => {
    dispatch({ type: "CONNECTDAEMON_ATTEMPT" });
    const checkNode = checkingNode(getState);
    const start = Date.now();
    for (;;) {
      checkNode();
      const { daemonConnected, credentials, daemonError, daemonWarning, timeStart } = getState().daemon;
      if (daemonConnected) return { connected: true };
      if (daemonError) throw daemonError;
      if (!daemonWarning && !timeStart && Date.now() - start >= TIME_TO_TIMEOUT) {
        dispatch({ type: "CONNECTDAEMON_FAILURE", daemonTimeout: true, error: TIMEOUT_EXCEED });
        throw TIMEOUT_EXCEED;
      }
      try {
        const answer = await wallet.connectDaemon({
          rpcCreds: rpcCreds ?? credentials,
          testnet: isTestNet(getState()),
        });
        dispatch({ type: "CONNECTDAEMON_SUCCESS", daemonRemote: isRemote });
        return answer;
      } catch (failure) {
        checkNode();
        const error = (failure as { error?: unknown }).error ?? failure;
        // another connection has replaced this one, so no error is shown
        if (error === CONNECTION_DROPPED) throw failure;
        if (!daemonWarning) {
          dispatch({ type: "CONNECTDAEMON_FAILURE", error });
          throw failure;
        }
        await application.pause(RETRY_DELAY);
      }
    }
  });

/** Resolves once the node is synchronised with the network, however long that takes. */
export const syncDaemon = (): Command =>
  ofApplication(async (dispatch, getState, application) => {
    dispatch({ type: "SYNC_DAEMON_ATTEMPT" });
    const checkNode = checkingNode(getState);
    while (!getState().daemon.daemonSynced) {
      try {
        const answer = await wallet.getBlockCount();
        checkNode();
        dispatch(followNode(answer));
      } catch (error) {
        checkNode();
        dispatch({ type: "SYNC_DAEMON_FAILED", error });
        throw error;
      }
      if (!getState().daemon.daemonSynced) await application.pause(POLL_DELAY);
      checkNode();
    }
  });

/**
 * Reports that the node is synchronised, or else the remaining time, estimated from the pace since the first answer.
 */
const followNode =
  ({ blockCount, syncHeight }: { blockCount?: number; syncHeight?: number }): Step =>
  (dispatch, getState) => {
    if (!blockCount || !syncHeight) return;
    if (blockCount >= syncHeight) {
      dispatch({ type: "DAEMONSYNCED", blockCount, syncHeight });
      // after a reload, the page need not wait for the node again
      runInBackground(wallet.setHeightSynced());
      dispatch({ type: "DAEMONSYNCED", currentBlockHeight: blockCount });
      return;
    }
    const { blockStart, timeStart } = getState().daemon;
    const progress = { currentBlockCount: blockCount, syncHeight };
    if (!blockStart || !timeStart) {
      dispatch({ type: "DAEMONSYNCING_START", ...progress, timeStart: Date.now(), blockStart: blockCount });
      return;
    }
    const blocksDone = blockCount - blockStart;
    if (blocksDone === 0) return;
    const secondsPerBlock = (Date.now() - timeStart) / 1000 / blocksDone;
    const timeLeftEstimate = Math.round((syncHeight - blockCount) * secondsPerBlock);
    dispatch({ type: "DAEMONSYNCING_PROGRESS", ...progress, timeLeftEstimate });
  };

/** Throws when the node runs on the other network. A node that does not report its network is accepted. */
export const checkNetworkMatch = (): Command =>
  ofApplication(async (dispatch, getState) => {
    await runRequest(dispatch, "CHECK_NETWORKMATCH", async () => {
      const { isTestnet } = await wallet.getDaemonInfo();
      if (isTestnet !== null && isTestnet !== isTestNet(getState())) {
        throw DIFF_CONNECTION_ERROR;
      }
      return {};
    });
  });

/** Stops a local node or leaves a remote one, whether it has answered yet or not. */
export const closeDaemonRequest = (): Command =>
  ofApplication(async (dispatch) => {
    dispatch({ type: "CLOSEDAEMON_ATTEMPT" });
    try {
      await wallet.dropVava();
      if (!(await wallet.stopDaemon())) throw new Error("Error stopping tavd");
      dispatch({ type: "CLOSEDAEMON_SUCCESS" });
    } catch (error) {
      dispatch({ type: "CLOSEDAEMON_FAILED", error });
      dispatch(push("/error"));
    }
  });

/** Forgets a node that has exited or can't be reached any more, so that the next start looks for one again. */
export const forgetLostNode = (): Command<boolean> =>
  ofApplication(async (dispatch) => {
    try {
      await wallet.getBlockCount();
      return false;
    } catch (error) {
      logError("The full node can't be reached", error);
      await dispatch(closeDaemonRequest());
      return true;
    }
  });

/**
 * Deletes the node's chain data, once the user has confirmed it, then closes the application: the next start downloads them
 * again.
 */
export const deleteDaemonData = (): Command =>
  ofApplication(async (dispatch, getState) => {
    dispatch({ type: "DELETE_VAVA_ATTEMPT" });
    try {
      const isDeleted = await wallet.deleteDaemonData(getState().daemon.appdata, isTestNet(getState()));
      if (!isDeleted) throw new Error("Error deleting tavd data");
    } catch (error) {
      if (hasReason(error, "DECLINED")) return;
      dispatch({ type: "DELETE_VAVA_FAILED", error });
      return;
    }
    dispatch({ type: "DELETE_VAVA_SUCCESS" });
    await dispatch(shutdownApp());
  });

export const backToCredentials = (): Step => (dispatch) => {
  dispatch(push("/getstarted"));
};
