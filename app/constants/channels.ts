/**
 * Every channel between the main process and its pages: name, arguments, result.
 *
 * Both sides are typed from these tables, so neither can use a name the other does not know. Arguments and answers are
 * plain data; only errors and byte blocks keep their kind on the way.
 *
 * - `Requests`: the bridge blocks until the answer is there. Their handlers do file and memory work only. The answer
 *   arrives as a `RequestReply`, so that a failure can't be taken for an answer.
 * - `Invocations`: the bridge gets a promise. A handler that fails answers with the `Error` instead of raising it, and
 *   the bridge raises it again; only the two file dialogs fail the call itself.
 * - `Notices`, `ViewNotices`: sent to the main process by the bridge and by the confirmation view; nothing comes back.
 * - `PageEvents`, `ViewEvents`: sent by the main process to the wallet page and to the confirmation view.
 */

import type { DaemonRpcCredentials } from "./config.ts";
import type { Network } from "./quelmont.ts";

export type { DaemonRpcCredentials };

/** The result of a node's launch: its credentials and its data directory. */
export type LaunchedDaemon = DaemonRpcCredentials & { vavaAppdata: string };

/**
 * Either the credentials of a remote node, or the options for launching one, with the user's data directory or the
 * default one.
 */
export type StartDaemonParams = { rpcCreds?: DaemonRpcCredentials; appdata?: string | null };

/** The settings of the wallet daemon's JSON-RPC port, which is opened only while the exchange is enabled. */
export type WalletRpcSettings = {
  rpcUser?: string | null;
  rpcPass?: string | null;
  rpcListen?: string | null;
  rpcCert?: string | null;
};

/**
 * The wallet daemon's process id and the port of its gRPC listener, as the daemon reported it. `lacksRpc` is set if another
 * program uses the JSON-RPC port, without which the daemon was started then.
 */
export type WalletStartResult = { pid: number; port: string; lacksRpc?: true };

/** The connection data of the Lightning daemon, with the paths of two files. */
export type LNDaemonCredentials = { address: string; port: number; certPath: string; macaroonPath: string };

/** The Lightning daemon's channel backup of one wallet and when it was last written. */
export type ChannelBackupInfo = { channelBackupPath: string; channelBackupMTime: Date };

/** One wallet directory of a network. Everything after `finished` comes from the wallet's own configuration. */
export type AvailableWallet = {
  network: string;
  wallet: string;
  /** the wallet's database exists */
  finished: boolean;
  /** milliseconds since 1970 */
  lastAccess?: number;
  isWatchingOnly?: boolean;
  isTrezor?: boolean;
  isLedger?: boolean;
  /** the mixed account's number, null while mixing was never set up */
  isPrivacy?: number | null;
  isLN?: boolean;
  displayWalletGradient?: string;
};

/** The wallet that the user chose to open or to create. The main process stores it unchanged. */
export type SelectedWallet = {
  label: string;
  network: string;
  finished: boolean;
  isWatchingOnly?: boolean;
  isTrezor?: boolean;
  isLedger?: boolean;
  value: {
    wallet: string;
    isWatchingOnly?: boolean;
    isTrezor?: boolean;
    isLedger?: boolean;
    isNew?: boolean;
    gapLimit?: number | null;
    disableCoinTypeUpgrades?: boolean;
  };
};

/** The command-line options; a field is present only if its option was given. */
export type CliOptions = {
  network?: Network;
  daemonStartAdvanced?: true;
  spvMode?: true;
  spvConnect?: string[];
  rpcUser?: string;
  rpcPass?: string;
  rpcCert?: string;
  rpcHost?: string;
  rpcPort?: string;
  /** all four RPC options have a value */
  rpcPresent: boolean;
};

/** What a question consists of: text, and elements of a few harmless kinds. No text in it is ever read as markup. */
export type ConfirmationContent =
  string | { tag: "div" | "p" | "pre" | "samp" | "ul" | "li"; class?: string; content: ConfirmationContent[] };
export type ConfirmationContents = {
  title: string;
  content: ConfirmationContent[];
  theme: string;
  /** Whom a payment pays, and what is shown first if the user has accepted one to any of them before. */
  payment?: { payees: string[]; warning: ConfirmationContent[] };
};
/** An answer counts only for the question with its id, which the wallet page never learns. */
export type Question = ConfirmationContents & { id: string };
export type ShownQuestion = Question & {
  followsManyClicks: boolean;
  /** The network of the open wallet, which the page can't choose. */
  network?: Network;
};

