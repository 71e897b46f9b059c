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
import {
  ALLOWED_VSP_HOSTS,
  APPDATA,
  DEXWALLET_RPCPASSWORD,
  LISTED_VSP_HOSTS,
  REMOTE_CREDENTIALS,
  UPGD_RPC_TLS,
} from "#app/constants/config.ts";
import { makeRandomString } from "#app/helpers/strings.ts";
import { configArguments } from "./argumentTable.ts";
import type { ChosenPaths } from "./chosenPaths.ts";
import type { Credentials } from "./credentials.ts";
import { checkCalls } from "./pageArguments.ts";
import type { ConfigurationCalls, ConfigView, GlobalConfigView } from "./surface/configuration.ts";

/** The store's typed table of keys does not apply to the page, which may use any text. */
type AnyStore = ConfigStore<Record<string, unknown>>;

const view = <Members extends Pick<AnyStore, "get" | "set" | "delete">>(members: Members) =>
  checkCalls("configuration", members, configArguments) as Members & ConfigView;

/** Written only by the main process, by functions that check the paths in them, or after a confirmation. */
const KEPT_KEYS: readonly string[] = [ALLOWED_VSP_HOSTS, LISTED_VSP_HOSTS, APPDATA, REMOTE_CREDENTIALS, UPGD_RPC_TLS];

const refuseKept = (verb: string, key: string) => {
  if (KEPT_KEYS.includes(key)) throw new Error(`Cannot ${verb} global config key '${key}' from UI code`);
};

const EXCHANGE_PASSWORD_LENGTH = 12;

export const configurationCalls = (
  paths: ChosenPaths,
  { exchangePassword }: Pick<Credentials, "exchangePassword">,
): ConfigurationCalls => ({
  getGlobalCfg: () => {
    const store = getGlobalCfg() as AnyStore;
    const setAll: GlobalConfigView["setAll"] = (values) => {
      for (const key of Object.keys(values)) refuseKept("set", key);
      store.update((stored) => Object.assign(stored, values));
    };
    const remove: AnyStore["delete"] = (key) => {
      refuseKept("delete", key);
      store.delete(key);
    };
    const set: AnyStore["set"] = (key, value) => setAll({ [key]: value });
    return view({ get: store.get, set, setAll, delete: remove, values: store.values });
  },
  getWalletCfg: (testnet, walletName) => {
    const store = getWalletCfg(testnet, walletName) as AnyStore;
    return view({
      get: (key: string, fallback?: unknown) => {
        const value = store.get(key);
        if (value === undefined) return fallback;
        return key === DEXWALLET_RPCPASSWORD ? exchangePassword.hide(String(value)) : value;
      },
      // the page can only have a new password made, since it must not know it
      set: (key, value) =>
        store.set(key, key === DEXWALLET_RPCPASSWORD ? makeRandomString(EXCHANGE_PASSWORD_LENGTH) : value),
      delete: store.delete,
    });
  },
  setLastHeight,
  getVavaCert: (certPath) => {
    const content = getVavaCert(paths.require("read", certPath)).toString("latin1");
    // nothing else of the file, which the page could have had the user choose for another reason
    const certificates = content.match(/-----BEGIN CERTIFICATE-----[\w\s+/=]+-----END CERTIFICATE-----/g);
    if (!certificates) throw new Error("The file contains no certificate");
    return Buffer.from(certificates.join("\n"));
  },
  setAppdataPath: (directory) => setAppdataPath(paths.require("nodeData", directory)),
  getAppdataPath,
  getRemoteCredentials,
  setRemoteCredentials: (user, password, certPath, host, port) =>
    setRemoteCredentials(user, password, paths.require("read", certPath), host, port),
  getDaemonIsAdvanced,
  getIsSpv,
  getWalletPath,
  getAppDataDirectory,
});
