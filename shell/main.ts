/**
 * Runs an Electron application on Node and an installed Chromium: `require("electron")` returns this shell's own
 * module, which implements the functions that the application uses. `scripts/start.mjs` starts it.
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
  /** The command-line arguments after the program's name. */
  args: string[];
  chromium: string;
  headless: boolean;
  /** Lets tests attach to the pages. */
  inspectable: boolean;
  /** Offers the simulated USB device at this port to the pages, instead of real ones. */
  openUsbPort?: () => Promise<UsbPort>;
};

export type Head = { browser: Browser; server: PageServer; close: () => Promise<void> };

/** The first window gets its URL over Chromium's pipe. */
const EMPTY_PAGE = "data:text/html,";

/** Starts Chromium first, because it takes most of the start's time. */
export const openHead = async ({ folder, chromium: program, headless, inspectable }: ShellOptions): Promise<Head> => {
  const server = await startServer(folder, import.meta.dirname, pagePolicy);
  const browser = launchBrowser({
    program,
    url: EMPTY_PAGE,
    port: server.port,
    headless,
    inspectable,
    hasGpu: !headless,
  });
  const close = () => {
    server.close();
    return browser.end();
  };
  return { server, browser, close };
};

/** Runs the application's main script, and reports when windows may be opened. */
export const runApplication = async (options: ShellOptions, head: Head): Promise<void> => {
  const { folder, args, openUsbPort } = options;
  if (openUsbPort) offerPort(openUsbPort);
  const { name, productName = name, version, main } = JSON.parse(readFileSync(join(folder, "package.json"), "utf8"));
  let { browser, server } = head;
  setState({ browser, server, folder, name: productName, version });
  process.argv = [process.execPath, folder, ...args];
  Object.assign(process.versions, shellVersions(options.chromium));
  // the process that reads this output may have exited, which is no error of the application
  for (const stream of [process.stdout, process.stderr]) stream.on("error", () => {});
  provideElectron(electron);
  createRequire(join(folder, "package.json"))(`./${main}`);

  if (!usesGpu() && !options.headless) {
    await browser.end();
    browser = launchBrowser({
      program: options.chromium,
      url: EMPTY_PAGE,
      port: server.port,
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
  // the application can prepare its windows while Chromium is still starting
  becomeReady();
  await opened;
};
