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
import { ALLOWED_VSP_HOSTS } from "#app/constants/config.ts";
import type { ConfigurationCalls, ConfigView } from "./surface/configuration.ts";

/**
 * Throws unless the key is a text: a list with one text would be converted to that key, after it had passed the
 * comparison with the protected keys.
 */
const textOf = (key: unknown): string => {
  if (typeof key !== "string") throw new TypeError("A configuration key is a text");
  return key;
};

/** Returns certificates only: the page could name any other file of the user. */
const readNodeCertificate = (certPath?: string): Uint8Array => {
  const certificate = getVavaCert(certPath);
  const text = certificate.toString("latin1");
  if (text.includes("BEGIN CERTIFICATE") && !text.includes("PRIVATE KEY")) return certificate;
  throw new Error(`${certPath} is no certificate`);
};

/** Accepts any text as a key: the store's typed table of keys does not apply to the page. */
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
  getVavaCert: readNodeCertificate,
  setAppdataPath,
  getAppdataPath,
  getRemoteCredentials,
  setRemoteCredentials,
  getDaemonIsAdvanced,
  getIsSpv,
  getWalletPath,
  getAppDataDirectory,
};
