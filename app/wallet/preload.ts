/**
 * Runs in the wallet window before the page, isolated from it, and publishes the bridge's objects to the page. The only
 * module of the bridge that knows the desktop shell.
 */
import { clipboard, contextBridge, ipcRenderer, shell } from "electron";
import { externalFetch } from "./externalFetch.ts";
import { createBridge } from "./index.ts";
import { connectMainProcess } from "./mainProcess.ts";

const main = connectMainProcess(ipcRenderer);

// whatever the bridge fetches passes the window's request filter and proxy
globalThis.fetch = externalFetch(main);

const api = createBridge(main, { clipboard, openExternal: (url) => shell.openExternal(url) });

try {
  for (const [name, object] of Object.entries(api)) contextBridge.exposeInMainWorld(name, object);
} catch {
  // without isolation the page shares this window
  Object.assign(window, api);
}
