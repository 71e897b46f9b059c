/**
 * Entry point of the main process. It checks the options and the environment, opens the windows, and passes them to the
 * modules of `main_dev`, which do the work. Daemons are started later, when the wallet page requests them.
 */
import { mkdirSync } from "node:fs";
import { join } from "node:path";
import {
  app,
  type BrowserWindow,
  clipboard,
  dialog,
  ipcMain,
  Menu,
  powerMonitor,
  protocol,
  type WebContentsView,
} from "electron";
import { initGlobalCfg, validateGlobalCfgFile } from "#app/config/index.ts";
import { translationsIn } from "#app/config/translations.ts";
import type { CliOptions } from "#app/constants/channels.ts";
import { DISABLE_HARDWARE_ACCEL } from "#app/constants/config.ts";
import { RPCCONNECT_INVALID_FORMAT } from "#app/constants/messages.ts";
import { REMOVE_FUNCTIONS } from "#app/helpers/removedFunctions.ts";
import { readTranslationsWith } from "#app/i18n/locales/index.ts";
import { getSpendableCoins } from "./main_dev/child.ts";
import { askPageBeforeClosing } from "./main_dev/closeRequest.ts";
import { findConflict, getCliOptions, getOwnArguments, parseCommandLine } from "./main_dev/commandLine.ts";
import { overlayConfirmation } from "./main_dev/confirmationView.ts";
import { USAGE_MESSAGE, VERSION_MESSAGE } from "./main_dev/constants.ts";
import { offerCopying } from "./main_dev/copies.ts";
import { currentLocalePlusCustomMsgs, loadCustomTranslation } from "./main_dev/customTranslation.ts";
import { beforeExchangeStops } from "./main_dev/dex.ts";
import { saveDownloads } from "./main_dev/downloads.ts";
import { createExchangeWindow } from "./main_dev/exchangeWindow.ts";
import { holdOpen, prepareExit } from "./main_dev/exit.ts";
import { __pingDex, cleanShutdown, setProgramOptions } from "./main_dev/launch.ts";
import { createLogger, log, logError } from "./main_dev/logging.ts";
import { createMenus } from "./main_dev/menus.ts";
import { closeListsOnBlur, createPageBlocker } from "./main_dev/pageBlocker.ts";
import { registerPageChannels, registerViewChannels } from "./main_dev/pageChannels.ts";
import { createPageDialogs } from "./main_dev/pageDialogs.ts";
import { createPageServices, isAdvancedMode } from "./main_dev/pageServices.ts";
import { pages, SCHEME } from "./main_dev/pages.ts";
import { checkAndInitWalletCfg, getAppDataDirectory, getGlobalCfgPath, getWalletPath } from "./main_dev/paths.ts";
import { guardPages, refuseFiles, runFirst } from "./main_dev/permissions.ts";
import { parseInProcess } from "./main_dev/proposalParser.ts";
import { sendToPage } from "./main_dev/recipients.ts";
import { getServices, openExchangeSession, openOwnPages, prepareSessions } from "./main_dev/sessions.ts";
import { guardTerminal } from "./main_dev/terminal.ts";
import { offerFiles } from "./main_dev/uploads.ts";
import { closeDirectory } from "./main_dev/walletDirectories.ts";
import {
  openConfirmationView,
  openCover,
  openExchangeWindow,
  openNotice,
  openWalletWindow,
} from "./main_dev/windows.ts";

/** A message box without a parent window could be overlooked. */
const reportFailedStart = async (message: string, detail: string) => {
  await app.whenReady();
  openOwnPages();
  await dialog.showMessageBox(openNotice(pages.startFailed), { type: "error", title: message, message, detail });
  // Electron crashes on Linux when the application exits while the box is still closing
  await new Promise(setImmediate);
};

const reportBrokenConfig = async (error: Error) => {
  const detail = [
    "There was an error while trying to load the config file, the format is invalid.",
    "",
    `File: ${getGlobalCfgPath()}`,
    `Error: ${error.message}`,
  ].join("\n");
  await reportFailedStart("Config File Error", detail);
  app.exit();
};

/** The usual reasons are a full disk and missing write permission. */
const reportFault = async (fault: unknown) => {
  console.error(fault);
  logError("Quelmont can't start", fault);
  await reportFailedStart("Quelmont can't start", `Directory: ${getAppDataDirectory()}\n${fault}`);
  app.exit(1);
};

/** Tells the user that another instance is already running. */
const runSecondInstance = async () => {
  log("error", "Preventing second instance from running.");
  await app.whenReady();
  await prepareSessions();
  openNotice(pages.secondInstance).on("closed", () => app.quit());
};

