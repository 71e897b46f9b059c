/**
 * The application quits in three steps: this module asks the page, `stopPrograms.ts` stops the daemons, and `exit.ts` ends
 * the process.
 *
 * The page is asked first, because something may be running that the user should know of. If it has crashed, never loaded
 * or does not respond, the application shuts down without it.
 */
import type { BrowserWindow } from "electron";
import { log } from "./logging.ts";
import { sendToPage } from "./recipients.ts";

export type Closing = {
  request: () => void;
  /** Called for every message of the page, which proves that it responds. */
  onPageMessage: () => void;
};

export type ClosingOptions = {
  shutDown: () => void;
  /** Whether the page is blocked by a synchronous request to the main process. */
  isPageWaiting: () => boolean;
  timeoutMs?: number;
};

export const askPageBeforeClosing = (
  window: Pick<BrowserWindow, "on" | "webContents">,
  { shutDown, isPageWaiting, timeoutMs = 10_000 }: ClosingOptions,
): Closing => {
  let hasLoaded = false;
  let unanswered: NodeJS.Timeout | undefined;

  const endWithoutPage = (state: string) => {
    log("warn", `The wallet page ${state}. Shutting down without it.`);
    shutDown();
  };

  const waitForPage = () => {
    unanswered = setTimeout(() => {
      if (isPageWaiting()) waitForPage();
      else endWithoutPage("does not answer");
    }, timeoutMs);
  };

  const onPageMessage = () => {
    clearTimeout(unanswered);
    unanswered = undefined;
  };

  const request = () => {
    if (!hasLoaded) return endWithoutPage("was never loaded");
    if (window.webContents.isCrashed()) return endWithoutPage("is gone");
    // the page sends a message at once, whatever it decides
    if (!unanswered) waitForPage();
    sendToPage(window.webContents, "check-can-close");
  };

  window.webContents.on("did-finish-load", () => {
    hasLoaded = true;
  });
  window.on("close", (event) => {
    event.preventDefault();
    request();
  });
  return { request, onPageMessage };
};
