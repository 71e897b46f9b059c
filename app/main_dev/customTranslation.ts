/** The current language, and the user's own texts that override it. They are kept until the process exits. */

import type { App, Dialog } from "electron";
import { getGlobalCfg } from "#app/config/index.ts";
import { LOCALE } from "#app/constants/config.ts";
import { errorMessage } from "#app/helpers/errors.ts";
import { followLinks, readRegularFile } from "#app/helpers/files.ts";
import staticDefaults from "#app/i18n/extracted/static/index.ts";
import {
  appLocaleFromSystemLocale,
  en,
  type Locale,
  localeOf,
  type Messages,
  messagesFrom,
  withMessages,
} from "#app/i18n/locales/index.ts";
import { log } from "./logging.ts";

/** The last table that was loaded for each locale key. */
const customMessages = new Map<string, Messages>();

/** The configured locale. An unknown key is replaced by the system's locale. */
const getCurrentLocale = (app: Pick<App, "getLocale">): Locale => {
  const config = getGlobalCfg();
  const key = config.get(LOCALE, "");
  const known = localeOf(key);
  if (known) return known;
  const newKey = appLocaleFromSystemLocale(app.getLocale());
  log("error", `Locale ${key} not found. Switching to locale ${newKey}.`);
  config.set(LOCALE, newKey);
  return localeOf(newKey) ?? en;
};

/** The user's texts for the configured locale. */
export const getCustomTranslationMessages = (): Messages | undefined =>
  customMessages.get(getGlobalCfg().get(LOCALE, ""));

const withoutEmpty = (messages: Messages = {}): Messages =>
  Object.fromEntries(Object.entries(messages).filter(([, text]) => text));

/** The locale's texts for menus and dialogs: English where they are missing, overridden by the user's own. */
export const withAllMessages = (locale: Locale = en, custom = customMessages.get(locale.key)): Locale =>
  withMessages(locale, { ...staticDefaults, ...withoutEmpty(locale.messages), ...withoutEmpty(custom) });

export const currentLocalePlusCustomMsgs = (app: Pick<App, "getLocale">): Locale =>
  withAllMessages(getCurrentLocale(app));

/** Without the user's texts, for questions: whoever wrote the file that the user loaded could have them ask something else. */
export const currentBuiltInMessages = (app: Pick<App, "getLocale">): Messages =>
  withAllMessages(getCurrentLocale(app), {}).messages;

/** Lets the user choose a file of texts for the current locale; returns the locale's key when a file was accepted. */
export const loadCustomTranslation = async (
  app: Pick<App, "getLocale">,
  dialog: Pick<Dialog, "showOpenDialog" | "showErrorBox">,
): Promise<string | undefined> => {
  try {
    const { canceled, filePaths } = await dialog.showOpenDialog({
      filters: [
        { name: "JSON files", extensions: ["json"] },
        { name: "All files", extensions: ["*"] },
      ],
    });
    const [file] = filePaths;
    if (canceled || !file) return undefined;
    // the page gets the texts, and a link from somebody else could lead to any file of the user
    const place = followLinks(file);
    if (place !== file) throw new Error(`${file} leads to ${place}. Please choose that file itself.`);
    const messages = messagesFrom(JSON.parse(readRegularFile(file).toString()));
    const { key } = getCurrentLocale(app);
    customMessages.set(key, messages);
    return key;
  } catch (error) {
    dialog.showErrorBox("Error loading translation file", errorMessage(error));
    return undefined;
  }
};
