/**
 * Lets the user choose the files that the exchange's page asks for. Chromium's own dialog would appear at any time, and take what
 * he types and clicks for the page.
 */
import type { WebContents } from "electron";
import { followLinks, isLinked } from "#app/helpers/files.ts";
import { logError } from "./logging.ts";
import type { PageDialogs } from "./pageDialogs.ts";
import { refuseFiles } from "./permissions.ts";

/** Chromium's message about a file field that was opened. */
type Request = { mode: "selectSingle" | "selectMultiple"; backendNodeId?: number };

/** @param dialogs those over the page */
export const offerFiles = (page: Pick<WebContents, "debugger">, dialogs: PageDialogs): void => {
  const { debugger: chromium } = page;
  const answer = async ({ mode, backendNodeId }: Request) => {
    const multiple = mode === "selectMultiple" ? (["multiSelections"] as const) : [];
    const { filePaths, isHasty } = await dialogs.chooseSource({ properties: ["openFile", ...multiple] });
    if (filePaths.length === 0) return;
    const files = filePaths.map((path) => followLinks(path));
    // one after the other: a stranger's files could have names that say something about the next one
    for (const [index, file] of files.entries()) {
      const mustAsk = isHasty || isLinked(filePaths[index]);
      if (mustAsk && !(await dialogs.confirmRead(file))) return;
    }
    await chromium.sendCommand("DOM.setFileInputFiles", { files, backendNodeId });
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
  refuseFiles(page).catch((error) => logError("The exchange's page can open file dialogs of its own", error));
};
