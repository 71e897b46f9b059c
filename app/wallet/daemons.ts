/** Start, question and stop of the daemons, the wallet directories and the logs: wrappers of the main process's work. */
import type { DaemonRpcCredentials } from "#app/constants/channels.ts";
import { closeClients } from "#app/middleware/grpcClient.ts";
import { WALLET_DAEMON } from "#app/middleware/walletDaemon.ts";
import type { CallLog } from "./callLog.ts";
import type { MainProcess } from "./mainProcess.ts";
import type { DaemonControlCalls } from "./surface.ts";

/** An answer that stands for a failure becomes one; the page shows the text as it is. */
const orFail = <Answer>(answer: Answer, hasFailed: boolean, text: string): NonNullable<Answer> => {
  if (hasFailed) throw text;
  return answer as NonNullable<Answer>;
};

const asInteger = (value: number | string) => (typeof value === "string" ? Number.parseInt(value.trim(), 10) : value);

/** A node given without a port listens on its network's own; the wallet's sync reads the credentials back from there. */
const withPort = (rpcCreds: DaemonRpcCredentials, testnet?: boolean): DaemonRpcCredentials => ({
  ...rpcCreds,
  rpc_port: rpcCreds.rpc_port || (testnet ? "19109" : "9109"),
});

export const daemonCalls = (
  { request, invoke }: MainProcess,
  { withLog, withLogNoArgs, withLogNoResponseData, withLogNoData }: CallLog,
): DaemonControlCalls => {
  /** The process whose clients are open. */
  let walletPid: number | undefined;

  return {
    startDaemon: withLogNoData(async (params, testnet) => {
      const node = params?.rpcCreds ? { rpcCreds: withPort(params.rpcCreds, testnet) } : params;
      return invoke("start-daemon", node, testnet);
    }, "Start Daemon"),
    connectDaemon: withLogNoArgs(async (params) => {
      const node = params?.rpcCreds ? { ...params, rpcCreds: withPort(params.rpcCreds, params.testnet) } : params;
      try {
        return await invoke("connect-daemon", node);
      } catch (error) {
        throw { connected: false, error: error instanceof Error ? error.message : String(error) };
      }
    }, "Connect Daemon"),
    getDaemonInfo: withLog(async (params) => {
      const info = await invoke("daemon-getinfo", params);
      return { isTestnet: info ? info.testnet : null };
    }, "Get Daemon network info"),
    getBlockCount: withLog(async () => {
      const { blockCount, syncHeight } = await invoke("check-daemon");
      return { blockCount: asInteger(blockCount), syncHeight: asInteger(syncHeight) };
    }, "Get Block Count"),
    deleteDaemonData: withLog(
      async (appdata, testnet) => request("delete-daemon", appdata, testnet),
      "Delete Daemon Data",
    ),
    stopDaemon: withLog(async () => request("stop-daemon"), "Stop Daemon"),
    startWallet: withLogNoArgs(async (...args) => {
      const started = await invoke("start-wallet", ...args);
      if (started.pid !== walletPid) closeClients(WALLET_DAEMON);
      walletPid = started.pid;
      return started;
    }, "Start Wallet"),
    stopWallet: withLog(async () => {
      const isStopped = request("stop-wallet");
      if (isStopped) closeClients(WALLET_DAEMON);
      return isStopped;
    }, "Stop Wallet"),
    createNewWallet: withLog(async (walletName, testnet) => {
      const isCreated = request("create-wallet", walletName, testnet);
      return orFail(isCreated, !isCreated, "Error creating wallet") as true;
    }, "Create Wallet"),
    removeWallet: withLog(async (walletName, testnet) => {
      const isRemoved = request("remove-wallet", walletName, testnet);
      return orFail(isRemoved, !isRemoved, "Error removing wallet") as true;
    }, "Remove Wallet"),
    getAvailableWallets: withLogNoResponseData(async (network) => {
      const wallets = request("get-available-wallets", network);
      return orFail(wallets, !wallets, "Error getting available wallets logs");
    }, "Get Available Wallets"),
    getPreviousWallet: withLogNoResponseData(async () => request("get-previous-wallet"), "Get Previous Wallet"),
    setPreviousWallet: withLog(async (wallet) => request("set-previous-wallet", wallet), "Set Previous Wallet"),
    getIsWatchingOnly: withLog(async () => request("get-is-watching-only"), "Get Watching Only"),
    setIsWatchingOnly: withLog(async (isWatchingOnly) => {
      const isSet = request("set-is-watching-only", isWatchingOnly);
      return orFail(isSet, !isSet, "Error opening wallet");
    }, "Set Watching Only"),
    getHeightSynced: () => request("get-height-synced"),
    setHeightSynced: withLog(async () => {
      orFail(undefined, !request("set-height-synced", true), "Error set height saved");
    }, "set height is synced"),
    getVaviduridGrpcKeyCert: () => request("get-tavwallet-grpc-cert-key"),
    allowExternalRequest: withLog(async (kind) => request("allow-external-request", kind), "Allow External Request"),
    reloadAllowedExternalRequests: withLog(
      async () => request("reload-allowed-external-request"),
      "Reload allowed external request",
    ),
    cleanShutdown: async () => {
      const isDown = await invoke("clean-shutdown");
      return orFail(isDown, !isDown, "Error shutting down app");
    },
    getVavaLogs: async () => logs(request("get-tavd-logs"), "tavd"),
    getVaviduridLogs: async () => logs(request("get-tavwallet-logs"), "tavwallet"),
    getZeriraLogs: async () => logs(request("get-tavlnd-logs"), "tavlnd"),
    getQuelmontLogs: async () => logs(request("get-quelmont-logs"), "quelmont"),
    getDexLogs: async (walletPath) => request("get-dex-logs", walletPath),
    getVavaLastLogLine: async () => request("get-last-log-line-vava"),
    getVaviduridLastLogLine: async () => request("get-last-log-line-vavidurid"),
    getZeriraLastLogLine: async () => request("get-last-log-line-zerira"),
    getPrivacyLogs: async () => request("get-privacy-logs"),
    cleanPrivacyLogs: async () => request("clean-privacy-logs"),
  };
};

/** An empty buffer is an answer; the empty text is not, since the log file never is empty. */
const logs = <Output extends Uint8Array | string>(output: Output | null, program: string): Output =>
  orFail(output, !output, `Error getting ${program} logs`) as Output;
