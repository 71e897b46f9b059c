/**
 * Runs in the wallet window before the page, isolated from it, and exposes the bridge's objects to the page. The only
 * module of the bridge that imports Electron.
 */

import { join } from "node:path";
import { contextBridge, ipcRenderer, shell, webFrame } from "electron";
import { translationsIn } from "#app/config/translations.ts";
import { errorReport } from "#app/helpers/errors.ts";
import { REMOVE_FUNCTIONS } from "#app/helpers/removedFunctions.ts";
import { onConsoleError, onUncaughtError } from "#app/helpers/uncaughtErrors.ts";
import { readTranslationsWith } from "#app/i18n/locales/index.ts";
import { escapeLogText } from "./callLog.ts";
import { externalFetch } from "./externalFetch.ts";
import { createBridge } from "./index.ts";
import { connectMainProcess } from "./mainProcess.ts";

readTranslationsWith(translationsIn(join(import.meta.dirname, "tables")));
const main = connectMainProcess(ipcRenderer);

// so that the request filter and the proxy apply
globalThis.fetch = externalFetch(main);

const logBridgeError = (text: string) => main.notify("main-log", "error", escapeLogText(`Bridge: ${text}`));
const logUncaught = (what: string, error: unknown) => logBridgeError(`${what}: ${errorReport(error, true)}`);
onConsoleError(logBridgeError);
// errors in Node's own callbacks reach `process`, all others the window
process.on("uncaughtException", (error) => logUncaught("Uncaught error", error));
process.on("unhandledRejection", (error) => logUncaught("Unhandled rejection", error));
onUncaughtError(logUncaught);

void webFrame.executeJavaScript(REMOVE_FUNCTIONS);

const takeClick = () => {
  const { isActive } = navigator.userActivation;
  // refused, but uses up the click
  open("");
  return isActive;
};

const api = createBridge(main, { openExternal: (url) => shell.openExternal(url), takeClick });

try {
  for (const [name, object] of Object.entries(api)) contextBridge.exposeInMainWorld(name, object);
} catch {
  // without context isolation, the page shares this window
  Object.assign(window, api);
}
