/** Starts and stops the full node, and deletes its data. */

import { execFile } from "node:child_process";
import { existsSync } from "node:fs";
import { readdir, rm, rmdir } from "node:fs/promises";
import path from "node:path";
import { promisify } from "node:util";
import type {
  DaemonRpcCredentials,
  LaunchedDaemon,
  PageEvents,
  Recipient,
  StartDaemonParams,
} from "#app/constants/channels.ts";
import { followLinks, isBelow } from "#app/helpers/files.ts";
import { closeVAVA, getLastVavaAppdata, launchVAVA, setVavaRpcCredentials, vava } from "./launch.ts";
import { log, logAndThrow, logError } from "./logging.ts";
import { daemonNetwork, getWalletsDirectoryPath } from "./paths.ts";

let vavaIsRemote = false;

// Shorter than the node's usual timeout, because its data are deleted anyway.
const stopTimeoutMs = 10_000;

const endNode = async () => {
  const force = setTimeout(() => vava.kill(), stopTimeoutMs);
  closeVAVA();
  await vava.stopped();
  clearTimeout(force);
};

/** Whether the directory contains a wallet or channels, which no node has written there. */
const holdsCoins = async (directory: string): Promise<boolean> =>
  existsSync(directory) &&
  (await readdir(directory, { recursive: true })).some((name) => /^(wallet|channel)\./.test(path.basename(name)));

/** Another user, who may write to the node's directory, could put a link to wallets in the place of its data. */
const checkNoWallets = async (directory: string) => {
  if (isBelow(getWalletsDirectoryPath(), directory) || (await holdsCoins(directory)))
    throw new Error("These are wallets");
};

/**
 * Empties the directory from inside, and then removes it: while its files are read or deleted, another user could still put
 * a link to wallets in its place.
 */
const removeChainData = async (target: string, directory: string) => {
  if (process.platform === "win32") return rm(directory, { recursive: true, force: true, maxRetries: 30 });
  const script = '[ "$(pwd -P)" = "$0" ] && find . -mindepth 1 -delete';
  // a relative entry, such as "./bin", would find programs in the directory, which may come from a stranger
  const PATH = (process.env.PATH ?? "").split(path.delimiter).filter(path.isAbsolute).join(path.delimiter);
  await promisify(execFile)("/bin/sh", ["-c", script, directory], { cwd: directory, env: { PATH } });
  // a link to the emptied directory stays
  await rmdir(target).catch(() => {});
};

/** The place of the node's chain data: in the given directory, or else in that of the last launch. */
const findChainData = (appdata: string | null | undefined, testnet: boolean): string =>
  path.join(appdata || getLastVavaAppdata(), "data", daemonNetwork(testnet));

/** Where the chain data really are, if links lead to them. */
export const getChainDataDirectory = (appdata: string | null | undefined, testnet: boolean): string =>
  followLinks(findChainData(appdata, testnet));

/** Deletes the node's chain data if they are in the directory to which the user has agreed. */
export const deleteDaemon = async (
  appdata: string | null | undefined,
  testnet: boolean,
  agreed = getChainDataDirectory(appdata, testnet),
): Promise<boolean> => {
  const target = findChainData(appdata, testnet);
  try {
    // a wallet may be named "data"
    await checkNoWallets(target);
    await endNode();
    if (!existsSync(target)) return true;
    const directory = getChainDataDirectory(appdata, testnet);
    // it could be a link of another user, to any folder
    if (directory !== agreed || path.basename(directory) !== path.basename(target))
      throw new Error(`${target} leads to ${directory}`);
    await checkNoWallets(directory);
    log("info", `removing ${directory}`);
    await removeChainData(target, directory);
    return true;
  } catch (error) {
    logError("error deleting daemon data", error);
    return false;
  }
};

/** Starts the node, or accepts the credentials of a remote one; after that no local node is started any more. */
export const startDaemon = async (
  params: StartDaemonParams,
  testnet: boolean,
  page: Recipient<PageEvents>,
): Promise<LaunchedDaemon | DaemonRpcCredentials | undefined> => {
  if (vavaIsRemote) {
    log("info", "Skipping restart of daemon as it is connected as remote");
    return undefined;
  }
  if (params.rpcCreds) {
    setVavaRpcCredentials(params.rpcCreds);
    vavaIsRemote = true;
    log("info", "vava is connected as remote");
    return params.rpcCreds;
  }
  // the node would replace the certificate of the wallet's daemon with its own
  if (params.appdata && isBelow(getWalletsDirectoryPath(), params.appdata)) {
    throw new Error(`${params.appdata} is a directory of wallets`);
  }
  return launchVAVA(page, testnet, params.appdata).catch(logAndThrow("error launching tavd"));
};

/** After stopping, a local node may be started again in place of a remote one. */
export const stopDaemon = (): boolean => {
  vavaIsRemote = false;
  return closeVAVA();
};