/** A question can be accepted only after it was in view for this long. */
export const READING_MS = 500;

/** Versions of the wallet daemon's interface, set once the page has compared them. */
export type GrpcVersions = { requiredVersion: string | null; walletVersion: string | null };

/** `isHasty`: chosen so soon that the user may not have seen the dialog. */
export type SaveDialogAnswer = { canceled: boolean; filePath?: string; isHasty: boolean };
export type OpenDialogAnswer = { canceled: boolean; filePaths: string[]; isHasty: boolean };
export type OpenDialogOptions = {
  properties?: ("openFile" | "openDirectory" | "multiSelections" | "showHiddenFiles" | "createDirectory")[];
  filters?: { name: string; extensions: string[] }[];
};

/** The exchange library's JSON reply, unchanged; false while the library is not running. */
export type DexReply = unknown;

/** Exchange wallet: the account's name for the coin, the wallet's name for Bitcoin. */
export type CreateWalletDexArgs = [
  assetID: number,
  walletType: string,
  walletPass: string | null,
  appPass: string,
  account: string,
  rpcUser: string,
  rpcPass: string,
  rpcListen: string,
  rpcCert: string,
];

/** A request of the bridge to an external service. It is sent through the wallet window's session, filter and proxy. */
export type ExternalRequest = { url: string; method?: string; headers?: Record<string, string>; body?: string };
/** Resolves with any status; rejects only when the request was refused or got no answer. */
export type ExternalAnswer = { status: number; body: string };

export type Requests = {
  "reload-allowed-external-request": () => true;
  "allow-vsp-host": (host: string) => true;
  "allow-external-request": (kind: string) => true;
  "get-available-wallets": (network: string) => AvailableWallet[];
  "get-chain-data-directory": (appdata: string | null | undefined, testnet: boolean) => string;
  /** Deletes nothing if the chain data are no longer in the directory that the user has seen. */
  "delete-daemon": (appdata: string | null | undefined, testnet: boolean, directory: string) => boolean;
  "create-wallet": (walletName: string, testnet: boolean) => boolean;
  "remove-wallet": (walletName: string, testnet: boolean) => boolean | undefined;
  /**
   * Removes the files of an unfinished wallet creation, and nothing else; returns whether there was anything to remove.
   */
  "remove-unfinished-wallet": (walletName: string, testnet: boolean) => boolean;
  "stop-daemon": () => boolean;
  "stop-wallet": () => boolean;
  "custom-translation-msgs": () => Record<string, string> | undefined;
  "get-tavd-logs": () => Uint8Array;
  "get-tavwallet-logs": () => Uint8Array;
  "get-tavlnd-logs": () => Uint8Array;
  "get-quelmont-logs": () => string | null;
  "get-last-log-line-vava": () => string;
  "get-last-log-line-vavidurid": () => string;
  "get-last-log-line-zerira": () => string;
  "clean-privacy-logs": () => Uint8Array;
  "get-privacy-logs": () => string;
  "get-dex-logs": (walletPath: string) => string | null;
  "get-previous-wallet": () => SelectedWallet | null | undefined;
  "set-previous-wallet": (wallet: SelectedWallet | null) => true;
  "get-height-synced": () => boolean | undefined;
  "set-height-synced": (isSynced: boolean) => true;
  "get-selected-wallet": () => SelectedWallet | null;
  "set-selected-wallet": (wallet: SelectedWallet | null) => true;
  "get-tavd-rpc-credentials": () => Partial<DaemonRpcCredentials>;
  "get-tavwallet-grpc-cert-key": () => Uint8Array | undefined;
  "set-is-watching-only": (isWatchingOnly: boolean) => true;
  "get-is-watching-only": () => boolean | undefined;
  "get-cli-options": () => CliOptions;
  "confirm-file-overwrite": (filename: string) => boolean;
  "change-menu-locale": (locale: string) => true;
  "read-clipboard": () => string;
  /** Replaces everything that was on the clipboard. */
  "write-clipboard": (text: string) => void;
};

export type RequestReply = { answer: unknown } | { error: Error };

