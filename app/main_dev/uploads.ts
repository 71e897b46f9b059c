/**
 * Lets the user choose the files that the exchange's page asks for. Chromium's own dialog would appear at any time, and take what
 * he types and clicks for the page.
 */
import { mkdirSync, mkdtempSync, rmSync } from "node:fs";
import { basename, join, resolve } from "node:path";
import type { WebContents } from "electron";
import { copyChosenFile, followLinks, isBelow } from "#app/helpers/files.ts";
import { REFUSE_DROPS, REMOVE_PASTED_FILES } from "#app/helpers/removedFunctions.ts";
import { logError } from "./logging.ts";
import type { PageDialogs } from "./pageDialogs.ts";
import { getAppDataDirectory } from "./paths.ts";
import { refuseFiles, runFirst } from "./permissions.ts";

/** Chromium's message about a file field that was opened. */
type Request = { mode: "selectSingle" | "selectMultiple"; backendNodeId?: number };

/** A wallet's database, also an old copy, and archives, which could hold one: a user who restores something chooses his backup. */
const MAY_HOLD_KEYS = /\.(db\b.*|7z|bz2|gz|rar|tar|tgz|txz|xz|zip|zst)$/i;

/** @param dialogs those over the page */
export const offerFiles = (page: Pick<WebContents, "debugger" | "once">, dialogs: PageDialogs): void => {
  const { debugger: chromium } = page;
  // not among the temporary files: when the system has cleaned those up, another user could take the folder's name
  const copies = join(getAppDataDirectory(), "uploads");
  const removeCopies = () => rmSync(copies, { recursive: true, force: true });
  // those of an application that was killed
  removeCopies();
  page.once("destroyed", removeCopies);
  /** Chromium opens a file only when the page reads it. By then, another user could have exchanged one in his folder. */
  const copy = (file: string) => {
    mkdirSync(copies, { recursive: true });
    const folder = mkdtempSync(join(copies, "file-"));
    copyChosenFile(file, join(folder, basename(file)));
    return join(folder, basename(file));
  };
  const answer = async ({ mode, backendNodeId }: Request) => {
    const multiple = mode === "selectMultiple" ? (["multiSelections"] as const) : [];
    const { filePaths, isHasty } = await dialogs.chooseSource({ properties: ["openFile", ...multiple] });
    if (filePaths.length === 0) return;
    const files = filePaths.map((path) => followLinks(path));
    // one after the other: a stranger's files could have names that say something about the next one
    for (const [index, file] of files.entries()) {
      if (MAY_HOLD_KEYS.test(file) || isBelow(getAppDataDirectory(), file)) {
        await dialogs.showAlert(`The exchange's page must not read ${file}: it could contain a wallet's keys`);
        return;
      }
      const mustAsk = isHasty || file !== resolve(filePaths[index]);
      if (mustAsk && !(await dialogs.confirmRead(file))) return;
    }
    await chromium.sendCommand("DOM.setFileInputFiles", { files: files.map(copy), backendNodeId });
  };
  let isBusy = false;
  chromium.on("message", (_event, method, request: Request) => {
    if (method !== "Page.fileChooserOpened" || isBusy) return;
    isBusy = true;
    answer(request)
      .catch((error) => logError("Error giving a file to the exchange's page", error))
      .finally(() => {
        isBusy = false;
      });
  });
  Promise.all([refuseFiles(page), runFirst(page, REMOVE_PASTED_FILES + REFUSE_DROPS)]).catch((error) =>
    logError("The exchange's page can get files that the user didn't choose for it", error),
  );
};
