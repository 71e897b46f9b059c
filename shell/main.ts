/**
 * Runs an Electron application on Node and an installed Chromium: `require("electron")` answers this shell's own
 * module, which covers what the application uses of it. `scripts/start.mjs` starts it.
 */
import { readFileSync } from "node:fs";
import { createRequire } from "node:module";
import { join } from "node:path";
import { app, becomeReady, usesGpu } from "./app.ts";
import { type Browser, launchBrowser } from "./browser.ts";
import { electron } from "./electron.ts";
import { provideElectron } from "./provide.ts";
import { type PageServer, startServer } from "./server.ts";
import { pagePolicy } from "./session.ts";
import { setState } from "./state.ts";
import { watchTargets } from "./targets.ts";
import { offerPort, type UsbPort } from "./usb.ts";
import { shellVersions } from "./versions.ts";
import { expectFirstWindow } from "./window.ts";

export type ShellOptions = {
  /** The folder of the built application, with its `package.json`. */
  folder: string;
  /** What stands behind the program's name on the command line. */
  args: string[];
  chromium: string;
  headless: boolean;
  /** Lets tests attach to the pages. */
  inspectable: boolean;
  /** Has the pages find the USB device at this port, and no real ones. */
  openUsbPort?: () => Promise<UsbPort>;
};

export type Head = { browser: Browser; server: PageServer; close: () => Promise<void> };

/** Chromium takes most of the start's time: it may begin before the application is looked at. */
export const openHead = async ({ folder, chromium: program, headless, inspectable }: ShellOptions): Promise<Head> => {
  const server = await startServer(folder, import.meta.dirname, pagePolicy);
  const browser = launchBrowser({ program, url: server.frameUrl(0), headless, inspectable, hasGpu: !headless });
  const close = () => {
    server.close();
    return browser.end();
  };
  return { server, browser, close };
};

/** Runs the application's main script, and tells it when windows may be opened. */
export const runApplication = async (options: ShellOptions, head: Head): Promise<void> => {
  const { folder, args, openUsbPort } = options;
  if (openUsbPort) offerPort(openUsbPort);
  const { name, productName = name, version, main } = JSON.parse(readFileSync(join(folder, "package.json"), "utf8"));
  let { browser, server } = head;
  setState({ browser, server, folder, name: productName, version });
  process.argv = [process.execPath, folder, ...args];
  Object.assign(process.versions, shellVersions(options.chromium));
  // whoever read this process's output may be gone: that is no fault of the application's
  for (const stream of [process.stdout, process.stderr]) stream.on("error", () => {});
  provideElectron(electron);
  createRequire(join(folder, "package.json"))(`./${main}`);

  if (!usesGpu() && !options.headless) {
    await browser.end();
    browser = launchBrowser({
      program: options.chromium,
      url: server.frameUrl(0),
      headless: false,
      inspectable: options.inspectable,
      hasGpu: false,
    });
    setState({ browser, server, folder, name: productName, version });
  }
  let isOpen = false;
  const opened = expectFirstWindow().then(() => {
    isOpen = true;
  });
  watchTargets(browser);
  browser.ended.then(() => {
    if (isOpen) return app.quit();
    console.error("Chromium ended before it opened a window.");
    process.exit(1);
  });
  for (const signal of ["SIGINT", "SIGTERM", "SIGHUP"] as const) process.once(signal, () => app.quit());
  // the application prepares its windows while Chromium is still starting
  becomeReady();
  await opened;
};
