/** Starts and stops the Lightning daemon, and removes its data. */

import { stat } from "node:fs/promises";
import path from "node:path";
import type { ChannelBackupInfo, LNDaemonCredentials } from "#app/constants/channels.ts";
import { MAINNET, TESTNET } from "#app/constants/quelmont.ts";
import { closeZerira, launchZERIra, zerira } from "./launch.ts";
import { log, logAndThrow } from "./logging.ts";
import { getWalletPath } from "./paths.ts";
import { isWalletName, removeDirectory } from "./walletDirectories.ts";

export const startZerira = (...args: Parameters<typeof launchZERIra>): Promise<LNDaemonCredentials> =>
  launchZERIra(...args).catch(logAndThrow("error launching tavlnd"));

export const stopZerira = (): boolean => closeZerira();

export const removeZerira = async (walletName: string, testnet: boolean): Promise<boolean> => {
  if (!isWalletName(walletName)) return false;
  try {
    await zerira.stopped();
    return await removeDirectory(path.join(getWalletPath(testnet, walletName), "zerira"));
  } catch (error) {
    log("error", `error removing tavlnd dir: ${error}`);
    return false;
  }
};

export const lnScbInfo = async (walletPath: string, testnet: boolean): Promise<ChannelBackupInfo> => {
  const network = testnet ? TESTNET : MAINNET;
  const channelBackupPath = path.join(walletPath, "zerira", "data", "chain", "tavrel", network, "channel.backup");
  return { channelBackupPath, channelBackupMTime: (await stat(channelBackupPath)).mtime };
};
