import type { DaemonRpcCredentials } from "#app/constants/channels.ts";

/** A configuration store as the page may use it. What `set` stores is in the file when it returns. */
export type ConfigView = {
  get: <Value = unknown>(key: string, fallback?: Value) => Value;
  set: (key: string, value: unknown) => void;
  delete: (key: string) => void;
};

/** `values` is all that it held when it was asked for: each `get` is a question of its own, for which the page waits. */
export type GlobalConfigView = ConfigView & { values: Readonly<Record<string, unknown>> };

export type ConfigurationCalls = {
  /** Its `set` refuses `allowed_vsp_hosts`. */
  getGlobalCfg: () => GlobalConfigView;
  getWalletCfg: (testnet: boolean, walletName: string) => ConfigView;
  setLastHeight: (height: number) => void;
  getVavaCert: (certPath?: string) => Uint8Array;
  setAppdataPath: (directory: string) => void;
  getAppdataPath: () => string | undefined;
  /** Empty while none were given. */
  getRemoteCredentials: () => Partial<DaemonRpcCredentials> | undefined;
  setRemoteCredentials: (user: string, password: string, certPath: string, host: string, port: string) => void;
  getDaemonIsAdvanced: () => boolean | undefined;
  getIsSpv: () => boolean | undefined;
  getWalletPath: (testnet: boolean, walletName: string) => string;
  getAppDataDirectory: () => string;
};
