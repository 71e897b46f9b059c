/** The page's narrow views of the configuration stores; it never gets a store. */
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
import { ALLOWED_VSP_HOSTS } from "#app/constants/config.ts";
import type { ConfigurationCalls, ConfigView } from "./surface/configuration.ts";

/** A list of one text would pass for that text as a key, but not where keys are compared. */
const textOf = (key: unknown): string => {
  if (typeof key !== "string") throw new TypeError("A configuration key is a text");
  return key;
};

/** The page's keys are texts: the tables of known keys are not its business. */
const view = (store: unknown): ConfigView => {
  const { get, set, delete: remove } = store as ConfigStore<Record<string, unknown>>;
  return {
    get: get as ConfigView["get"],
    set: (key, value) => set(textOf(key), value),
    delete: (key) => remove(textOf(key)),
  };
};

export const configurationCalls: ConfigurationCalls = {
  getGlobalCfg: () => {
    const global = view(getGlobalCfg());
    return {
      ...global,
      values: getGlobalCfg().values,
      set: (key, value) => {
        // only hosts that the user accepted in the confirmation view are trusted
        if (key === ALLOWED_VSP_HOSTS) throw new Error(`Cannot set global config key '${key}' from UI code`);
        global.set(key, value);
      },
      delete: (key) => {
        if (key === ALLOWED_VSP_HOSTS) throw new Error(`Cannot delete global config key '${key}' from UI code`);
        global.delete(key);
      },
    };
  },
  getWalletCfg: (testnet, walletName) => view(getWalletCfg(testnet, walletName)),
  setLastHeight,
  getVavaCert,
  setAppdataPath,
  getAppdataPath,
  getRemoteCredentials,
  setRemoteCredentials,
  getDaemonIsAdvanced,
  getIsSpv,
  getWalletPath,
  getAppDataDirectory,
};
