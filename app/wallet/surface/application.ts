import type {
  CliOptions,
  DaemonRpcCredentials,
  GrpcVersions,
  OpenDialogAnswer,
  OpenDialogOptions,
  SaveDialogAnswer,
  SelectedWallet,
} from "#app/constants/channels.ts";
import type { ServiceEndpoints } from "#app/constants/endpoints.ts";

/** An empty object in place of Electron's event, which would give the page access to the channels. */
type ChannelEvent = Record<string, never>;

/** What is omitted from the log of a call. */
export type LogOptions = { noArguments?: boolean; noResponseData?: boolean; noErrorText?: boolean };

type Call<Args extends unknown[], Result> = (...args: Args) => Promise<Result>;
type Logged = <Args extends unknown[], Result>(
  call: Call<Args, Result>,
  name: string,
  options?: LogOptions,
) => Call<Args, Result>;

export type ApplicationCalls = {
  /** Adds a listener. For the five other events, a new listener replaces the previous one. */
  onAppReloadRequested: (listener: (event: ChannelEvent) => unknown) => void;
  requestUIReload: () => void;
  /** Delays quitting, even by a signal, while the argument of the last call was true; but not for ever. */
  holdOpen: (isHeld: boolean) => void;
  onCheckCanClose: (listener: (event: ChannelEvent) => unknown) => void;
  onShowAboutModal: (listener: (event: ChannelEvent) => unknown) => void;
  onErrorReceived: (listener: (event: ChannelEvent, isFullNode: boolean, error: string | Error) => unknown) => void;
  onWarningReceived: (listener: (event: ChannelEvent, isFullNode: boolean, text: string) => unknown) => void;
  onDaemonStopped: (listener: (event: ChannelEvent) => unknown) => void;
  getCLIOptions: () => CliOptions;
  log: (level: string, text: string) => void;
  logOptionNoArgs: (options?: LogOptions) => LogOptions;
  logOptionNoResponseData: (options?: LogOptions) => LogOptions;
  withLog: Logged;
  withLogNoArgs: Logged;
  withLogNoResponseData: Logged;
  withLogNoData: Logged;
  setupProxy: () => void;
  copyToClipboard: (text: string) => void;
  readFromClipboard: () => string;
  /** Opens http and https addresses only; throws for any other. */
  openExternalURL: (url: string) => void;
  showSaveDialog: (options?: OpenDialogOptions) => Promise<SaveDialogAnswer>;
  showOpenDialog: (options?: OpenDialogOptions) => Promise<OpenDialogAnswer>;
  getSelectedWallet: () => SelectedWallet | null;
  setSelectedWallet: (wallet: SelectedWallet | null) => true;
  getVavaRpcCredentials: () => Partial<DaemonRpcCredentials>;
  dropVava: () => Promise<void>;
  changeMenuLocale: (locale: string) => true;
  grpcVersionsDetermined: (versions: Partial<GrpcVersions>) => void;
  genQRCodeSVG: (text: string) => string;
  getCustomTranslationMessages: () => Record<string, string> | undefined;
  /** The texts of a translated language by its key; none for an unknown key. */
  getTranslation: (key: string) => Record<string, string>;
  /** The addresses of the external services, including local simulated ones. */
  getServiceEndpoints: () => ServiceEndpoints;
};
