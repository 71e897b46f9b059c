/**
 * The window of the exchange's own page. It is created hidden and shown on demand; one that the user closes is
 * replaced.
 */
import type { BrowserWindow } from "electron";

export type ExchangeWindow = { show: (address: string) => Promise<void> };

/**
 * @param openExternal opens a link in the system's browser
 * @param isEnding whether the application is exiting: a new window would keep it open
 */
export const createExchangeWindow = (
  open: () => BrowserWindow,
  openExternal: (url: string) => void,
  isEnding: () => boolean,
): ExchangeWindow => {
  const create = () => {
    const window = open();
    window.once("ready-to-show", () => window.show());
    window.once("closed", () => {
      if (!isEnding()) current = create();
    });
    window.webContents.on("before-input-event", (event, { type, key }) => {
      if (key !== "F5") return;
      event.preventDefault();
      if (type === "keyDown") window.webContents.reload();
    });
    window.webContents.setWindowOpenHandler(({ url }) => {
      openExternal(url);
      return { action: "deny" };
    });
    return window;
  };

  let current = create();
  return {
    show: async (address) => {
      // Electron considers a minimised window hidden
      if (current.isMinimized()) current.restore();
      const isShown = current.isVisible();
      await current.loadURL(`http://${address}`);
      if (isShown) current.focus();
    },
  };
};
