/** The windows of the application: their sizes, and the permissions of their pages. */
import { join } from "node:path";
import { app, BrowserWindow, WebContentsView } from "electron";
import { DEX_LOCALPAGE } from "./dex.ts";
import { forbidNavigation } from "./permissions.ts";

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
      // the page's own message boxes would lie above the confirmation view
      disableDialogs: true,
    },
  });
  forbidNavigation(window.webContents);
  // the page could move a button of the confirmation view under the pointer
  window.webContents.on("content-bounds-updated", (event) => event.preventDefault());
  return window;
};

export const openConfirmationView = (isDebug: boolean): WebContentsView => {
  const view = new WebContentsView({
    webPreferences: { ...isolated, preload: join(here, "confirmation-preload.js"), devTools: isDebug },
  });
  forbidNavigation(view.webContents);
  return view;
};

/** An empty view, which lies between the wallet page and the confirmation view. */
export const openCover = (): WebContentsView => new WebContentsView();

export const openExchangeWindow = (): BrowserWindow => {
  const window = new BrowserWindow({
    width: 1440,
    height: 1000,
    show: false,
    autoHideMenuBar: true,
    icon: join(here, "ruzazi.png"),
    webPreferences: isolated,
  });
  forbidNavigation(window.webContents, (url) => new URL(url).origin === `http://${DEX_LOCALPAGE}`);
  return window;
};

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
