/** Starts and stops the Lightning daemon, and sets the data of a failed start aside. */

import { existsSync } from "node:fs";
import { stat } from "node:fs/promises";
import path from "node:path";
import type { ChannelBackupInfo, Invocations } from "#app/constants/channels.ts";
import { MAINNET, TESTNET } from "#app/constants/quelmont.ts";
import { renameOver } from "#app/helpers/files.ts";
import { closeZerira, launchZERIra, zerira } from "./launch.ts";
import { log, logAndThrow, logError } from "./logging.ts";
import { getWalletPath, isWalletName } from "./paths.ts";
import { requireWalletPath } from "./walletDirectories.ts";

type Start = Invocations["start-zerira"];

/** Directories that did not exist before the daemon's last start: only these may be set aside after a failed start. */
const newDirectories = new Set<string>();
let removal: Promise<unknown> = Promise.resolve();

export const startZerira = async (...args: Parameters<Start>): Promise<ReturnType<Start>> => {
  const [, , , walletPath, testnet] = args;
  requireWalletPath(testnet, walletPath);
  return launchZERIra(...args, async (directory) => {
    await removal;
    if (existsSync(directory)) newDirectories.delete(directory);
    else newDirectories.add(directory);
  }).catch(logAndThrow("error launching tavlnd"));
};

export const stopZerira = (): boolean => closeZerira();

const getChannelBackup = (walletPath: string, testnet: boolean) =>
  path.join(walletPath, "zerira", "data", "chain", "tavrel", testnet ? TESTNET : MAINNET, "channel.backup");

/**
 * Sets the files of a first start that failed aside, once its daemon has exited; the next start waits for it. A directory
 * that existed before, or that contains a backup of channels by now, stays. Nothing is deleted: the daemon may have opened a
 * channel in its last moment, whose coins would be lost with the keys.
 */
export const removeZerira = async (walletName: string, testnet: boolean): Promise<boolean> => {
  if (!isWalletName(walletName)) return false;
  const walletPath = getWalletPath(testnet, walletName);
  const directory = path.join(walletPath, "zerira");
  const removing = zerira.stopped().then(() => {
    const isUsed = zerira.getPid() !== undefined || existsSync(getChannelBackup(walletPath, testnet));
    if (isUsed || !newDirectories.delete(directory) || !existsSync(directory)) return false;
    const unused = `${directory}.unused-${Date.now()}`;
    renameOver(directory, unused);
    log("info", `The data of the failed start of tavlnd are in ${unused}`);
    return true;
  });
  removal = removing.catch(() => {});
  try {
    return await removing;
  } catch (error) {
    logError("error removing tavlnd dir", error);
    return false;
  }
};

export const lnScbInfo = async (walletPath: string, testnet: boolean): Promise<ChannelBackupInfo> => {
  requireWalletPath(testnet, walletPath);
  const channelBackupPath = getChannelBackup(walletPath, testnet);
  return { channelBackupPath, channelBackupMTime: (await stat(channelBackupPath)).mtime };
};
