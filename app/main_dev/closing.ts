/**
 * Asks the wallet page before the application closes: something may be running that the user should know of. If the
 * page has crashed, never loaded or does not respond, the application shuts down without it.
 */
import type { BrowserWindow } from "electron";
import { log } from "./logging.ts";
import { sendToPage } from "./recipients.ts";

export type Closing = {
  request: () => void;
  /** Called for every message of the page, which proves that it responds. */
  noteLife: () => void;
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

  const awaitLife = () => {
    unanswered = setTimeout(() => {
      if (isPageWaiting()) awaitLife();
      else endWithoutPage("does not answer");
    }, timeoutMs);
  };

  const noteLife = () => {
    clearTimeout(unanswered);
    unanswered = undefined;
  };

  const request = () => {
    if (!hasLoaded) return endWithoutPage("was never loaded");
    if (window.webContents.isCrashed()) return endWithoutPage("is gone");
    // the page sends a message at once, whatever it decides
    if (!unanswered) awaitLife();
    sendToPage(window.webContents, "check-can-close");
  };

  window.webContents.on("did-finish-load", () => {
    hasLoaded = true;
  });
  window.on("close", (event) => {
    event.preventDefault();
    request();
  });
  return { request, noteLife };
};
