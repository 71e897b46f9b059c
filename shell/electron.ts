/** The module that `require("electron")` returns in the main process. */
import type * as Electron from "electron";
import { app } from "./app.ts";
import { dialog } from "./dialog.ts";
import { ipcMain } from "./ipc.ts";
import { ShellMenu } from "./menu.ts";
import { openExternal } from "./open.ts";
import { powerMonitor } from "./power.ts";
import { defaultSession, net } from "./session.ts";
import { ShellView, ShellWindow } from "./window.ts";

const shell: Pick<Electron.Shell, "openExternal"> = { openExternal };

/** Chromium always stores compiled scripts here, since its pages come over HTTP. */
const protocol: Pick<Electron.Protocol, "registerSchemesAsPrivileged"> = { registerSchemesAsPrivileged: () => {} };

export const electron = {
  app,
  BrowserWindow: ShellWindow,
  WebContentsView: ShellView,
  Menu: ShellMenu,
  dialog,
  ipcMain,
  net,
  powerMonitor,
  protocol,
  session: { defaultSession },
  shell,
} satisfies Partial<Record<keyof typeof Electron, unknown>>;
