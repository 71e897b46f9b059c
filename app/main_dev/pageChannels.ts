/**
 * The main process's end of the channels, and the only module that uses `ipcMain`: a handler registered here answers
 * only the page for which it is meant, and its errors are returned as values.
 */

import { types } from "node:util";
import type { IpcMain, WebContents, WebFrameMain } from "electron";
import type { Invocations, Notices, RequestReply, Requests, ViewNotices } from "#app/constants/channels.ts";
import { errorText, isProgrammingError } from "#app/helpers/errors.ts";
import { log, logError } from "./logging.ts";
import { isPage, pages } from "./pages.ts";

type Channels = Record<string, (...args: never[]) => unknown>;

/** One handler for each channel of a table. Any of them may be asynchronous. */
export type Handlers<Table extends Channels> = {
  [Channel in keyof Table]: (
    ...args: Parameters<Table[Channel]>
  ) => ReturnType<Table[Channel]> | Promise<ReturnType<Table[Channel]>>;
};

type Sender = { sender: WebContents; senderFrame: WebFrameMain | null };
type Work = (...args: unknown[]) => unknown;

export type PageHandlers = {
  requests: Handlers<Requests>;
  invocations: Handlers<Invocations>;
  notices: Handlers<Notices>;
};

/** Channels that reject instead of returning an error value. */
const raising = new Set<string>(["show-save-dialog", "show-open-dialog"] satisfies (keyof Invocations)[]);

/** Other errors, like that of a request that took too long, would arrive as an empty record, and pass for an answer. */
const asError = (failure: unknown): Error => (types.isNativeError(failure) ? failure : new Error(errorText(failure)));

/** An empty document in the same frame has the same bridge, so the address counts, too. */
const isFrom = (contents: WebContents, page: string, { sender, senderFrame }: Sender): boolean =>
  sender === contents && senderFrame === contents.mainFrame && isPage(page, senderFrame.url);

const entries = (handlers: object) => Object.entries(handlers) as [string, Work][];

/**
 * Returns a function that tells whether the wallet page is blocked by a synchronous request.
 * @param onMessage called for each message of the wallet page, which proves that it responds
 */
export const registerPageChannels = (
  ipcMain: Pick<IpcMain, "on" | "handle">,
  walletPage: WebContents,
  { requests, invocations, notices }: PageHandlers,
  onMessage: () => void = () => {},
): (() => boolean) => {
  let waiting = 0;
  const admits = (channel: string, event: Sender): boolean => {
    const isAdmitted = isFrom(walletPage, pages.wallet, event);
    if (isAdmitted) onMessage();
    else log("error", `Refused ${channel}: it did not come from the wallet page`);
    return isAdmitted;
  };

  for (const [channel, work] of entries(requests)) {
    ipcMain.on(channel, async (event, ...args) => {
      let reply: RequestReply = { error: new Error(`Refused ${channel}`) };
      waiting += 1;
      try {
        if (admits(channel, event)) reply = { answer: await work(...args) };
      } catch (error) {
        logError(`Error answering ${channel}`, error);
        reply = { error: asError(error) };
      }
      waiting -= 1;
      // without a return value the page would wait for ever
      event.returnValue = reply;
    });
  }

  for (const [channel, work] of entries(invocations)) {
    ipcMain.handle(channel, async (event, ...args) => {
      try {
        if (!admits(channel, event)) throw new Error(`Refused ${channel}`);
        return await work(...args);
      } catch (error) {
        if (isProgrammingError(error)) logError(`Error answering ${channel}`, error);
        if (raising.has(channel)) throw error;
        return asError(error);
      }
    });
  }

  for (const [channel, work] of entries(notices)) {
    ipcMain.on(channel, async (event, ...args) => {
      try {
        if (admits(channel, event)) await work(...args);
      } catch (error) {
        logError(`Error after ${channel}`, error);
      }
    });
  }
  return () => waiting > 0;
};

const refusals: Readonly<Record<keyof ViewNotices, string>> = {
  "confirmation-dialog-reply": "Confirmation reply came from incorrect sender webcontents",
  "confirmation-dialog-error": "Confirmation error came from incorrect sender webcontents",
  "set-confirmation-dialog-height": "Confirmation height came from incorrect sender webcontents",
};

export const registerViewChannels = (
  ipcMain: Pick<IpcMain, "on">,
  view: WebContents,
  notices: Handlers<ViewNotices>,
): void => {
  for (const [channel, work] of entries(notices)) {
    ipcMain.on(channel, (event, ...args) => {
      if (isFrom(view, pages.confirmation, event)) work(...args);
      else log("error", refusals[channel as keyof ViewNotices]);
    });
  }
};
