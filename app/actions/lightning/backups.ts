/** The static channel backup: without it, the coins in the channels are lost when the node's directory is lost. */
import { fs, ln, wallet } from "#app/bridge.ts";
import { hasReason } from "#app/helpers/errors.ts";
import { isTestNet } from "#app/selectors/index.ts";
import type { Command } from "#app/store/index.ts";
import { requireClient } from "./nodeClients.ts";

/** Reads the path and date of the daemon's backup. There is no backup before the first channel. */
export const getScbInfo = (): Command => async (dispatch, getState) => {
  const state = getState();
  const testnet = isTestNet(state);
  const walletPath = wallet.getWalletPath(testnet, state.daemon.walletName ?? "");
  try {
    const { channelBackupPath, channelBackupMTime } = await ln.scbInfo(walletPath, testnet);
    dispatch({ type: "LNWALLET_SCBINFO_UPDATED", scbPath: channelBackupPath, scbUpdatedTime: channelBackupMTime });
  } catch (error) {
    if (!hasReason(error, "NO_CHANNEL_BACKUP")) throw error;
  }
};

/** Resolves also after a failure, which is shown as a notice. */
export const exportBackup =
  (destPath: string): Command =>
  async (dispatch, getState) => {
    const client = requireClient(getState());
    try {
      await fs.confirmPath(destPath, "write");
      await ln.exportBackup(client, destPath);
    } catch (error) {
      dispatch({ type: "LNWALLET_EXPORTBACKUP_FAILED", error });
      return;
    }
    dispatch({ type: "LNWALLET_EXPORTBACKUP_SUCCESS", destPath });
  };

/** Shows as a notice whether the file is a backup of this node. */
export const verifyBackup =
  (path: string): Command =>
  async (dispatch, getState) => {
    const client = requireClient(getState());
    try {
      await fs.confirmPath(path, "read");
      await ln.verifyBackup(client, path);
    } catch (error) {
      dispatch({ type: "LNWALLET_VERIFYBACKUP_FAILED", error });
      return;
    }
    dispatch({ type: "LNWALLET_VERIFYBACKUP_SUCCESS" });
  };
