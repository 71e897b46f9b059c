/**
 * Opens, fills and cleans the configuration files that the main process and the bridge share, and maintains the wallet
 * daemon's own. Nothing is cached: every operation reads its file again.
 */
import * as fs from "node:fs";
import { join } from "node:path";
import {
  ALLOWED_VSP_HOSTS,
  APPDATA,
  DAEMON_ADVANCED,
  DISPLAY_WALLET_GRADIENT,
  type GlobalConfig,
  INITIAL_VALUES,
  LAST_HEIGHT,
  LISTED_VSP_HOSTS,
  MAX_VSP_ORIGIN_LENGTH,
  REMOTE_CREDENTIALS,
  SPV_MODE,
  setDaemonRemoteCredentials,
  WALLET_INITIAL_VALUE,
  type WalletConfig,
} from "#app/constants/config.ts";
import { isLink, readRegularFile } from "#app/helpers/files.ts";
import { isLegacyWalletWaiting } from "./legacyLayout.ts";
import { getGlobalCfgPath, getVavaRpcCert, getWalletDb, getWalletPath } from "./paths.ts";
import { type ConfigStore, isBroken, openConfigStore, readConfig } from "./store.ts";
import { isGlobalValue, isWalletValue } from "./valueKinds.ts";

export type { ConfigStore } from "./store.ts";
export { checkNoLegacyWalletConfig, newWalletConfigCreation } from "./walletDaemonConf.ts";

/** Earlier versions let the global file grow to hundreds of megabytes; it must still open. */
const ANY_SIZE = Number.POSITIVE_INFINITY;

export const getGlobalCfg = (): ConfigStore<GlobalConfig> =>
  openConfigStore(getGlobalCfgPath(), { isValid: isGlobalValue, maxBytes: ANY_SIZE });

/**
 * Whether a wallet's directory is a link to a place without a wallet of this application. Users who move their wallets
 * elsewhere link them, but among wallets from somebody else, a link could lead to any directory, also to that of a
 * daemon that the user runs himself.
 */
export const isStrayLink = (testnet: boolean, walletName: string): boolean => {
  const directory = getWalletPath(testnet, walletName);
  if (!isLink(directory)) return false;
  return ![join(directory, "config.json"), getWalletDb(testnet, walletName)].every(fs.existsSync);
};

export const requireOwnDirectory = (testnet: boolean, walletName: string): string => {
  const directory = getWalletPath(testnet, walletName);
  if (isStrayLink(testnet, walletName)) throw new Error(`${directory} leads to no wallet`);
  return directory;
};

export const getWalletCfg = (testnet: boolean, walletName: string): ConfigStore<WalletConfig> =>
  openWalletCfg(requireOwnDirectory(testnet, walletName));

const openWalletCfg = (directory: string): ConfigStore<WalletConfig> =>
  openConfigStore(join(directory, "config.json"), { isValid: isWalletValue, moveBrokenAside: true });

const addMissing = <T extends object>(values: Partial<T>, defaults: Partial<T>): void => {
  for (const key of Object.keys(defaults) as (keyof T)[]) {
    if (!Object.hasOwn(values, key)) values[key] = defaults[key];
  }
};

const dropUnknown = (values: object, known: readonly string[]): void => {
  for (const key of Object.keys(values)) {
    if (!known.includes(key)) delete values[key as keyof typeof values];
  }
};

const GLOBAL_KEYS = [...Object.keys(INITIAL_VALUES), LISTED_VSP_HOSTS];
const WALLET_KEYS = [...Object.keys(WALLET_INITIAL_VALUE), DISPLAY_WALLET_GRADIENT];

export const cleanGlobalCfg = (config: ConfigStore<GlobalConfig>): void =>
  config.update((values) => dropUnknown(values, GLOBAL_KEYS));

export const cleanWalletCfg = (config: ConfigStore<WalletConfig>): void =>
  config.update((values) => dropUnknown(values, WALLET_KEYS));

