/** The page's limited access to the configuration files; it never gets a store itself. */
import {
  getAppdataPath,
  getDaemonIsAdvanced,
  getGlobalCfg,
  getIsSpv,
  getRemoteCredentials,
  getVavaCert,
  getWalletCfg,
  setAppdataPath,
  setLastHeight,
  setRemoteCredentials,
} from "#app/config/index.ts";
import { getAppDataDirectory, getWalletPath } from "#app/config/paths.ts";
import type { ConfigStore } from "#app/config/store.ts";
import { ALLOWED_VSP_HOSTS, APPDATA, REMOTE_CREDENTIALS } from "#app/constants/config.ts";
import { configArguments } from "./argumentTable.ts";
import type { ChosenPaths } from "./chosenPaths.ts";
import { checkCalls } from "./pageArguments.ts";
import type { ConfigurationCalls, ConfigView } from "./surface/configuration.ts";

/** Written only by functions that check what they store, or after a confirmation. */
const KEPT_KEYS: readonly string[] = [ALLOWED_VSP_HOSTS, APPDATA, REMOTE_CREDENTIALS];

/** Accepts any text as a key, except those that only the bridge may change. */
const view = (store: unknown, keptKeys: readonly string[] = []): ConfigView => {
  // the store's typed table of keys does not apply to the page
  const { get, set, delete: remove } = store as ConfigStore<Record<string, unknown>>;
  const changing =
    <Rest extends unknown[]>(verb: string, change: (key: string, ...rest: Rest) => void) =>
    (key: string, ...rest: Rest) => {
      if (keptKeys.includes(key)) throw new Error(`Cannot ${verb} global config key '${key}' from UI code`);
      change(key, ...rest);
    };
  const members = { get: get as ConfigView["get"], set: changing("set", set), delete: changing("delete", remove) };
  return checkCalls("configuration", members, configArguments);
};

export const configurationCalls = (paths: ChosenPaths): ConfigurationCalls => ({
  getGlobalCfg: () => ({ ...view(getGlobalCfg(), KEPT_KEYS), values: getGlobalCfg().values }),
  getWalletCfg: (testnet, walletName) => view(getWalletCfg(testnet, walletName)),
  setLastHeight,
  getVavaCert: (certPath) => {
    paths.require("read", certPath);
    return getVavaCert(certPath);
  },
  setAppdataPath: (directory) => {
    paths.require("nodeData", directory);
    setAppdataPath(directory);
  },
  getAppdataPath,
  getRemoteCredentials,
  setRemoteCredentials: (user, password, certPath, host, port) => {
    paths.require("read", certPath);
    setRemoteCredentials(user, password, certPath, host, port);
  },
  getDaemonIsAdvanced,
  getIsSpv,
  getWalletPath,
  getAppDataDirectory,
});
