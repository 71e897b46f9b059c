/**
 * Starts, queries and stops the daemons, and manages wallet directories and logs: wrappers of the main process's
 * functions.
 */

import { readdirSync } from "node:fs";
import { getWalletPath } from "#app/config/paths.ts";
import type { DaemonRpcCredentials } from "#app/constants/channels.ts";
import { defaultNodePort } from "#app/constants/config.ts";
import { MAINNET, TESTNET } from "#app/constants/quelmont.ts";
import { errorMessage } from "#app/helpers/errors.ts";
import { closeClients } from "#app/middleware/grpcClient.ts";
import { WALLET_DAEMON } from "#app/middleware/walletDaemon.ts";
import type { CallLog } from "./callLog.ts";
import type { ChosenPaths } from "./chosenPaths.ts";
import type { Confirmations } from "./confirmation.ts";
import type { Credentials } from "./credentials.ts";
import type { MainProcess } from "./mainProcess.ts";
import type { DaemonControlCalls } from "./surface/daemons.ts";

/**
 * Throws when the answer is missing or false; the page shows the error's text unchanged. An empty buffer is a valid
 * answer.
 */
const demand = <Answer>(answer: Answer, text: string) => {
  // The text is thrown bare, without an Error around it. The test is for truthiness, so 0 or an
  // empty string is refused like null, while an empty array or object passes.
  if (!answer) throw text;
  return answer as Exclude<Answer, false | "" | null | undefined>;
};

/**
 * A number passes through as it is. Text is read up to its first character that is no digit: " 812
 * " and "812 blocks" both give 812, and text without leading digits gives NaN.
 */
const asInteger = (value: number | string) => (typeof value === "string" ? Number.parseInt(value.trim(), 10) : value);

/**
 * An answer of `request` is there at once, while one of `invoke` has to be awaited. `walletPid`
 * and `removals` belong to this one call: the methods of the returned object share them, and a
 * second call would count anew.
 */
