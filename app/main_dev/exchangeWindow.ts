/** The window of the exchange's own page. It is made when it is first wanted, and anew after the user closed it. */
import type { BrowserWindow } from "electron";

export type ExchangeWindow = { show: (address: string) => Promise<void> };

/** @param openExternal shows an address that the page wants to open in the system's browser */
export const createExchangeWindow = (
  open: () => BrowserWindow,
  openExternal: (url: string) => void,
): ExchangeWindow => {
  let current: BrowserWindow | undefined;

  const create = () => {
    const window = open();
    window.once("ready-to-show", () => window.show());
    window.once("closed", () => {
      current = undefined;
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

  return {
    show: async (address) => {
      current ??= create();
      const isShown = current.isVisible();
      await current.loadURL(`http://${address}`);
      if (isShown) current?.focus();
    },
  };
};