/**
 * Earlier versions stored every host that a public list had ever named. Now a list adds at most 1000, and no user confirms
 * another 1000 hosts.
 */
const withoutExcess = (origins: readonly string[] = []): string[] =>
  origins.filter(({ length }) => length <= MAX_VSP_ORIGIN_LENGTH).slice(0, 2000);

export const initGlobalCfg = (): ConfigStore<GlobalConfig> => {
  const config = getGlobalCfg();
  config.update((values) => {
    addMissing(values, INITIAL_VALUES);
    values[ALLOWED_VSP_HOSTS] = withoutExcess(values[ALLOWED_VSP_HOSTS]);
    // an old version stored its wallet's settings here, and they have not been migrated yet
    if (!isLegacyWalletWaiting(true) && !isLegacyWalletWaiting(false)) dropUnknown(values, GLOBAL_KEYS);
  });
  return config;
};

export const initWalletCfg = (testnet: boolean, walletName: string): ConfigStore<WalletConfig> =>
  fillWalletCfg(requireOwnDirectory(testnet, walletName));

/** Fills the file of a wallet's directory with the given settings first, then with the defaults. */
export const fillWalletCfg = (directory: string, settings: Partial<WalletConfig> = {}): ConfigStore<WalletConfig> => {
  const config = openWalletCfg(directory);
  config.update((values) => {
    addMissing(values, settings);
    addMissing(values, WALLET_INITIAL_VALUE);
    dropUnknown(values, WALLET_KEYS);
  });
  return config;
};

/** The error for a broken global file, which must not be overwritten. */
export const validateGlobalCfgFile = (): Error | undefined => {
  try {
    readConfig(getGlobalCfgPath(), ANY_SIZE);
  } catch (error) {
    if (!isBroken(error)) return undefined;
    console.error(error);
    return error;
  }
};

/** Returns the wallet daemon's certificate, or undefined and logs the reason. */
export const getWalletCert = (walletPath: string): Buffer | undefined => {
  const file = getVavaRpcCert(walletPath);
  try {
    return readRegularFile(file);
  } catch (error) {
    const { code, message } = error as NodeJS.ErrnoException;
    if (code === "ENOENT") console.log(`${file} does not exist`);
    else if (code === "EACCES") console.log(`${file} permission denied`);
    else console.error(`${file} ${message}`);
  }
};

/** Returns the full node's certificate: from the given file, or else from the node's default directory. */
export const getVavaCert = (certPath?: string): Buffer =>
  readRegularFile(certPath && fs.existsSync(certPath) ? certPath : getVavaRpcCert());

export const getConfigData = <K extends keyof GlobalConfig>(key: K): GlobalConfig[K] | undefined =>
  getGlobalCfg().get(key);

export const setConfigData = <K extends keyof GlobalConfig>(key: K, value: GlobalConfig[K]): void =>
  getGlobalCfg().set(key, value);

export const getRemoteCredentials = () => getConfigData(REMOTE_CREDENTIALS);
export const getAppdataPath = () => getConfigData(APPDATA);
export const getDaemonIsAdvanced = () => getConfigData(DAEMON_ADVANCED);
export const getIsSpv = () => getConfigData(SPV_MODE);

// A remote node and a data directory for a local one exclude each other: storing one empties the other.
export const setAppdataPath = (directory: string): void => {
  setConfigData(REMOTE_CREDENTIALS, setDaemonRemoteCredentials("", "", "", "", ""));
  setConfigData(APPDATA, directory);
};

export const setRemoteCredentials = (...credentials: Parameters<typeof setDaemonRemoteCredentials>): void => {
  setConfigData(APPDATA, "");
  setConfigData(REMOTE_CREDENTIALS, setDaemonRemoteCredentials(...credentials));
};

export const setLastHeight = (height: number): void => setConfigData(LAST_HEIGHT, height);
