/** The window of the exchange's own page. */
import { setTimeout as pause } from "node:timers/promises";
import type { BrowserWindow } from "electron";
import { watchUse } from "./clicks.ts";
import { closeFieldLists, closeLists, closeListsOnBlur } from "./pageBlocker.ts";

export type ExchangeWindow = {
  show: (address: string) => Promise<void>;
  close: () => void;
  /**
   * Closes the page's lists, which could lie over a question of the wallet, or the whole window if the page doesn't answer. The page
   * notices that, and could speak like a screen reader: it stays silent until the user comes back.
   */
  uncoverWallet: () => Promise<void>;
};

/** By then, the page has usually drawn itself. */
const DRAWING_MS = 1_000;

/**
 * A link opens within this time after the click on it. Later, the user may be on the way to the wallet, and the browser would get what
 * he types there.
 */
const LINK_MS = 1_000;

/** A busy page can keep its lists open for so long. */
const PATIENCE_MS = 5_000;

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
      let hasAppeared = false;
      const appear = () => {
        if (window.isDestroyed() || hasAppeared) return;
        hasAppeared = true;
        if (isUsed()) window.show();
        else window.showInactive();
      };
      window.once("ready-to-show", appear);
      // a page that draws itself later would take the keyboard while the user types in the wallet
      setTimeout(appear, DRAWING_MS);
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
      const takeUse = watchUse(window);
      closeListsOnBlur(window);
      window.on("focus", () => window.webContents.setAudioMuted(false));
      window.webContents.setWindowOpenHandler(({ url }) => {
        // `pageBlocker.ts` opens an empty address to use up a click
        if (takeUse(LINK_MS) && url !== "about:blank") openExternal(url);
        return { action: "deny" };
      });
      await window.loadURL(`http://${address}`);
    },
    close: () => current?.destroy(),
    uncoverWallet: async () => {
      const window = current;
      if (!window || window.isDestroyed()) return;
      window.webContents.setAudioMuted(true);
      const closing = closeLists(window.webContents).then(() => {
        if (!window.isDestroyed()) closeFieldLists(window.webContents);
        return true;
      });
      const isClosed = await Promise.race([closing, pause(PATIENCE_MS, false)]).catch(() => false);
      if (!isClosed && !window.isDestroyed()) window.destroy();
    },
  };
};
