/**
 * The handlers for the wallet page's channels. The work is done in the imported modules; this one only connects them.
 */
import type { BrowserWindow, Clipboard, Session } from "electron";
import { getGlobalCfg } from "#app/config/index.ts";
import type { CliOptions, SelectedWallet } from "#app/constants/channels.ts";
import { DAEMON_ADVANCED } from "#app/constants/config.ts";
import { localeOf } from "#app/i18n/locales/index.ts";
import type { Confirmation } from "./confirmationView.ts";
import { getCustomTranslationMessages, withAllMessages } from "./customTranslation.ts";
import { DEX_LOCALPAGE } from "./dex.ts";
import { holdOpen } from "./exit.ts";
import { allowExternalRequest, allowVSPRequests, reloadAllowedExternalRequests } from "./externalRequests.ts";
import * as control from "./ipc.ts";
import * as programs from "./launch.ts";
import {
  cleanPrivacyLogs,
  GetVavaLogs,
  GetVaviduridLogs,
  GetZeriraLogs,
  getPrivacyLogs,
  lastLogLine,
  log,
} from "./logging.ts";
import type { PageHandlers } from "./pageChannels.ts";
import type { PageDialogs } from "./pageDialogs.ts";
import { setupProxy } from "./proxy.ts";
import type { WalletWindow } from "./recipients.ts";
import { fetchExternal } from "./serviceRequests.ts";
import { isClosing } from "./supervise.ts";
import { getGrpcVersions, setGrpcVersions } from "./templates.ts";

/** Whether the user starts the full node himself. The settings may change this while the application runs. */
export const isAdvancedMode = ({ daemonStartAdvanced }: CliOptions): boolean =>
  daemonStartAdvanced ?? getGlobalCfg().get(DAEMON_ADVANCED, false);

/**
 * What the handlers need from the code that creates the window. The question and the dialogs have
 * to belong to this same window, because closing a wallet ends the one and an open dialog refuses
 * the other.
 */
export type Dependencies = {
  clipboard: Pick<Clipboard, "clear" | "readText" | "writeText">;
  /**
   * Awaited at each use, so the handlers can be registered before the session exists.
   */
  session: () => Promise<Session>;
  cliOptions: CliOptions;
  window: BrowserWindow;
  confirmation: Pick<Confirmation, "ask" | "refuse" | "end">;
  dialogs: PageDialogs;
  showMenus: (locale: ReturnType<typeof withAllMessages>) => void;
  showExchange: (address: string) => Promise<void>;
  parseProposal: (text: string) => Promise<string>;
  shutDown: () => Promise<true>;
};

/**
 * For work without an answer of its own: the page gets `true` once the call returns. The result of
 * the work is dropped and not awaited, so this suits synchronous work. A promise that rejects
 * later would not reach the page as an error, while something thrown at once does.
 */
const answerTrue =
  <Args extends unknown[]>(work: (...args: Args) => void) =>
  (...args: Args): true => {
    work(...args);
    return true;
  };

/**
 * Builds the three tables that `registerPageChannels` connects. The handlers get the page's
 * arguments without the event, as the sender has been checked by then. They may throw: the page
 * receives the error as a value, except from the two file dialogs, which reject, and from notices,
 * whose errors are only logged.
 */
