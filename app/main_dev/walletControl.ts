/** Starts and stops the open wallet's daemon. */
import { existsSync } from "node:fs";
import { initWalletCfg } from "#app/config/index.ts";
import { checkNoLegacyWalletConfig, repairDaemonConf } from "#app/config/walletDaemonConf.ts";
import type { WalletRpcSettings, WalletStartResult } from "#app/constants/channels.ts";
import { ENABLE_DEX } from "#app/constants/config.ts";
import { closeTAVW, GetTavwPID, isVaviduridFor, launchVAVIdurid, type WalletLaunch } from "./launch.ts";
import { requireLocalPort } from "./localPort.ts";
import { log, logAndThrow } from "./logging.ts";
import { getVavaRpcCert, getWalletDb, getWalletPath, isWalletName } from "./paths.ts";
import { closeDirectory, requireWalletPath } from "./walletDirectories.ts";

/** Whether the open wallet is watching-only; remembered when the page reloads. */
let watchingOnlyWallet: boolean | undefined;

/**
 * Checks the page's settings for the daemon's JSON-RPC server, which can spend coins: no other machine may reach it. The
 * daemon writes its certificate at each start, and would overwrite any other file.
 */
const checkRpcSettings = ({ testnet, walletName, rpc: { rpcListen, rpcCert } }: WalletLaunch) => {
  if (rpcListen) requireLocalPort(rpcListen);
  if (rpcCert && rpcCert !== getVavaRpcCert(getWalletPath(testnet, walletName))) {
    throw new Error(`${rpcCert} is not the certificate of this wallet`);
  }
};

/** Prepares the wallet's files for a new daemon. */
const prepareFiles = ({ testnet, walletName }: WalletLaunch, rpc: WalletRpcSettings, isNew: boolean) => {
  const directory = getWalletPath(testnet, walletName);
  requireWalletPath(testnet, directory);
  closeDirectory(directory);
  const config = initWalletCfg(testnet, walletName);
  if (isNew) config.set(ENABLE_DEX, false);
  repairDaemonConf(testnet, walletName);
  const needsListener = Boolean(rpc.rpcUser && rpc.rpcPass && rpc.rpcListen && rpc.rpcCert);
  const credentials = { username: rpc.rpcUser ?? undefined, password: rpc.rpcPass ?? undefined };
  checkNoLegacyWalletConfig(testnet, walletName, needsListener, credentials);
};

/** Starts the wallet's daemon, or returns the running one; another wallet's daemon is stopped first. */
export const startWallet = async (given: WalletLaunch): Promise<WalletStartResult> => {
  const { testnet, walletName } = given;
  try {
    if (!isWalletName(walletName)) throw new Error("This is no name of a wallet");
    // Only an existing wallet can be used on the exchange: the settings in a prepared folder would open a new one to others.
    const isNew = !existsSync(getWalletDb(testnet, walletName));
    const launch = isNew ? { ...given, rpc: {} } : given;
    checkRpcSettings(launch);
    const pid = GetTavwPID();
    if (pid && isVaviduridFor(testnet, walletName)) log("info", `vavidurid already started ${pid}`);
    return await launchVAVIdurid(launch, (rpc) => {
      // clears the data of another wallet
      watchingOnlyWallet = undefined;
      prepareFiles(launch, rpc, isNew);
    });
  } catch (error) {
    return logAndThrow("error launching tavwallet")(error);
  }
};

export const stopWallet = (): boolean => closeTAVW();

export const setWatchingOnlyWallet = (isWatchingOnly: boolean): void => {
  watchingOnlyWallet = isWatchingOnly;
};
export const getWatchingOnlyWallet = (): boolean | undefined => watchingOnlyWallet;