export const daemonCalls = (
  { request, invoke }: MainProcess,
  { withLog, withLogNoArgs, withLogNoResponseData, withLogNoData }: CallLog,
  confirmations: Pick<Confirmations, "deleteChainData" | "removeWallet">,
  paths: ChosenPaths,
  { identity, nodePassword, exchangePassword }: Credentials,
): DaemonControlCalls => {
  /** The process id of the daemon to which the clients are connected. */
  let walletPid: number | undefined;
  /** How many wallets are being removed, from before the question until the end. */
  let removals = 0;

  /** Adds the network's default port if none is given: the daemon's address would be incomplete without it. */
  const complete = (rpcCreds: DaemonRpcCredentials, testnet?: boolean): DaemonRpcCredentials => ({
    ...rpcCreds,
    rpc_cert: paths.require("read", rpcCreds.rpc_cert),
    rpc_pass: nodePassword(rpcCreds).reveal(rpcCreds.rpc_pass),
    rpc_port: rpcCreds.rpc_port || defaultNodePort(testnet),
  });

  return {
    startDaemon: withLogNoData(async (params, testnet) => {
      // The node gets either credentials or a data directory: with `rpcCreds`, `appdata` is
      // dropped. Both branches throw for a path that the user did not choose, before anything is
      // started.
      const node = params.rpcCreds
        ? { rpcCreds: complete(params.rpcCreds, testnet) }
        : { appdata: paths.require("nodeData", params.appdata) };
      const started = await invoke("start-daemon", node, testnet);
      return started && { ...started, rpc_pass: nodePassword(started).hide(started.rpc_pass) };
    }, "Start Daemon"),
    connectDaemon: withLogNoArgs(async (params) => {
      // This is outside the `try`, so a refused certificate path reaches the page as its own error
      // and not as a failed connection. Without credentials the parameters are passed on
      // unchanged.
      const node = params.rpcCreds ? { ...params, rpcCreds: complete(params.rpcCreds, params.testnet) } : params;
      try {
        // Without `await`, the rejection would leave the function uncaught and the page would miss
        // `connected: false`.
        return await invoke("connect-daemon", node);
      } catch (error) {
        throw { connected: false, error: errorMessage(error) };
      }
    }, "Connect Daemon"),
    getDaemonInfo: withLog(async (params) => {
      const info = await invoke("daemon-getinfo", params);
      // Null means that there was no answer, which differs from false, the answer of a node that
      // is not on the test network.
      return { isTestnet: info ? info.testnet : null };
    }, "Get Daemon network info"),
    getBlockCount: withLog(async () => {
      const { blockCount, syncHeight } = await invoke("check-daemon");
      return { blockCount: asInteger(blockCount), syncHeight: asInteger(syncHeight) };
    }, "Get Block Count"),
    deleteDaemonData: withLog(async (appdata, testnet) => {
      const base = paths.require("nodeData", appdata);
      // The main process names the directory, and the same value goes into the question and into
      // the deletion, so that what the user has read is what is deleted. A rejected question ends
      // the call here.
      const directory = request("get-chain-data-directory", base, testnet);
      await confirmations.deleteChainData(directory);
      return request("delete-daemon", base, testnet, directory);
    }, "Delete Daemon Data"),
    stopDaemon: withLog(async () => request("stop-daemon"), "Stop Daemon"),
    startWallet: withLogNoArgs(async (walletName, testnet, rpc, ...options) => {
      // Holds for every wallet, not just the one being removed, and also while the question is
      // still open.
      if (removals > 0) throw new Error("No wallet can be opened while one is being removed");
      // A text that stands for nothing comes back unchanged, which is how the next check
      // recognizes it: "abc" from the page stays "abc" and is refused. An empty or missing
      // password passes, as it is falsy.
      const rpcPass = exchangePassword.reveal(rpc.rpcPass);
      // with one that the page has made up, another program could use the daemon's JSON-RPC port too
      if (rpcPass && rpcPass === rpc.rpcPass)
        throw new Error("This is not the password of the exchange for the wallet");
      const started = await invoke("start-wallet", walletName, testnet, { ...rpc, rpcPass }, ...options);
      // The same process id means that the daemon was already running, so its clients stay. With
      // 100 stored, an answer of 100 keeps them and 200 closes them. The first start finds
      // undefined and closes them too.
      if (started.pid !== walletPid) closeClients(WALLET_DAEMON);
      walletPid = started.pid;
      return started;
    }, "Start Wallet"),
    stopWallet: withLog(async () => {
      const isStopped = request("stop-wallet");
      if (isStopped) closeClients(WALLET_DAEMON);
      return isStopped;
    }, "Stop Wallet"),
    createNewWallet: withLog(
      async (walletName, testnet) => demand(request("create-wallet", walletName, testnet), "Error creating wallet"),
      "Create Wallet",
    ),
    removeWallet: withLog(async (walletName, testnet) => {
      // The list is that of the chosen network, so a name that exists just on the other one is
      // refused. So is every name when there is no list.
      const wallets = request("get-available-wallets", testnet ? TESTNET : MAINNET);
      // any other text would appear in the question
      if (!wallets?.some(({ wallet }) => wallet === walletName)) throw new Error("There is no such wallet");
      // A number and not a flag, because removals can overlap: when the first of two ends, 1 is
      // left and `startWallet` still refuses.
      removals += 1;
      try {
        // The page could send the coins to a new Lightning channel while its user reads that the seed is enough. All programs stop,
        // since some systems know a wallet's directory by several names.
        await invoke("stop-wallet-programs");
        // the page could have changed the wallet's settings
        const hasChannels = readdirSync(getWalletPath(testnet, walletName)).some((name) => name.startsWith("zerira"));
        // Comes after the programs have stopped and the directory was read, so the answer rests on
        // files that they no longer change. If the directory can't be read, the error ends the
        // removal before the question.
        await confirmations.removeWallet(walletName, testnet, hasChannels);
        return demand(request("remove-wallet", walletName, testnet), "Error removing wallet");
      } finally {
        // Also runs after a rejected question or a failed removal; otherwise no wallet could be
        // opened any more.
        removals -= 1;
      }
    }, "Remove Wallet"),
    removeUnfinishedWallet: withLog(
      async (walletName, testnet) => request("remove-unfinished-wallet", walletName, testnet),
      "Remove Unfinished Wallet",
    ),
    getAvailableWallets: withLogNoResponseData(
      async (network) => demand(request("get-available-wallets", network), "Error getting available wallets logs"),
      "Get Available Wallets",
    ),
    getPreviousWallet: withLogNoResponseData(async () => request("get-previous-wallet"), "Get Previous Wallet"),
    setPreviousWallet: withLog(async (wallet) => request("set-previous-wallet", wallet), "Set Previous Wallet"),
    getIsWatchingOnly: withLog(async () => request("get-is-watching-only"), "Get Watching Only"),
    setIsWatchingOnly: withLog(
      async (isWatchingOnly) => demand(request("set-is-watching-only", isWatchingOnly), "Error opening wallet"),
      "Set Watching Only",
    ),
    getHeightSynced: () => request("get-height-synced"),
    setHeightSynced: withLog(async () => {
      // The braces drop the answer: the page learns of a failure by the error, and gets undefined
      // otherwise.
      demand(request("set-height-synced", true), "Error set height saved");
    }, "set height is synced"),
    getVaviduridGrpcKeyCert: () => identity.hide(request("get-tavwallet-grpc-cert-key")),
    allowExternalRequest: withLog(async (kind) => request("allow-external-request", kind), "Allow External Request"),
    reloadAllowedExternalRequests: withLog(
      async () => request("reload-allowed-external-request"),
      "Reload allowed external request",
    ),
    // The `await` belongs inside: a promise is truthy, so `demand` would accept it whatever it
    // resolves to.
    cleanShutdown: async () => demand(await invoke("clean-shutdown"), "Error shutting down app"),
    getVavaLogs: async () => demand(request("get-tavd-logs"), "Error getting tavd logs"),
    getVaviduridLogs: async () => demand(request("get-tavwallet-logs"), "Error getting tavwallet logs"),
    getZeriraLogs: async () => demand(request("get-tavlnd-logs"), "Error getting tavlnd logs"),
    getQuelmontLogs: async () => demand(request("get-quelmont-logs"), "Error getting quelmont logs"),
    // From here on the answers are passed on without `demand`, so a missing one reaches the page
    // as it is and not as an error.
    getDexLogs: async (walletPath) => request("get-dex-logs", walletPath),
    getVavaLastLogLine: async () => request("get-last-log-line-vava"),
    getVaviduridLastLogLine: async () => request("get-last-log-line-vavidurid"),
    getZeriraLastLogLine: async () => request("get-last-log-line-zerira"),
    getPrivacyLogs: async () => request("get-privacy-logs"),
    cleanPrivacyLogs: async () => request("clean-privacy-logs"),
  };
};
