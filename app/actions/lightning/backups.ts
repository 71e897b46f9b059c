/** The static channel backup: without it, what lies in the channels is lost with the node's directory. */
import { ln, wallet } from "#app/bridge.ts";
import { hasReason } from "#app/helpers/errors.ts";
import { isTestNet } from "#app/selectors/index.ts";
import type { Command } from "#app/store/index.ts";
import { requireClient } from "./nodeClients.ts";

/** Where the daemon keeps its backup, and since when. There is none before the first channel. */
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

/** Resolves also after a failure, which is told as a notice. */
export const exportBackup =
  (destPath: string): Command =>
  async (dispatch, getState) => {
    const client = requireClient(getState());
    try {
      await ln.exportBackup(client, destPath);
    } catch (error) {
      dispatch({ type: "LNWALLET_EXPORTBACKUP_FAILED", error });
      return;
    }
    dispatch({ type: "LNWALLET_EXPORTBACKUP_SUCCESS", destPath });
  };

/** Tells as a notice whether the file is a backup of this node. */
export const verifyBackup =
  (path: string): Command =>
  async (dispatch, getState) => {
    const client = requireClient(getState());
    try {
      await ln.verifyBackup(client, path);
    } catch (error) {
      dispatch({ type: "LNWALLET_VERIFYBACKUP_FAILED", error });
      return;
    }
    dispatch({ type: "LNWALLET_VERIFYBACKUP_SUCCESS" });
  };
