/** The windows of the application: their sizes, and the permissions of their pages. */
import { join } from "node:path";
import { app, BrowserWindow, type Session, WebContentsView } from "electron";
import { pages } from "./pages.ts";
import { keepPage } from "./permissions.ts";

const here = import.meta.dirname;

const isolated = { contextIsolation: true, nodeIntegration: false };

const ownWindow = () => ({
  minWidth: 350,
  minHeight: 299,
  title: `Quelmont - ${app.getVersion()}`,
  icon: join(here, "icon.png"),
});

/** Some window managers give a window the focus before it is visible again, which Electron overlooks. */
const focusWhenRestored = (window: BrowserWindow) => window.on("restore", () => window.focus());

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
      // its dialogs would show the page's text over the confirmation view, and take what the user types for something else
      disableBlinkFeatures: "FileSystemAccessLocal",
      disableDialogs: true,
    },
  });
  keepPage(window.webContents, pages.wallet, () => window.isFocused());
  return focusWhenRestored(window);
};

export const openConfirmationView = (isDebug: boolean): WebContentsView => {
  const view = new WebContentsView({
    webPreferences: { ...isolated, preload: join(here, "confirmation-preload.js"), devTools: isDebug },
  });
  keepPage(view.webContents, pages.confirmation);
  return view;
};

/** An empty view, which lies between the wallet page and the confirmation view. */
export const openCover = (): WebContentsView => new WebContentsView();

export const openExchangeWindow = (session: Session): BrowserWindow => {
  const window = new BrowserWindow({
    width: 1440,
    height: 1000,
    show: false,
    autoHideMenuBar: true,
    title: "Exchange",
    icon: join(here, "ruzazi.png"),
    // its file dialogs would take what the user types for the page
    webPreferences: { ...isolated, session, disableBlinkFeatures: "FileSystemAccessLocal" },
  });
  // with the wallet's title, the page could pass for the wallet, and show an address of its own for payments to the user
  window.on("page-title-updated", (event) => event.preventDefault());
  return focusWhenRestored(window);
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
  // keeps the title with the version
  window.on("page-title-updated", (event) => event.preventDefault());
  void window.loadURL(page);
  return window;
};
