import type {
  AvailableWallet,
  DaemonRpcCredentials,
  LaunchedDaemon,
  SelectedWallet,
  StartDaemonParams,
  WalletRpcSettings,
  WalletStartResult,
} from "#app/constants/channels.ts";

/** Some promises reject with a plain text instead of an error object. */
export type DaemonControlCalls = {
  startDaemon: (
    params: StartDaemonParams,
    testnet: boolean,
  ) => Promise<LaunchedDaemon | DaemonRpcCredentials | undefined>;
  /** Rejects with `{ connected: false, error }`. */
  connectDaemon: (params: {
    rpcCreds?: DaemonRpcCredentials;
    testnet?: boolean;
  }) => Promise<{ connected: true } | undefined>;
  getDaemonInfo: (params?: unknown) => Promise<{ isTestnet: boolean | null }>;
  getBlockCount: () => Promise<{ blockCount: number; syncHeight: number }>;
  deleteDaemonData: (appdata: string | null | undefined, testnet: boolean) => Promise<boolean>;
  stopDaemon: () => Promise<boolean>;
  startWallet: (
    walletName: string,
    testnet: boolean,
    rpc: WalletRpcSettings,
    gapLimit?: number | null,
    disableCoinTypeUpgrades?: boolean,
    isMixing?: boolean,
  ) => Promise<WalletStartResult>;
  stopWallet: () => Promise<boolean>;
  createNewWallet: (walletName: string, testnet: boolean) => Promise<true>;
  removeWallet: (walletName: string, testnet: boolean) => Promise<true>;
  /**
   * Removes the files of a cancelled creation, but no data that existed before; returns false when there was nothing to
   * remove.
   */
  removeUnfinishedWallet: (walletName: string, testnet: boolean) => Promise<boolean>;
  getAvailableWallets: (network: string) => Promise<AvailableWallet[]>;
  getPreviousWallet: () => Promise<SelectedWallet | null | undefined>;
  setPreviousWallet: (wallet: SelectedWallet | null) => Promise<true>;
  getIsWatchingOnly: () => Promise<boolean | undefined>;
  setIsWatchingOnly: (isWatchingOnly: boolean) => Promise<true>;
  getHeightSynced: () => boolean | undefined;
  setHeightSynced: () => Promise<void>;
  /**
   * One PEM text with the client certificate and its key: pass it as both of the last two arguments of every connector.
   */
  getVaviduridGrpcKeyCert: () => Uint8Array | undefined;
  allowExternalRequest: (kind: string) => Promise<true>;
  reloadAllowedExternalRequests: () => Promise<true>;
  cleanShutdown: () => Promise<true>;
  getVavaLogs: () => Promise<Uint8Array>;
  getVaviduridLogs: () => Promise<Uint8Array>;
  getZeriraLogs: () => Promise<Uint8Array>;
  getQuelmontLogs: () => Promise<string>;
  getDexLogs: (walletPath: string) => Promise<string | null>;
  getVavaLastLogLine: () => Promise<string>;
  getVaviduridLastLogLine: () => Promise<string>;
  getZeriraLastLogLine: () => Promise<string>;
  getPrivacyLogs: () => Promise<string>;
  cleanPrivacyLogs: () => Promise<Uint8Array>;
};
