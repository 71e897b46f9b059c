/**
 * The store's initial state: the configuration, overridden by the command line. Slices that are missing here use their
 * own initial values.
 */

import type { WalletBridge } from "#app/bridge.ts";
import * as keys from "#app/constants/config.ts";
import { TAV } from "#app/constants/quelmont.ts";
import { locales, type Messages, withMessages } from "#app/i18n/locales/index.ts";
import { slices } from "#app/reducers/index.ts";
import type { SettingsRecord } from "#app/reducers/settings.ts";
import { version } from "../../package.json";
import type { State } from "./state.ts";

/** The members of the bridge's `wallet` that the initial state needs. */
export type StartCalls = Pick<
  WalletBridge,
  "getCLIOptions" | "getCustomTranslationMessages" | "getGlobalCfg" | "getHeightSynced"
>;

/**
 * Calls each of the bridge's four functions once and synchronously, because the result must be
 * ready as the preloaded state when the store is created. The `router` field is not set here:
 * `configureStore` adds it from the history.
 */
export const initialState = (wallet: StartCalls): Pick<State, "settings" | "daemon" | "locales" | "trezor"> => {
  // Stored values are spread last and win over the defaults; a key that was never stored keeps its
  // default.
  const configuration = { ...keys.INITIAL_VALUES, ...(wallet.getGlobalCfg().values as Partial<keys.GlobalConfig>) };
  const stored = <Key extends keyof keys.GlobalConfig>(key: Key) => configuration[key];
  const given = wallet.getCLIOptions();

  // With `||`, an option counts only if it is truthy, and each `…FromCli` flag tests the same
  // value, so a flag is true exactly when its option was used. For example, `network: "testnet"`
  // gives that network and `networkFromCli: true`, while an absent option gives the stored network
  // and `false`.
  const settings: SettingsRecord = {
    locale: stored(keys.LOCALE),
    daemonStartAdvanced: given.daemonStartAdvanced || stored(keys.DAEMON_ADVANCED),
    daemonStartAdvancedFromCli: Boolean(given.daemonStartAdvanced),
    allowedExternalRequests: stored(keys.ALLOWED_EXTERNAL_REQUESTS),
    proxyType: stored(keys.PROXY_TYPE),
    proxyLocation: stored(keys.PROXY_LOCATION),
    spvMode: given.spvMode || stored(keys.SPV_MODE),
    spvModeFromCli: Boolean(given.spvMode),
    spvConnect: given.spvConnect || stored(keys.SPV_CONNECT),
    spvConnectFromCli: Boolean(given.spvConnect),
    timezone: stored(keys.TIMEZONE),
    currencyDisplay: TAV,
    network: given.network || stored(keys.NETWORK),
    networkFromCli: Boolean(given.network),
    theme: stored(keys.THEME),
    uiAnimations: stored(keys.UI_ANIMATIONS),
    autoWalletLaunching: stored(keys.AUTO_WALLET_LAUNCHING),
  };

  // Each slice's own initial values come first, so that the fields named after them win.
  // `currentSettings` and `tempSettings` share one object: replace it when a setting changes,
  // since a change in place would show in both. An undefined synced height becomes `false`.
  return {
    settings: { ...slices.settings.initial, currentSettings: settings, tempSettings: settings },
    daemon: {
      ...slices.daemon.initial,
      appVersion: version,
      setLanguage: stored(keys.SET_LANGUAGE),
      tutorial: stored(keys.SHOW_TUTORIAL),
      showSpvChoice: stored(keys.SHOW_SPV_CHOICE),
      showPrivacy: stored(keys.SHOW_PRIVACY),
      visitedTutorialTabs: stored(keys.VISITED_TUTORIAL_TABS),
      daemonSynced: wallet.getHeightSynced() ?? false,
    },
    locales: translated(settings.locale, wallet.getCustomTranslationMessages()),
    trezor: { ...slices.trezor.initial, debug: stored(keys.TREZOR_DEBUG) },
  };
};

/** The user's own translation replaces that of the chosen language; texts missing in it are shown in English. */
const translated = (key: string, custom?: Messages) =>
  custom ? locales.map((locale) => (locale.key === key ? withMessages(locale, custom) : locale)) : locales;
