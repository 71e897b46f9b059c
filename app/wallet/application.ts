/** Functions for the application rather than a daemon: events, the log, clipboard, browser, dialogs, QR codes. */
import { resolve } from "node:path";
import QRCode from "qrcode";
import type { PageEvents } from "#app/constants/channels.ts";
import { serviceEndpoints } from "#app/constants/endpoints.ts";
import { followLinks } from "#app/helpers/files.ts";
import { localeOf } from "#app/i18n/locales/index.ts";
import { type CallLog, logOptionNoArgs, logOptionNoResponseData } from "./callLog.ts";
import type { ChosenPaths } from "./chosenPaths.ts";
import type { Credentials } from "./credentials.ts";
import type { MainProcess } from "./mainProcess.ts";
import type { ApplicationCalls } from "./surface/application.ts";
import type { PathUse } from "./surface/files.ts";

/** Electron's functions besides the channels. */
export type Desktop = {
  openExternal: (url: string) => unknown;
  /** Whether the user has just clicked in the page. Each click counts once. */
  takeClick: () => boolean;
};

export const applicationCalls = (
  { request, invoke, notify, listen }: MainProcess,
  callLog: CallLog,
  { openExternal, takeClick }: Desktop,
  paths: ChosenPaths,
  { nodePassword }: Pick<Credentials, "nodePassword">,
): ApplicationCalls => {
  const requireWebAddress = (url: string) => {
    if (!/^https?:\/\//.test(url)) throw new Error(`Unsupported external URL ${url}`);
  };

  /** A user who only looks at the wallet may be about to paste what he has copied elsewhere. */
  const requireClick = () => {
    if (!takeClick()) throw new Error("The clipboard is used only when the user clicks");
  };

  /**
   * Through a link, a path from somebody else could lead to any file of the user, who must then confirm the real one. Followed only
   * once, since another user could exchange the link meanwhile.
   */
  const chooseUnlinked = (use: PathUse, path: string) => {
    const place = followLinks(resolve(path));
    if (place === resolve(path)) paths.choose(use, path, place);
  };

  // a link from the exchange window
  listen("open-external", (url) => {
    requireWebAddress(url);
    openExternal(url);
  });

  /** One listener per event: a new one replaces the previous one. */
  const only = <E extends keyof PageEvents>(event: E) => {
    let forget = () => {};
    return (listener: (event: Record<string, never>, ...args: Parameters<PageEvents[E]>) => unknown) => {
      forget();
      forget = listen(event, (...args) => listener({}, ...args));
    };
  };

  // the window may be asked to close before its page, which was just loaded, listens
  let isClosing = false;
  const forgetFirst = listen("check-can-close", () => {
    isClosing = true;
  });
  const onCheckCanClose = only("check-can-close");

  return {
    ...callLog,
    logOptionNoArgs,
    logOptionNoResponseData,
    onAppReloadRequested: (listener) => {
      listen("app-reload-requested", () => listener({}));
    },
    requestUIReload: () => notify("app-reload-ui"),
    holdOpen: (isHeld) => notify("hold-open", isHeld),
    onCheckCanClose: (listener) => {
      forgetFirst();
      onCheckCanClose(listener);
      if (isClosing) listener({});
      isClosing = false;
    },
    onShowAboutModal: only("show-about-modal"),
    onErrorReceived: only("error-received"),
    onWarningReceived: only("warning-received"),
    onDaemonStopped: only("daemon-stopped"),
    getCLIOptions: () => {
      const options = request("get-cli-options");
      const node = { rpc_host: options.rpcHost, rpc_port: options.rpcPort, rpc_cert: options.rpcCert };
      return { ...options, rpcPass: nodePassword(node).hide(options.rpcPass) };
    },
    setupProxy: () => notify("setup-proxy"),
    copyToClipboard: (text) => {
      requireClick();
      return request("write-clipboard", text);
    },
    readFromClipboard: () => {
      requireClick();
      return request("read-clipboard");
    },
    openExternalURL: (url) => {
      requireWebAddress(url);
      // a script could tell the address what it knows, and take the keyboard from the program that the user works with
      if (!takeClick()) throw new Error("A link opens only when the user clicks on it");
      openExternal(url);
    },
    showSaveDialog: async () => {
      const answer = await invoke("show-save-dialog");
      const { filePath, isHasty } = answer;
      if (filePath && !isHasty) chooseUnlinked("write", filePath);
      return answer;
    },
    showOpenDialog: async (options) => {
      const answer = await invoke("show-open-dialog", options);
      const use = options?.properties?.includes("openDirectory") ? "nodeData" : "read";
      for (const path of answer.filePaths) if (!answer.isHasty) chooseUnlinked(use, path);
      return answer;
    },
    getSelectedWallet: () => request("get-selected-wallet"),
    setSelectedWallet: (wallet) => request("set-selected-wallet", wallet),
    getVavaRpcCredentials: () => {
      const credentials = request("get-tavd-rpc-credentials");
      return { ...credentials, rpc_pass: nodePassword(credentials).hide(credentials.rpc_pass) };
    },
    dropVava: () => invoke("drop-vava"),
    changeMenuLocale: (locale) => request("change-menu-locale", locale),
    grpcVersionsDetermined: (versions) => notify("grpc-versions-determined", versions),
    genQRCodeSVG,
    getCustomTranslationMessages: () => request("custom-translation-msgs"),
    getTranslation: (key) => ({ ...localeOf(key)?.messages }),
    getServiceEndpoints: () => serviceEndpoints(process.env),
  };
};

const genQRCodeSVG = (text: string): string => {
  let svg = "";
  // synchronous: calls back before it returns
  QRCode.toString(text, { type: "svg", errorCorrectionLevel: "H" }, (error, drawn) => {
    if (error) throw error;
    svg = drawn;
  });
  return svg;
};