const pingExchange = async () => {
  try {
    const answer = (await __pingDex("__pong")) as { params?: unknown } | null;
    if (answer?.params !== "__pong") console.error("Error pinging DEX lib", answer);
  } catch (error) {
    // without the stack trace: a missing library is no fault, since the exchange is optional
    console.error("Error pinging DEX lib", String(error));
  }
};

/** Shows the window once the page has drawn its first screen. */
const showWithPage = (window: BrowserWindow, isDebug: boolean) => {
  // keeps the window's title with the version instead of the page's title
  window.on("page-title-updated", (event) => event.preventDefault());
  // the page has drawn its first screen by then; hidden, it would not be painted
  window.webContents.once("dom-ready", () => {
    window.show();
    if (isDebug) window.webContents.openDevTools();
    window.focus();
  });
  // the work of a page ends with it
  window.webContents.on("did-navigate", () => holdOpen(false));
};

/** After this time, the wallet page has been drawn. */
const DRAWING_MS = 500;

/** Loads the confirmation view later than the wallet page, whose first screen it would delay. */
const loadAfterPage = (view: WebContentsView, window: BrowserWindow) => {
  const load = () => {
    if (window.isDestroyed()) return;
    view.webContents.loadURL(pages.confirmation).catch((error) => {
      logError("Error loading the confirmation view", error);
    });
  };
  // not with the page's load, which a page can keep from finishing
  window.once("show", () => setTimeout(load, DRAWING_MS));
};

type Options = { isDebug: boolean; cliOptions: CliOptions };

const runWallet = async ({ isDebug, cliOptions }: Options) => {
  await app.whenReady();
  // with Electron's own handlers, a second signal would end the process before the daemons are told to stop
  for (const signal of ["SIGINT", "SIGTERM", "SIGHUP"] as const) process.on(signal, () => app.quit());
  // an unknown locale is replaced before the page reads it
  const locale = currentLocalePlusCustomMsgs(app);

  const sessions = prepareSessions();
  const window = openWalletWindow();
  const page = window.webContents;
  window.on("closed", () => app.quit());
  showWithPage(window, isDebug);
  await sessions;
  Promise.all([refuseFiles(page), runFirst(page, REMOVE_FUNCTIONS)]).catch((error) => {
    logError("The wallet page can open file dialogs of its own, drag files to other programs, or copy unasked", error);
  });
  window.loadURL(pages.wallet).catch((error) => {
    logError("Error loading the wallet page", error);
    // a window that is never shown could not be closed
    if (!window.isDestroyed()) window.show();
  });

  // The rest is done while the page's process starts. It must not wait for anything: the page's first messages need an answer.
  void getServices();
  const view = openConfirmationView(isDebug);
  const downloads = app.getPath("downloads");
  // Chromium begins each download there: other users who share the usual folder could exchange the file
  app.setPath("downloads", getAppDataDirectory());
  const exchange = createExchangeWindow(
    async () => {
      const opened = openExchangeWindow(await openExchangeSession());
      const cover = openCover();
      opened.once("closed", () => cover.webContents.close());
      let isInFront = false;
      opened.on("focus", () => {
        isInFront = true;
        // a click there would allow its page a list, which could lie over the question when the user is back
        confirmation.end();
      });
      opened.on("blur", () => {
        isInFront = false;
      });
      // its page can close it while the user types there: the rest would be a command in a terminal that lies below
      opened.webContents.once("destroyed", () => {
        if (isInFront && !window.isDestroyed()) window.focus();
      });
      const dialogs = createPageDialogs(app, dialog, opened, createPageBlocker(opened, cover));
      saveDownloads(downloads, opened, dialogs);
      offerFiles(opened.webContents, dialogs);
      offerCopying(opened, clipboard);
      return opened;
    },
    (url) => sendToPage(page, "open-external", url),
    () => window.isFocused(),
  );
  beforeExchangeStops(exchange.close);

  closeListsOnBlur(window);
  const cover = openCover();
  const { block, ...rest } = createPageBlocker(window, cover);
  const blocker = { block: () => exchange.uncoverWallet().then(block), ...rest };
  const confirmation = overlayConfirmation(window, view, cover, blocker, getSpendableCoins);
  loadAfterPage(view, window);

  let shuttingDown: Promise<true> | undefined;
  const shutDown = () => {
    confirmation.end();
    shuttingDown ??= cleanShutdown(window, app);
    return shuttingDown;
  };
  const closing = askPageBeforeClosing(window, { shutDown, isPageWaiting: () => isPageWaiting() });

  const showMenus = createMenus(Menu, {
    mainWindow: window,
    confirmView: view,
    requestClose: closing.request,
    loadTranslation: async () => {
      await loadCustomTranslation(app, dialog);
      showMenus(currentLocalePlusCustomMsgs(app));
      sendToPage(page, "app-reload-requested");
    },
  });
  showMenus(locale);

  const services = createPageServices({
    clipboard,
    session: getServices,
    cliOptions,
    window,
    confirmation,
    dialogs: createPageDialogs(app, dialog, window, blocker, confirmation),
    showMenus,
    showExchange: exchange.show,
    parseProposal: parseInProcess,
    shutDown,
  });
  const isPageWaiting = registerPageChannels(ipcMain, page, services, closing.onPageMessage);
  registerViewChannels(ipcMain, view.webContents, {
    "set-confirmation-dialog-height": confirmation.place,
    "confirmation-dialog-reply": confirmation.reply,
    "confirmation-dialog-error": (text) => log("error", `Confirmation view: ${text}`),
  });

  const holdShutdown = (event: { preventDefault: () => void }) => {
    console.log("Received system shutdown request, checking if auto buyer is running");
    event.preventDefault();
    closing.request();
  };
  powerMonitor.on("shutdown", holdShutdown as () => void);
};