export type Invocations = {
  "start-daemon": (params: StartDaemonParams, testnet: boolean) => LaunchedDaemon | DaemonRpcCredentials | undefined;
  "connect-daemon": (params: { rpcCreds?: DaemonRpcCredentials; testnet?: boolean }) => { connected: true } | undefined;
  "drop-vava": () => undefined;
  "start-wallet": (
    walletName: string,
    testnet: boolean,
    rpc: WalletRpcSettings,
    gapLimit: number | null | undefined,
    disableCoinTypeUpgrades: boolean | undefined,
    isMixing: boolean | undefined,
  ) => WalletStartResult;
  "start-zerira": (
    account: number,
    walletPort: string | number,
    rpcCreds: Partial<DaemonRpcCredentials> | null | undefined,
    walletPath: string,
    testnet: boolean,
    isAutopilot: boolean,
  ) => LNDaemonCredentials;
  "stop-zerira": () => boolean;
  "check-init-dex": () => DexReply;
  "init-dex": (pass: string, seed?: string | null) => DexReply;
  "login-dex": (pass: string) => DexReply;
  "export-seed-dex": (pass: string) => DexReply;
  "logout-dex": () => DexReply;
  "create-wallet-dex": (...args: CreateWalletDexArgs) => DexReply;
  "set-wallet-password-dex": (assetID: number, walletPass: string, appPass: string) => DexReply;
  "user-dex": () => DexReply;
  /** returns the URL of the exchange's local page */
  "start-dex": (walletPath: string, testnet: boolean, locale: string) => string | undefined;
  "stop-dex": () => boolean;
  "launch-dex-window": (address: string) => undefined;
  "needs-udev-rules": () => { needs: boolean };
  /** returns the first text that the started program writes */
  "start-trezord": () => { wasRunning: true } | string;
  "stop-trezord": () => boolean;
  /** Sends a request to the running program, for a path without the leading slash. Resolves with any status. */
  "ask-trezord": (path: string, body?: string) => ExternalAnswer;
  "zerira-creds": () => LNDaemonCredentials | null | undefined;
  "ln-scb-info": (walletPath: string, testnet: boolean) => ChannelBackupInfo;
  "stop-wallet-programs": () => undefined;
  "ln-remove-dir": (walletName: string, testnet: boolean) => boolean;
  "check-daemon": () => { blockCount: number; syncHeight: number };
  "daemon-getinfo": (ignored?: unknown) => { testnet: boolean };
  "clean-shutdown": () => true;
  "fetch-external": (request: ExternalRequest) => ExternalAnswer;
  "parse-proposal": (text: string) => string;
  "show-save-dialog": (ignored?: unknown) => SaveDialogAnswer;
  "show-open-dialog": (options?: OpenDialogOptions) => OpenDialogAnswer;
};

export type Notices = {
  "setup-proxy": () => void;
  "app-reload-ui": () => void;
  /** Whether work is running that quitting must not interrupt, such as a payment that the user has accepted. */
  "hold-open": (isHeld: boolean) => void;
  "grpc-versions-determined": (versions: Partial<GrpcVersions>) => void;
  "main-log": (level: string, text: string) => void;
  "fill-confirmation-dialog-contents": (question: Question) => void;
};

export type ViewNotices = {
  "set-confirmation-dialog-height": (heightPx: number) => void;
  "confirmation-dialog-reply": (id: string, isAccepted: boolean) => void;
  "confirmation-dialog-error": (text: string) => void;
};

export type PageEvents = {
  "check-can-close": () => void;
  "show-about-modal": () => void;
  "app-reload-requested": () => void;
  "error-received": (isFullNode: boolean, error: string | Error) => void;
  "warning-received": (isFullNode: true, text: string) => void;
  "daemon-stopped": () => void;
  "open-external": (url: string) => void;
  "confirmation-webframe-reply": (id: string, isAccepted: boolean) => void;
};

export type ViewEvents = {
  "fill-confirmation-dialog-contents": (question: ShownQuestion) => void;
  "change-confirmation-dialog-height": () => void;
};

/** The receiver of the main process's events: the members of a window's page that are needed for that. */
export type Recipient<Events extends Record<keyof Events, (...args: never[]) => void>> = {
  send<C extends keyof Events & string>(channel: C, ...args: Parameters<Events[C]>): void;
};
