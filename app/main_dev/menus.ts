/** The application's menu and the wallet page's context menus, in the current language. */
import type { Menu } from "electron";
import type { Locale } from "#app/i18n/locales/index.ts";
import { initTemplate, inputMenu, type MenuActions, selectionMenu } from "./templates.ts";

/** Returns a function that shows the menus in a locale, which must have the texts of all items. */
export const createMenus = (menu: typeof Menu, actions: MenuActions): ((locale: Locale) => void) => {
  const { mainWindow: window } = actions;
  let current: Locale | undefined;

  window.webContents.on("context-menu", (_event, { isEditable, selectionText, x, y }) => {
    if (!current) return;
    if (isEditable) menu.buildFromTemplate(inputMenu(current)).popup({ window, x, y });
    else if (selectionText.trim()) menu.buildFromTemplate(selectionMenu(current)).popup({ window, x, y });
  });

  return (locale) => {
    current = locale;
    menu.setApplicationMenu(menu.buildFromTemplate(initTemplate(actions, locale)));
  };
};
