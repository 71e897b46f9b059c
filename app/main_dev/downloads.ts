/**
 * Saves what the exchange's page lets the user download. The page can start a download at any time, and Electron's own dialog
 * would take what the user types for the page, and replace a file without a question. So the content is received first, and the
 * user is then asked where to save it.
 */
import { once } from "node:events";
import { existsSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { dirname, join, parse, resolve } from "node:path";
import type { BrowserWindow, DownloadItem } from "electron";
import { errorMessage } from "#app/helpers/errors.ts";
import { followLinks, isBelow, isHidden, replaceChosenFile } from "#app/helpers/files.ts";
import { makeRandomString } from "#app/helpers/strings.ts";
import { logError } from "./logging.ts";
import type { PageDialogs } from "./pageDialogs.ts";

/** Far more than a list of orders or a backup of the exchange's account has. */
const MAX_BYTES = 64 * 2 ** 20;

/** The application's sources and programs. The next start reads new files there, too, such as a `package.json`. */
const PROGRAM_FOLDER = join(import.meta.dirname, "../..");

/**
 * A user who updates the exchange's library, or starts it with his computer, would also save a file that runs any program there: a
 * library, a hidden file, or other settings of a program.
 *
 * @param folder where no program looks for its settings
 */
const requireHarmless = (file: string, folder: string) => {
  const isBackup = /\.json$/i.test(file) && !existsSync(file) && dirname(file) === followLinks(folder);
  const isList = /\.(csv|log|txt|zip)$/i.test(file);
  if (isHidden(file) || isBelow(PROGRAM_FOLDER, file) || !(isList || isBackup))
    throw new Error(`The exchange's page must not write ${file}`);
};

/** Returns the content of a download, and leaves nothing on the disk. */
const receive = async (item: DownloadItem, window: BrowserWindow): Promise<Buffer> => {
  // in no folder of its own: Chromium, which cancels a download later, would create that again
  const file = join(tmpdir(), `quelmont-${makeRandomString(32)}`);
  item.setSavePath(file);
  const cancel = () => item.cancel();
  window.once("closed", cancel);
  item.on("updated", (_event, state) => {
    // an interrupted download would wait until somebody resumes it
    if (state === "interrupted" || item.getReceivedBytes() > MAX_BYTES) cancel();
  });
  try {
    const [, state] = await once(item, "done");
    if (item.getReceivedBytes() > MAX_BYTES) throw new Error("The file is too large");
    if (state !== "completed") throw new Error("The download was interrupted");
    return readFileSync(file);
  } finally {
    window.off("closed", cancel);
    rmSync(file, { force: true });
  }
};

/**
 * @param folder where the user usually saves files
 * @param dialogs those over the given window
 */
export const saveDownloads = (folder: string, window: BrowserWindow, dialogs: PageDialogs): void => {
  const save = async (item: DownloadItem) => {
    // without a folder, and never a hidden file; a sentence could reassure the user in a question about the file
    const { name, ext } = parse(item.getFilename());
    const content = await receive(item, window);
    const { filePath, isHasty } = await dialogs.chooseTarget(join(folder, name.slice(0, 40) + ext.slice(0, 10)));
    if (!filePath) return;
    const file = followLinks(filePath);
    requireHarmless(file, folder);
    const mustAsk = isHasty || file !== resolve(filePath);
    const isAccepted = existsSync(file)
      ? await dialogs.confirmOverwrite(file)
      : !mustAsk || (await dialogs.confirmSave(file));
    if (isAccepted) replaceChosenFile(file, content);
  };

  let isBusy = false;
  window.webContents.session.on("will-download", (event, item) => {
    if (isBusy || window.isDestroyed()) return event.preventDefault();
    isBusy = true;
    save(item)
      .catch((error) => {
        if (window.isDestroyed()) return;
        logError("Error saving a download", error);
        return dialogs.showAlert(`Error saving the file: ${errorMessage(error)}`);
      })
      .finally(() => {
        isBusy = false;
      });
  });
};
