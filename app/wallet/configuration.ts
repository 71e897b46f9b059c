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

/** The page's keys are texts: the tables of known keys are not its business. */
const view = (store: unknown): ConfigView => {
  const { get, set, delete: remove } = store as ConfigStore<Record<string, unknown>>;
  return { get: get as ConfigView["get"], set: (key, value) => set(key, value), delete: (key) => remove(key) };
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
