/** The window of the exchange's own page. */
import type { BrowserWindow } from "electron";
import { isClick, isKey } from "./clicks.ts";

export type ExchangeWindow = { show: (address: string) => Promise<void>; close: () => void };

/**
 * @param open returns a hidden window, which shares nothing with the one before it
 * @param openExternal opens a link in the system's browser
 * @param isUsed whether the user works with the application: the window would take the keyboard from another program
 */
export const createExchangeWindow = (
  open: () => Promise<BrowserWindow>,
  openExternal: (url: string) => void,
  isUsed: () => boolean,
): ExchangeWindow => {
  let current: BrowserWindow | undefined;

  return {
    show: async (address) => {
      const window = await open();
      current?.destroy();
      current = window;
      window.once("ready-to-show", () => (isUsed() ? window.show() : window.showInactive()));
      window.once("closed", () => {
        if (current === window) current = undefined;
      });
      window.webContents.on("before-input-event", (event, { type, key }) => {
        if (key !== "F5") return;
        event.preventDefault();
        if (type === "keyDown") window.webContents.reload();
      });
      // the page could keep its window open, without a word to the user
      window.webContents.on("will-prevent-unload", (event) => event.preventDefault());
      // one link for each click or key press, and none without: the page could tell the address what it knows
      let wasUsed = false;
      window.webContents.on("input-event", (_event, { type }) => {
        wasUsed ||= isClick(type) || isKey(type);
      });
      // later, the browser would get what the user types in the wallet
      window.on("blur", () => {
        wasUsed = false;
      });
      window.webContents.setWindowOpenHandler(({ url }) => {
        // `pageBlocker.ts` opens an empty address to use up a click
        if (wasUsed && url !== "about:blank") openExternal(url);
        wasUsed = false;
        return { action: "deny" };
      });
      await window.loadURL(`http://${address}`);
    },
    close: () => current?.destroy(),
  };
};
