/**
 * The directories of the wallets: each contains a wallet's database, its configuration and the data of its programs.
 */

import { chmodSync, existsSync, mkdirSync, readdirSync, rmSync, statSync } from "node:fs";
import path from "node:path";
import { getWalletCfg, initWalletCfg, isStrayLink } from "#app/config/index.ts";
import { newWalletConfigCreation } from "#app/config/walletDaemonConf.ts";
import type { AvailableWallet } from "#app/constants/channels.ts";
import {
  DISPLAY_WALLET_GRADIENT,
  IS_WATCH_ONLY,
  LAST_ACCESS,
  LEDGER,
  LN_WALLET_EXISTS,
  MIXED_ACCOUNT_CFG,
  TREZOR,
  type WalletConfig,
} from "#app/constants/config.ts";
import { MAINNET } from "#app/constants/quelmont.ts";
import { findLinks } from "#app/helpers/files.ts";
import { closeDex, closeTAVW, closeZerira, isVaviduridFor, vavidurid, zerira } from "./launch.ts";
import { logError } from "./logging.ts";
import { getWalletDb, getWalletPath, getWalletsDirectoryPathNetwork, isWalletName, isWalletPath } from "./paths.ts";

/**
 * Keeps other users out of a directory, or out of the one to which it leads: if it was copied from a backup or another disk,
 * everybody may be able to read it.
 */
export const closeDirectory = (directory: string): void => {
  try {
    chmodSync(directory, 0o700);
  } catch (error) {
    // some file systems have no permissions
    logError(`Other users of this machine may be able to read ${directory}`, error);
  }
};

const isDirectory = (name: string) => statSync(name, { throwIfNoEntry: false })?.isDirectory() ?? false;

/** An unreadable entry, such as a link to itself, must not hide the other wallets. */
const isReadableDirectory = (name: string) => {
  try {
    return isDirectory(name);
  } catch (error) {
    logError("error reading the wallets", error);
    return false;
  }
};

const readWalletConfig = (testnet: boolean, walletName: string): Partial<WalletConfig> => {
  try {
    return getWalletCfg(testnet, walletName).values;
  } catch (error) {
    // An unreadable wallet must not hide the others.
    logError("error reading the configuration of a wallet", error);
    return {};
  }
};

export const getAvailableWallets = (network: string): AvailableWallet[] => {
  const testnet = network !== MAINNET;
  return readdirSync(getWalletsDirectoryPathNetwork(testnet))
    .filter(isWalletName)
    .filter((name) => isReadableDirectory(getWalletPath(testnet, name)) && !isStrayLink(testnet, name))
    .map((wallet) => {
      const config = readWalletConfig(testnet, wallet);
      return {
        network,
        wallet,
        finished: existsSync(getWalletDb(testnet, wallet)),
        lastAccess: config[LAST_ACCESS],
        isWatchingOnly: config[IS_WATCH_ONLY],
        isTrezor: config[TREZOR],
        isLedger: config[LEDGER],
        isPrivacy: config[MIXED_ACCOUNT_CFG],
        isLN: config[LN_WALLET_EXISTS],
        displayWalletGradient: config[DISPLAY_WALLET_GRADIENT],
      };
    });
};

/** Directories created in this run. Only the daemon has written to them, unless a wallet was finished there. */
const createdDirectories = new Set<string>();

/** Creates the directory of a new wallet. An existing one without a database is reused unchanged. */
export const createWallet = (testnet: boolean, walletName: string): boolean => {
  if (!isWalletName(walletName) || existsSync(getWalletDb(testnet, walletName))) return false;
  if (isStrayLink(testnet, walletName)) return false;
  const directory = getWalletPath(testnet, walletName);
  if (isDirectory(directory)) return true;
  let created: string | undefined;
  try {
    created = mkdirSync(directory, { recursive: true });
    createdDirectories.add(directory);
    initWalletCfg(testnet, walletName);
    newWalletConfigCreation(testnet, walletName);
    return true;
  } catch (error) {
    logError("error creating wallet", error);
    if (created) rmSync(created, { recursive: true, force: true });
    return false;
  }
};

/** Whether the directory contains only files that the application and the daemon generate before the wallet exists. */
const holdsNoData = (directory: string) =>
  readdirSync(directory, { withFileTypes: true, recursive: true }).every((entry) => {
    const name = path.relative(directory, path.join(entry.parentPath, entry.name)).replaceAll(path.sep, "/");
    return entry.isDirectory() || GENERATED_FILES.test(name);
  });

const GENERATED_FILES = /^(config\.json(\.lock)*|vavidurid\.conf|rpc\.(cert|key)|logs\/.*)$/;

/**
 * Fails unless the path is a wallet's directory with files of its own. A program that starts in any other directory would
 * read the configuration file that somebody left there, and in a wallet from somebody else, a link could lead it to any
 * file of the user. The directory itself may be a link, because users move their wallets to other disks.
 */
export const requireWalletPath = (testnet: boolean, directory: string): void => {
  if (!isWalletPath(testnet, directory) || isStrayLink(testnet, path.basename(directory))) {
    throw new Error(`${directory} is no wallet's directory`);
  }
  const [link] = findLinks(directory);
  if (link) throw new Error(`${link} is a link: only the whole directory of a wallet may be one`);
};

/**
 * Removes a wallet's directory; returns false when there was none. Nothing else happens meanwhile: the next wallet with this name
 * could otherwise lose its files, too.
 */
const removeAtOnce = (directory: string): boolean => {
  if (!existsSync(directory)) return false;
  // on Windows, other programs read new files for a moment
  rmSync(directory, { recursive: true, force: true, maxRetries: 10 });
  return true;
};

/** Stops the open wallet's programs, and waits until they have exited. */
export const stopWalletPrograms = async (): Promise<undefined> => {
  closeZerira();
  await closeDex();
  closeTAVW();
  await Promise.all([vavidurid.stopped(), zerira.stopped()]);
};

export const removeWallet = async (testnet: boolean, walletName: string): Promise<boolean | undefined> => {
  if (!walletName) return undefined;
  if (!isWalletName(walletName)) return false;
  try {
    await stopWalletPrograms();
    return removeAtOnce(getWalletPath(testnet, walletName));
  } catch (error) {
    logError("error removing wallet", error);
    return false;
  }
};

/**
 * Removes the files of a cancelled creation. A directory that was not created in this run may contain a database or
 * channel data that somebody copied there: it is removed only if it contains nothing but generated files.
 */
export const removeUnfinishedWallet = async (testnet: boolean, walletName: string): Promise<boolean> => {
  if (!isWalletName(walletName)) return false;
  const directory = getWalletPath(testnet, walletName);
  if (!isDirectory(directory) || existsSync(getWalletDb(testnet, walletName))) return false;
  // another wallet may be open by now
  if (isVaviduridFor(testnet, walletName)) closeTAVW();
  await vavidurid.stopped();
  // the daemon may have written the database while it was stopping, and the next creation may have begun
  if (existsSync(getWalletDb(testnet, walletName)) || isVaviduridFor(testnet, walletName)) return false;
  if (!createdDirectories.has(directory) && !holdsNoData(directory)) return false;
  createdDirectories.delete(directory);
  return removeAtOnce(directory);
};
