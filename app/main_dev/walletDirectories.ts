/** The directories of the wallets: each holds a wallet's database, configuration and the data of its programs. */

import { existsSync, mkdirSync, readdirSync, rmSync, statSync } from "node:fs";
import { rm } from "node:fs/promises";
import path from "node:path";
import { getWalletCfg, initWalletCfg } from "#app/config/index.ts";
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
import { closeTAVW, isVaviduridFor, vavidurid } from "./launch.ts";
import { log } from "./logging.ts";
import { getWalletDb, getWalletPath, getWalletsDirectoryPathNetwork } from "./paths.ts";

/** A wallet's name becomes a path: it must be the name of one directory, and no way out of it. */
export const isWalletName = (name: string) =>
  name !== "" && name !== "." && name !== ".." && path.basename(name) === name;

const isDirectory = (name: string) => statSync(name, { throwIfNoEntry: false })?.isDirectory() ?? false;

const readWalletConfig = (testnet: boolean, walletName: string): Partial<WalletConfig> => {
  try {
    return getWalletCfg(testnet, walletName).values;
  } catch (error) {
    // One wallet that can't be read must not hide the others.
    log("error", `error reading the configuration of a wallet: ${error}`);
    return {};
  }
};

export const getAvailableWallets = (network: string): AvailableWallet[] => {
  const testnet = network !== MAINNET;
  const directory = getWalletsDirectoryPathNetwork(testnet);
  return readdirSync(directory)
    .filter((name) => isDirectory(path.join(directory, name)))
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

/** Makes the directory of a new wallet. One that is there without a database is left as it is, ready to be used. */
export const createWallet = (testnet: boolean, walletName: string): boolean => {
  if (!isWalletName(walletName) || existsSync(getWalletDb(testnet, walletName))) return false;
  const directory = getWalletPath(testnet, walletName);
  if (isDirectory(directory)) return true;
  let created: string | undefined;
  try {
    created = mkdirSync(directory, { recursive: true });
    initWalletCfg(testnet, walletName);
    newWalletConfigCreation(testnet, walletName);
    return true;
  } catch (error) {
    log("error", `error creating wallet: ${error}`);
    if (created) rmSync(created, { recursive: true, force: true });
    return false;
  }
};

/** False when there was nothing to remove. */
export const removeDirectory = async (directory: string): Promise<boolean> => {
  if (!existsSync(directory)) return false;
  await rm(directory, { recursive: true, force: true, maxRetries: 30 });
  return true;
};

export const removeWallet = async (testnet: boolean, walletName: string): Promise<boolean | undefined> => {
  if (!walletName) return undefined;
  if (!isWalletName(walletName)) return false;
  try {
    // Its daemon would write to the directory until it is gone.
    if (isVaviduridFor(testnet, walletName)) closeTAVW();
    await vavidurid.stopped();
    return await removeDirectory(getWalletPath(testnet, walletName));
  } catch (error) {
    log("error", `error removing wallet: ${error}`);
    return false;
  }
};
