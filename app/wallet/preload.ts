/**
 * Runs in the wallet window before the page, isolated from it, and publishes the bridge's objects to the page. The only
 * module of the bridge that knows the desktop shell.
 */
import { clipboard, contextBridge, ipcRenderer, shell } from "electron";
import { errorReport, onUnhandledError } from "#app/helpers/errors.ts";
import { escapeLogText } from "./callLog.ts";
import { externalFetch } from "./externalFetch.ts";
import { createBridge } from "./index.ts";
import { connectMainProcess } from "./mainProcess.ts";

const main = connectMainProcess(ipcRenderer);

// whatever the bridge fetches passes the window's request filter and proxy
globalThis.fetch = externalFetch(main);

const logUnhandled = (what: string, error: unknown) =>
  main.notify("main-log", "error", escapeLogText(`Bridge, ${what}: ${errorReport(error, true)}`));
// Node reports what fails in its own callbacks, the window everything else
process.on("uncaughtException", (error) => logUnhandled("uncaught error", error));
process.on("unhandledRejection", (error) => logUnhandled("unhandled rejection", error));
if ("addEventListener" in globalThis) onUnhandledError(logUnhandled);

const api = createBridge(main, { clipboard, openExternal: (url) => shell.openExternal(url) });

try {
  for (const [name, object] of Object.entries(api)) contextBridge.exposeInMainWorld(name, object);
} catch {
  // without isolation the page shares this window
  Object.assign(window, api);
}