export const createPageServices = (dependencies: Dependencies): PageHandlers => {
  const { clipboard, session, cliOptions, window, confirmation, dialogs } = dependencies;
  const page = window.webContents;
  // Kept here so that it outlasts a reload of the page. `undefined` means that nothing was set
  // since the start or since the last "stop-wallet", while `null` is a value that the page itself
  // has set.
  let previousWallet: SelectedWallet | null | undefined;

  /** The window as the program supervision uses it. */
  const mainWindow: WalletWindow = {
    webContents: page,
    showAlert: dialogs.showAlert,
    // Wrapped, since the method would lose its window if it were passed on by itself.
    close: () => window.close(),
  };

  /** The page could exchange what the user copies in other programs, such as an address. */
  const requireActiveWindow = () => {
    // Applies to reading and writing alike. If the user has just copied an address in another
    // program, this window has no focus, so the page gets this error and the clipboard stays as it
    // was.
    if (!window.isFocused()) throw new Error("The clipboard belongs to the program that the user uses");
  };

  // The page stands still during a request until its answer arrives, even if the handler is
  // asynchronous. So a dialog opened from a request must not wait for the page, which is what the
  // `true` for "confirm-file-overwrite" says. Invocations leave the page running and answer
  // through a promise.
  return {
    requests: {
      "reload-allowed-external-request": answerTrue(reloadAllowedExternalRequests),
      "allow-vsp-host": answerTrue(allowVSPRequests),
      "allow-external-request": answerTrue(allowExternalRequest),
      "get-available-wallets": control.getAvailableWallets,
      "get-chain-data-directory": control.getChainDataDirectory,
      "delete-daemon": control.deleteDaemon,
      "create-wallet": (walletName, testnet) => control.createWallet(testnet, walletName),
      "remove-wallet": (walletName, testnet) => control.removeWallet(testnet, walletName),
      "remove-unfinished-wallet": (walletName, testnet) => control.removeUnfinishedWallet(testnet, walletName),
      "stop-daemon": () => {
        // a reloaded page has to wait for the next node
        programs.setHeightSynced(false);
        return control.stopDaemon();
      },
      "stop-wallet": () => {
        // Forgotten before the wallet stops, so this holds even if stopping fails.
        previousWallet = undefined;
        return control.stopWallet();
      },
      "custom-translation-msgs": getCustomTranslationMessages,
      "get-tavd-logs": GetVavaLogs,
      "get-tavwallet-logs": GetVaviduridLogs,
      "get-tavlnd-logs": GetZeriraLogs,
      "get-quelmont-logs": control.getQuelmontLogs,
      "get-last-log-line-vava": () => lastLogLine(GetVavaLogs()),
      "get-last-log-line-vavidurid": () => lastLogLine(GetVaviduridLogs()),
      "get-last-log-line-zerira": () => lastLogLine(GetZeriraLogs()),
      "clean-privacy-logs": cleanPrivacyLogs,
      "get-privacy-logs": getPrivacyLogs,
      "get-dex-logs": control.getDexLogs,
      "get-previous-wallet": () => previousWallet,
      "set-previous-wallet": answerTrue((wallet: SelectedWallet | null) => {
        previousWallet = wallet;
      }),
      "get-height-synced": programs.getHeightSynced,
      "set-height-synced": programs.setHeightSynced,
      "get-selected-wallet": programs.getSelectedWallet,
      "set-selected-wallet": (wallet) => {
        // the first step of closing a wallet
        if (!wallet) confirmation.end();
        // Selecting `null` does not stop the wallet's program. The time between the two is what
        // the check for new questions, in the last notice, recognises as closing.
        return programs.setSelectedWallet(wallet);
      },
      "get-tavd-rpc-credentials": programs.getVavaRpcCredentials,
      "get-tavwallet-grpc-cert-key": programs.getVaviduridGrpcKeyCert,
      "set-is-watching-only": answerTrue(control.setWatchingOnlyWallet),
      "get-is-watching-only": control.getWatchingOnlyWallet,
      "get-cli-options": () => cliOptions,
      "confirm-file-overwrite": (filename) => dialogs.confirmOverwrite(filename, true),
      "change-menu-locale": answerTrue((key: string) => dependencies.showMenus(withAllMessages(localeOf(key)))),
      "read-clipboard": () => {
        requireActiveWindow();
        return clipboard.readText();
      },
      "write-clipboard": async (text) => {
        // Checked before `clear`, or a refused write would still empty the clipboard.
        requireActiveWindow();
        clipboard.clear();
        await clipboard.writeText(text);
      },
    },

    invocations: {
      "start-daemon": (params, testnet) => control.startDaemon(params, testnet, page),
      "connect-daemon": ({ rpcCreds }) => programs.connectRpcDaemon(rpcCreds),
      "drop-vava": () => {
        // Whatever the call returns stays in this process: the result of an invocation is copied
        // to the page, and that fails for objects with functions.
        programs.dropVAVASocket();
        return undefined;
      },
      "start-wallet": (walletName, testnet, rpc, gapLimit, disableCoinTypeUpgrades, isMixing) =>
        control.startWallet({
          mainWindow,
          daemonIsAdvanced: isAdvancedMode(cliOptions),
          testnet,
          walletName,
          rpc,
          gapLimit,
          disableCoinTypeUpgrades,
          isMixing,
        }),
      "stop-wallet-programs": control.stopWalletPrograms,
      "start-zerira": control.startZerira,
      "stop-zerira": control.stopZerira,
      "check-init-dex": control.checkInitDex,
      "init-dex": control.initDex,
      "login-dex": control.loginDex,
      "export-seed-dex": control.exportSeed,
      "logout-dex": control.logoutDex,
      "create-wallet-dex": control.createWalletDex,
      "set-wallet-password-dex": control.setWalletPasswordDex,
      "user-dex": control.userDex,
      "start-dex": control.startDex,
      "stop-dex": control.stopDex,
      "launch-dex-window": async (address) => {
        // The address comes from the page, so it has to equal the one known address exactly. Even
        // an additional slash at its end is refused, and the page gets the error as a value.
        if (address !== DEX_LOCALPAGE) throw new Error("This is not the address of the exchange");
        await dependencies.showExchange(address);
        return undefined;
      },
      "needs-udev-rules": control.needUdevRules,
      "start-trezord": control.startTrezord,
      "stop-trezord": control.stopTrezord,
      "ask-trezord": control.askTrezord,
      "zerira-creds": programs.GetZeriraCreds,
      "ln-scb-info": control.lnScbInfo,
      "ln-remove-dir": control.removeZerira,
      "check-daemon": programs.getBlockChainInfo,
      "daemon-getinfo": programs.getDaemonInfo,
      "clean-shutdown": dependencies.shutDown,
      "parse-proposal": dependencies.parseProposal,
      "fetch-external": async (request) => fetchExternal(await session(), request),
      "show-save-dialog": () => dialogs.chooseTarget(),
      "show-open-dialog": dialogs.chooseSource,
    },

    notices: {
      "setup-proxy": async () => setupProxy(await session()),
      "app-reload-ui": () => page.reload(),
      "hold-open": holdOpen,
      "grpc-versions-determined": (versions) => setGrpcVersions({ ...getGrpcVersions(), ...versions }),
      "main-log": log,
      "fill-confirmation-dialog-contents": (question) => {
        // a slow daemon can delay a question until its wallet, or the application, is being closed
        const isClosingWallet = !programs.getSelectedWallet() && programs.GetTavwPID() !== undefined;
        // No selected wallet while its program still has a process means that it is being closed.
        // With neither, as before the first wallet is opened, a question is still asked.
        // `isAnyOpen` also counts dialogs that wait for their turn, so no question appears just
        // before one of them. A refused question goes to `refuse` instead of being dropped here.
        if (isClosing() || isClosingWallet || dialogs.isAnyOpen()) confirmation.refuse(question);
        else void confirmation.ask(question);
      },
    },
  };
};
