/** The items of the menus, and their click handlers. */
import type { BaseWindow, BrowserWindow, MenuItemConstructorOptions, WebContentsView } from "electron";
import type { GrpcVersions } from "#app/constants/channels.ts";
import type { Locale } from "#app/i18n/locales/index.ts";
import { sendToPage } from "./recipients.ts";

type Item = MenuItemConstructorOptions;

/**
 * What the menus act on. The caller supplies the windows and handlers, and each platform's
 * template takes just the members that it needs.
 */
export type MenuActions = {
  mainWindow: BrowserWindow;
  confirmView: WebContentsView;
  /** Asks the page whether the application may close. */
  requestClose: () => void;
  loadTranslation: () => void;
};

/**
 * One object shared by several menus, so code that changes it in one template would change it in
 * the others.
 */
const separator: Item = { type: "separator" };

// The exchange's window has the same menu as the wallet's: these items act on the window in which they are used.
type Click = NonNullable<Item["click"]>;
/**
 * Electron passes the window in which the item was used. The default parameter applies when that
 * is undefined, for example when no window has the focus, and then the main window is switched. A
 * window in full screen returns true from isFullScreen and so leaves it.
 */
const toggleFullScreen =
  (mainWindow: BaseWindow): Click =>
  (_item, window = mainWindow) =>
    window.setFullScreen(!window.isFullScreen());
/**
 * Closes just the window in which the item was used: from the exchange's window, the wallet's
 * stays open.
 */
const close =
  (mainWindow: BaseWindow): Click =>
  (_item, window = mainWindow) =>
    window.close();

/**
 * Items with a role are carried out by Electron or macOS itself, and their label only replaces the
 * default text. Quit has a click handler instead of the role, so that the page is asked before the
 * application closes. The labels are read while the template is built, so another language shows
 * only after building it again.
 */
const darwinTemplate = ({ mainWindow, requestClose, loadTranslation }: MenuActions, { messages }: Locale): Item[] => [
  {
    label: messages["appMenu.quelmont"],
    submenu: [
      {
        label: messages["appMenu.aboutQuelmont"],
        // Goes to the wallet's page even when the item is used in another window, because the
        // handler ignores the window that Electron passes.
        click: () => sendToPage(mainWindow.webContents, "show-about-modal"),
      },
      separator,
      { label: messages["appMenu.services"], role: "services", submenu: [] },
      separator,
      { label: messages["appMenu.hideQuelmont"], accelerator: "Command+H", role: "hide" },
      { label: messages["appMenu.hideOthers"], accelerator: "Command+Shift+H", role: "hideOthers" },
      { label: messages["appMenu.showAll"], role: "unhide" },
      separator,
      { label: messages["appMenu.quit"], accelerator: "Command+Q", click: requestClose },
    ],
  },
  {
    label: messages["appMenu.edit"],
    submenu: [
      { label: messages["appMenu.undo"], accelerator: "Command+Z", role: "undo" },
      { label: messages["appMenu.redo"], accelerator: "Shift+Command+Z", role: "redo" },
      separator,
      { label: messages["appMenu.cut"], accelerator: "Command+X", role: "cut" },
      { label: messages["appMenu.copy"], accelerator: "Command+C", role: "copy" },
      { label: messages["appMenu.paste"], accelerator: "Command+V", role: "paste" },
      { label: messages["appMenu.selectAll"], accelerator: "Command+A", role: "selectAll" },
    ],
  },
  {
    label: messages["appMenu.view"],
    submenu: [
      { label: "Toggle Full Screen", accelerator: "Ctrl+Command+F", click: toggleFullScreen(mainWindow) },
      { label: messages["appMenu.loadCustomTranslation"], click: loadTranslation },
    ],
  },
  {
    label: messages["appMenu.window"],
    submenu: [
      { label: messages["appMenu.minimize"], accelerator: "Command+M", role: "minimize" },
      { label: messages["appMenu.close"], accelerator: "Command+W", role: "close" },
      separator,
      { label: messages["appMenu.bringAllFront"], role: "front" },
    ],
  },
];

/**
 * The menu for Windows and Linux. It has no edit menu, and Close acts on the window directly
 * instead of calling requestClose.
 */
const regularTemplate = ({ mainWindow, confirmView, loadTranslation }: MenuActions, { messages }: Locale): Item[] => [
  {
    label: messages["appMenu.file"],
    submenu: [{ label: "&Close", accelerator: "Ctrl+W", click: close(mainWindow) }],
  },
  {
    label: messages["appMenu.view"],
    submenu: [
      { label: messages["appMenu.toggleFullScreen"], accelerator: "F11", click: toggleFullScreen(mainWindow) },
      {
        label: messages["appMenu.reloadUI"],
        accelerator: "F5",
        // F5 does not reload the web contents: the page receives a message and carries out the
        // request itself.
        click: () => sendToPage(mainWindow.webContents, "app-reload-requested"),
      },
      {
        label: messages["appMenu.developerTools"],
        accelerator: "Alt+Ctrl+I",
        click: () => mainWindow.webContents.toggleDevTools(),
      },
      {
        label: messages["appMenu.developerToolsConfWindow"],
        // The confirmation view has web contents of its own, so the item above can't open its
        // developer tools.
        click: () => confirmView.webContents.toggleDevTools(),
      },
      { label: messages["appMenu.loadCustomTranslation"], click: loadTranslation },
    ],
  },
];

/**
 * Returns plain descriptions, from which the caller still has to build a menu. Every platform but
 * macOS gets the regular template.
 */
export const initTemplate = (actions: MenuActions, locale: Locale): Item[] =>
  process.platform === "darwin" ? darwinTemplate(actions, locale) : regularTemplate(actions, locale);

/** The context menu of a text field. */
export const inputMenu = ({ messages }: Locale): Item[] => [
  { label: messages["appMenu.cut"], role: "cut" },
  { label: messages["appMenu.copy"], role: "copy" },
  { label: messages["appMenu.paste"], role: "paste" },
  separator,
  { label: messages["appMenu.selectAll"], role: "selectAll" },
];

/** The context menu of selected text. */
export const selectionMenu = ({ messages }: Locale): Item[] => [
  { label: messages["appMenu.copy"], role: "copy" },
  separator,
  { label: messages["appMenu.selectAll"], role: "selectAll" },
];

/**
 * Both versions are null until setGrpcVersions is called.
 */
let grpcVersions: GrpcVersions = { requiredVersion: null, walletVersion: null };

export const getGrpcVersions = (): GrpcVersions => grpcVersions;
/**
 * Replaces the whole object, so both versions must be given together. Whoever kept an earlier
 * result of getGrpcVersions still sees the old values.
 */
export const setGrpcVersions = (versions: GrpcVersions): void => {
  grpcVersions = versions;
};
