import type { PageEvents, Recipient } from "#app/constants/channels.ts";
import { log } from "./logging.ts";

/** The wallet window, as far as the programs' supervision needs it. */
export type WalletWindow = {
  webContents: Recipient<PageEvents>;
  /** Done when the user has closed the message. */
  showAlert: (text: string) => Promise<unknown>;
  /** Takes the ordinary road: the page is asked first. */
  close: () => void;
};

/** Sends an event to the wallet page. A page that is gone ends in a line of the log, never in a crash. */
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
