/** Entry of the main process: opens the wallet window. */
import { join } from "node:path";
import { app, BrowserWindow } from "electron";

const openWindow = async (): Promise<void> => {
  const window = new BrowserWindow({
    width: 1192,
    height: 790,
    minWidth: 350,
    minHeight: 299,
    show: false,
    title: `Quelmont - ${app.getVersion()}`,
    icon: join(import.meta.dirname, "icon.png"),
    webPreferences: { contextIsolation: true, nodeIntegration: false },
  });
  window.webContents.on("did-finish-load", () => {
    window.show();
    window.focus();
  });
  await window.loadFile(join(import.meta.dirname, "dist/app.html"));
};

app.whenReady().then(openWindow);
