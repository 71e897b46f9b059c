/**
 * Every wish to close the application asks the wallet page first: something may be running that the user should know
 * of. A page that is gone, never came or gives no sign of life is not asked: the application then shuts down by itself.
 */
import type { BrowserWindow } from "electron";
import { log } from "./logging.ts";
import { sendToPage } from "./recipients.ts";

export type Closing = {
  request: () => void;
  /** The page did something: it is alive. */
  noteLife: () => void;
};

export type ClosingOptions = {
  shutDown: () => void;
  /** Whether the page stands still for an answer of ours. */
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
    // whatever the page decides, it says something at once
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