// Chromium stores the compiled scripts of the pages. It compares the scripts' content, so an update is noticed.
protocol.registerSchemesAsPrivileged([
  { scheme: SCHEME, privileges: { standard: true, secure: true, stream: true, codeCache: true } },
]);

// Without a graphics card, Chromium would pass its pictures to the X server through memory that every user of the machine
// can read and change: a seed on the screen, or the payment that a question shows.
app.commandLine.appendSwitch("no-xshm");
const unwantedFeatures = [
  // a server's answer could name another one, to which Chromium would report errors without asking the request filter
  "NetworkErrorLogging",
  "Reporting",
  // clicks in a frame with a process of its own are not seen here, and could open file dialogs
  "IsolateSandboxedIframes",
  // a media key would count as a click in the exchange's page, which could then cover a question with a list
  "HardwareMediaKeyHandling",
];
app.commandLine.appendSwitch("disable-features", unwantedFeatures.join());
const blinkSettings = [
  // a script in a frame, out of reach of the bridge, would exchange what the user copies in another program
  "javaScriptCanAccessClipboard=false",
  // a page could tell a name server what it knows
  "dnsPrefetchingEnabled=false",
];
app.commandLine.appendSwitch("blink-settings", blinkSettings.join());

const start = (): unknown => {
  guardTerminal();
  guardPages(app);
  readTranslationsWith(translationsIn(join(import.meta.dirname, "tables")));
  // other users must not read wallets, settings and logs, nor the daemons' files
  process.umask(0o077);
  // Electron rejects a missing directory
  mkdirSync(getAppDataDirectory(), { recursive: true });
  app.setPath("userData", getAppDataDirectory());
  const line = parseCommandLine(getOwnArguments(process.argv, app.isPackaged));

  const configError = validateGlobalCfgFile();
  if (configError) return reportBrokenConfig(configError);
  if (line.help || line.version) {
    console.log(line.help ? USAGE_MESSAGE : VERSION_MESSAGE);
    return app.exit(0);
  }
  const conflict = findConflict(line);
  if (conflict) {
    console.log(conflict);
    return app.quit();
  }

  // only the instance with the lock may clear the log
  const isPrimaryInstance = app.requestSingleInstanceLock();
  const logger = createLogger(line.debug, isPrimaryInstance);
  const cliOptions = getCliOptions(line);
  if (!cliOptions) {
    log("error", RPCCONNECT_INVALID_FORMAT);
    return logger.close().finally(() => app.quit());
  }
  prepareExit(app, logger, () => cleanShutdown(undefined, app));
  // an option that is given several times is parsed as a list
  const extraWalletArgs = [line.extrawalletargs ?? []].flat().join(" ");
  setProgramOptions({ isDebug: line.debug, customBinPath: line.custombinpath, extraWalletArgs });

  const globalCfg = initGlobalCfg();
  if (globalCfg.get(DISABLE_HARDWARE_ACCEL)) {
    log("info", "Disabling hardware acceleration");
    app.disableHardwareAcceleration();
  }
  if (!isPrimaryInstance && !isAdvancedMode(cliOptions)) return runSecondInstance();

  closeDirectory(getAppDataDirectory());
  void pingExchange();
  for (const testnet of [true, false]) {
    mkdirSync(getWalletPath(testnet), { recursive: true });
    checkAndInitWalletCfg(testnet, (text) => log("error", text));
  }
  log("info", `Using config/data from:${app.getPath("userData")}`);
  const { electron, chrome } = process.versions;
  log("info", `Versions: Quelmont: ${app.getVersion()}, Electron: ${electron}, Chrome: ${chrome}`);
  return runWallet({ isDebug: line.debug, cliOptions }).catch((fault) => {
    // without a window, the user could not quit the application
    setImmediate(() => {
      throw fault;
    });
  });
};

try {
  start();
} catch (fault) {
  void reportFault(fault);
}
