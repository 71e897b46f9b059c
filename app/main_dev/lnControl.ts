/** Starts and stops the Lightning daemon, and removes its data. */

import { existsSync } from "node:fs";
import { stat } from "node:fs/promises";
import path from "node:path";
import type { ChannelBackupInfo, Invocations } from "#app/constants/channels.ts";
import { MAINNET, TESTNET } from "#app/constants/quelmont.ts";
import { closeZerira, launchZERIra, zerira } from "./launch.ts";
import { logAndThrow, logError } from "./logging.ts";
import { getWalletPath, isWalletName } from "./paths.ts";
import { removeDirectory } from "./walletDirectories.ts";

type Start = Invocations["start-zerira"];

/** Directories that weren't there before their last start: no others may be removed when a start has failed. */
const newDirectories = new Set<string>();
let removal: Promise<unknown> = Promise.resolve();

export const startZerira = (...args: Parameters<Start>): Promise<ReturnType<Start>> =>
  launchZERIra(...args, async (directory) => {
    await removal;
    if (existsSync(directory)) newDirectories.delete(directory);
    else newDirectories.add(directory);
  }).catch(logAndThrow("error launching tavlnd"));

export const stopZerira = (): boolean => closeZerira();

/**
 * Removes what a first start has left, once its daemon is gone; the next start waits for it. A directory that was there
 * before holds the data of channels, which are money: it stays.
 */
export const removeZerira = async (walletName: string, testnet: boolean): Promise<boolean> => {
  if (!isWalletName(walletName)) return false;
  const directory = path.join(getWalletPath(testnet, walletName), "zerira");
  const removing = zerira.stopped().then(() => {
    const isUsed = zerira.getPid() !== undefined;
    return !isUsed && newDirectories.delete(directory) && removeDirectory(directory);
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
  const network = testnet ? TESTNET : MAINNET;
  const channelBackupPath = path.join(walletPath, "zerira", "data", "chain", "tavrel", network, "channel.backup");
  return { channelBackupPath, channelBackupMTime: (await stat(channelBackupPath)).mtime };
};
