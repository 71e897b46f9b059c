/*
 * Shows where the channel backup file lies and offers to export or verify a backup. Both buttons
 * first open a file dialog and then hand the chosen path to a command from the page's hook.
 */
import { runInBackground } from "#app/actions/core/backgroundWork.ts";
import { wallet } from "#app/bridge.ts";
import { CvUiButton } from "#app/components/buttons/index.ts";
import { T } from "#app/i18n/T.tsx";
import { Actions, Panel } from "../../Frame/Frame.tsx";
import { useLNPage } from "../../hooks/useLNPage.ts";
import styles from "./Backup.module.css";

/** The path of the daemon's backup of all channels, and a button to save a copy. */
export const Backup = () => {
  // Without scbPath the location and the time are left out together, but both buttons stay.
  const { scbPath, scbUpdatedTime, exportBackup, verifyBackup } = useLNPage();

  // without a path, the user has cancelled
  const onBackup = async () => {
    // The await matters: the path exists only once the dialog has been closed.
    const { filePath } = await wallet.showSaveDialog();
    if (filePath) await exportBackup(filePath);
  };
  const onVerifyBackup = async () => {
    const { filePaths } = await wallet.showOpenDialog();
    // The dialog returns a list, of which only the first file is verified. The optional chaining
    // covers both a missing list and an empty one, so cancelling does nothing.
    if (filePaths?.[0]) await verifyBackup(filePaths[0]);
  };
  return (
    <Panel>
      {scbPath && (
        <div className={styles.text}>
          <T id="ln.backupInfo.location" m="SCB backup file location: {path}" values={{ path: scbPath }} />
          <br />
          <T
            id="ln.backupInfo.lastUpdated"
            m="Last Updated: {lastUpdate, date} {lastUpdate, time, short}"
            values={{ lastUpdate: scbUpdatedTime }}
          />
        </div>
      )}
      <Actions>
        <CvUiButton kind="secondary" onClick={() => runInBackground(onVerifyBackup())}>
          <T id="ln.backup.verifyBtn" m="Verify Backup" />
        </CvUiButton>
        <CvUiButton onClick={() => runInBackground(onBackup())}>
          <T id="ln.backup.backupBtn" m="Backup Now" />
        </CvUiButton>
      </Actions>
    </Panel>
  );
};
