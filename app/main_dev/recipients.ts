import type { PageEvents, Recipient } from "#app/constants/channels.ts";
import { log } from "./logging.ts";

/** The members of the wallet window that the program supervision needs. */
export type WalletWindow = {
  webContents: Recipient<PageEvents>;
  /** Resolves when the user has closed the message. */
  showAlert: (text: string) => Promise<unknown>;
  /** Closes the window in the usual way: the page is asked first. */
  close: () => void;
};

/** Sends an event to the wallet page. If the page no longer exists, only writes a line to the log. */
export const sendToPage = <C extends keyof PageEvents>(
  page: Recipient<PageEvents>,
  channel: C,
  ...args: Parameters<PageEvents[C]>
): void => {
  try {
    page.send(channel, ...args);
  } catch (error) {
    log("warn", `The wallet page did not get ${channel}: ${error}`);
  }
};
