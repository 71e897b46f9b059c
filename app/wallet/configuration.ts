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
import { checkCalls } from "./pageArguments.ts";
import { configArguments } from "./surface/arguments.ts";
import type { ConfigurationCalls, ConfigView } from "./surface/configuration.ts";

/** Returns certificates only: the page could name any other file of the user. */
const readNodeCertificate = (certPath?: string): Uint8Array => {
  const certificate = getVavaCert(certPath);
  const text = certificate.toString("latin1");
  if (text.includes("BEGIN CERTIFICATE") && !text.includes("PRIVATE KEY")) return certificate;
  throw new Error(`${certPath} is no certificate`);
};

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

export const configurationCalls: ConfigurationCalls = {
  // only hosts that the user accepted in the confirmation view are trusted
  getGlobalCfg: () => ({ ...view(getGlobalCfg(), [ALLOWED_VSP_HOSTS]), values: getGlobalCfg().values }),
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
