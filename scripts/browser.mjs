/** Opens pages that need a browser, but not the application, such as the gallery, in windows of Electron. */
import { dirname, join } from "node:path";
import { fileURLToPath } from "node:url";
import { _electron } from "playwright-core";
import { openDisplay } from "./display.mjs";
import { ensureElectron } from "./electron.mjs";

const emptyApplication = join(dirname(fileURLToPath(import.meta.url)), "../test/emptyApplication");

export const openBrowser = async () => {
  const env = { .../** @type {Record<string, string>} */ (process.env), ...(await openDisplay()) };
  const executablePath = await ensureElectron({ isLocal: true });
  const electron = await _electron.launch({ executablePath, args: [emptyApplication], env });
  return {
    /** Opens a window; one after the other. @param {{ width: number, height: number }} [size]  of the page */
    newPage: async (size = { width: 1280, height: 720 }) => {
      const opened = electron.waitForEvent("window");
      await electron.evaluate(({ BrowserWindow }) => {
        // a page that is behind another window must be drawn, too
        const window = new BrowserWindow({ webPreferences: { backgroundThrottling: false } });
        window.loadURL("about:blank");
      });
      const page = await opened;
      await page.setViewportSize(size);
      return page;
    },
    close: () => electron.close(),
  };
};
