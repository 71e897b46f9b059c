/**
 * The message boxes and file dialogs over a page. Each waits until the user is there and no longer clicks or types, and ends
 * an open question: that would get the second half of a double click on the dialog.
 */
import type { App, BrowserWindow, Dialog, OpenDialogOptions } from "electron";
import { answerWhenRead, inputEnded, timeDialog } from "./clicks.ts";
import type { Confirmation } from "./confirmationView.ts";
import { currentBuiltInMessages } from "./customTranslation.ts";
import type { PageBlocker } from "./pageBlocker.ts";

export type PageDialogs = ReturnType<typeof createPageDialogs>;

/** In a shorter time, what the user typed or clicked for the page may have chosen a file: he is then asked about it. */
const HASTY_STEPS = 30;

export const createPageDialogs = (
  app: Pick<App, "getLocale">,
  dialog: Dialog,
  window: BrowserWindow,
  /** Keeps the page from covering the dialogs. */
  blocker: PageBlocker,
  /** The questions over the same page. */
  confirmation?: Pick<Confirmation, "end">,
) => {
  let open = 0;
  let last: Promise<unknown> = Promise.resolve();
  /** One after the other: a dialog that appears from under another one would get clicks that were meant for that. */
  const overPage = <Answer>(show: () => Promise<Answer>, isPageWaiting = false): Promise<Answer> => {
    confirmation?.end();
    open += 1;
    const answer = last
      .then(() => inputEnded(window))
      // a page that waits can do nothing meanwhile, nor answer the blocker
      // and a busy one can delay that until the user types in another window
      .then(() => (isPageWaiting ? undefined : blocker.block().then(() => inputEnded(window, blocker.cover))))
      .then(show)
      .finally(() => {
        open -= 1;
        if (window.isDestroyed()) return;
        blocker.unblock();
        if (window.isFocused()) window.webContents.focus();
      });
    last = answer.catch(() => {});
    return answer;
  };

  const chooseFile = <Answer extends object>(show: () => Promise<Answer>) =>
    overPage(async () => {
      const [answer, steps] = await timeDialog(show);
      return { ...answer, isHasty: steps < HASTY_STEPS };
    });

  const confirmFile = (id: string) => (filename: string, isPageWaiting?: boolean) => {
    const messages = currentBuiltInMessages(app);
    const cancel = 0;
    const yes = 1;
    const ask = async () => {
      const { response } = await dialog.showMessageBox(window, {
        type: "question",
        message: messages[id].replace("{filename}", () => filename),
        buttons: [messages["dialogs.cancelButton"], messages["dialogs.yesButton"]],
        defaultId: cancel,
        cancelId: cancel,
      });
      return response === yes;
    };
    return overPage(() => answerWhenRead(ask, (isAccepted) => !isAccepted), isPageWaiting);
  };

  return {
    isAnyOpen: () => open > 0,
    showAlert: (message: string) => overPage(() => dialog.showMessageBox(window, { type: "error", message })),
    // with a parent window, they block the clicks on a question that they may cover
    chooseTarget: (defaultPath?: string) => chooseFile(() => dialog.showSaveDialog(window, { defaultPath })),
    chooseSource: ({ properties, filters }: OpenDialogOptions = {}) =>
      chooseFile(() => dialog.showOpenDialog(window, { properties, filters })),
    confirmOverwrite: confirmFile("dialogs.confirmFileOverwrite"),
    /** For a file that was chosen in haste, or through a link. */
    confirmRead: confirmFile("dialogs.confirmFileRead"),
    /** For a new one. */
    confirmSave: confirmFile("dialogs.confirmFileSave"),
  };
};
