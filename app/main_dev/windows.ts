/** The windows of the application: their sizes, and the permissions of their pages. */
import { join } from "node:path";
import { app, BrowserWindow, WebContentsView } from "electron";

const here = import.meta.dirname;
export const pages = {
  wallet: join(here, "dist/app.html"),
  confirmation: join(here, "dist/confirmation-dialog.html"),
  secondInstance: join(here, "staticPages/secondInstance.html"),
  startFailed: join(here, "staticPages/startFailed.html"),
};

const isolated = { contextIsolation: true, nodeIntegration: false };

const ownWindow = () => ({
  minWidth: 350,
  minHeight: 299,
  title: `Quelmont - ${app.getVersion()}`,
  icon: join(here, "icon.png"),
});

export const openWalletWindow = (): BrowserWindow => {
  const window = new BrowserWindow({
    ...ownWindow(),
    width: 1192,
    height: 790,
    show: false,
    webPreferences: {
      ...isolated,
      preload: join(here, "preload.js"),
      // Node integration for the bridge, which uses files and daemons
      sandbox: false,
      webSecurity: true,
      devTools: true,
    },
  });
  // any other page in this window would get access to the bridge, for example a dropped file or a link's own window
  window.webContents.on("will-navigate", (event) => event.preventDefault());
  window.webContents.setWindowOpenHandler(() => ({ action: "deny" }));
  return window;
};

export const openConfirmationView = (isDebug: boolean): WebContentsView =>
  new WebContentsView({
    webPreferences: { ...isolated, preload: join(here, "confirmation-preload.js"), devTools: isDebug },
  });

export const openExchangeWindow = (): BrowserWindow =>
  new BrowserWindow({
    width: 1440,
    height: 1000,
    show: false,
    autoHideMenuBar: true,
    icon: join(here, "ruzazi.png"),
    webPreferences: isolated,
  });

/** A small window that only shows an error at the start. */
export const openNotice = (page: string): BrowserWindow => {
  const window = new BrowserWindow({
    ...ownWindow(),
    width: 575,
    height: 275,
    resizable: false,
    autoHideMenuBar: true,
    webPreferences: isolated,
  });
  window.setMenuBarVisibility(false);
  void window.loadFile(page);
  return window;
};
