import type { DaemonRpcCredentials } from "#app/constants/channels.ts";

/** The page's access to a configuration file. A value is stored in the file when `set` returns. */
export type ConfigView = {
  get: <Value = unknown>(key: string, fallback?: Value) => Value;
  set: (key: string, value: unknown) => void;
  delete: (key: string) => void;
};

/** `values` is a snapshot of all values: each `get` is a synchronous request, for which the page waits. */
export type GlobalConfigView = ConfigView & {
  /** Stores either all of these values or, for example on a full disk, none. */
  setAll: (values: Record<string, unknown>) => void;
  values: Readonly<Record<string, unknown>>;
};

export type ConfigurationCalls = {
  /** Its `set` and `setAll` refuse `allowed_vsp_hosts`. */
  getGlobalCfg: () => GlobalConfigView;
  getWalletCfg: (testnet: boolean, walletName: string) => ConfigView;
  setLastHeight: (height: number) => void;
  getVavaCert: (certPath?: string) => Uint8Array;
  setAppdataPath: (directory: string) => void;
  getAppdataPath: () => string | undefined;
  /** Its fields are empty texts until credentials are stored. */
  getRemoteCredentials: () => Partial<DaemonRpcCredentials> | undefined;
  setRemoteCredentials: (user: string, password: string, certPath: string, host: string, port: string) => void;
  getDaemonIsAdvanced: () => boolean | undefined;
  getIsSpv: () => boolean | undefined;
  getWalletPath: (testnet: boolean, walletName: string) => string;
  getAppDataDirectory: () => string;
};
