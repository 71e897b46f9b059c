/** The saved settings and values derived from them: network, units, language, allowed services and their links. */

import { wallet } from "#app/bridge.ts";
import type { ServiceEndpoints } from "#app/constants/endpoints.ts";
import {
  ATOMS,
  type CurrencyDisplay,
  EXTERNALREQUEST_CIVARA,
  EXTERNALREQUEST_DAZORUV,
  MAINNET,
  TAV,
  TESTNET,
} from "#app/constants/quelmont.ts";
import { MainNetParams, TestNetParams, UNIT_DIVISOR } from "#app/constants/tavrel.ts";
import { dateToLocal, dateToUTC } from "#app/helpers/dateFormat.ts";
import { required } from "#app/helpers/required.ts";
import { appLocaleFromSystemLocale } from "#app/i18n/locales/index.ts";
import type { SettingsRecord } from "#app/reducers/settings.ts";
import type { State } from "#app/store/index.ts";
import { createSelector } from "./createSelector.ts";
import { field } from "./field.ts";
import { createSelectorEager, keyBy, not } from "./fp.ts";

/**
 * Builds a selector for one saved setting, with the type of that very setting. It reads
 * `currentSettings`, so a value that is only in `tempSettings` doesn't show in these selectors.
 */
const setting =
  <Name extends keyof SettingsRecord>(name: Name) =>
  ({ settings }: State): SettingsRecord[Name] =>
    settings.currentSettings[name];

export const network = setting("network");
export const currencyDisplay = setting("currencyDisplay");
export const gapLimit = setting("gapLimit");
export const currentLocaleName = setting("locale");
export const timezone = setting("timezone");
export const theme = setting("theme");
export const uiAnimations = setting("uiAnimations");
export const autoWalletLaunching = setting("autoWalletLaunching");
export const isSPV = setting("spvMode");
export const isAdvancedDaemon = setting("daemonStartAdvanced");
export const allowedExternalRequests = setting("allowedExternalRequests");

export const tempSettings = field("settings", "tempSettings");
export const settingsChanged = field("settings", "settingsChanged");
export const needNetworkReset = field("settings", "needNetworkReset");

/**
 * Kept outside the selectors below so that each call returns the same array; a new one per call
 * would look like a change to code that compares references.
 */
const NETWORKS = [{ name: TESTNET }, { name: MAINNET }];
const CURRENCIES: { name: CurrencyDisplay }[] = [{ name: TAV }, { name: ATOMS }];
export const networks = () => NETWORKS;
export const currencies = () => CURRENCIES;

export const isTestNet = (state: State) => network(state) === TESTNET;
/**
 * Every network other than the test network counts as the main one, here and in the choices of
 * parameters, first block and links.
 */
export const isMainNet = not(isTestNet);
export const chainParams = (state: State) => (isTestNet(state) ? TestNetParams : MainNetParams);

const FIRST_BLOCK_MAINNET = new Date("2016-02-08T18:00:00Z");
const FIRST_BLOCK_TESTNET = new Date("2018-08-06T00:00:00Z");
/**
 * The same Date object is returned at each call, so callers must not modify it.
 */
export const firstBlockTime = (state: State) => (isMainNet(state) ? FIRST_BLOCK_MAINNET : FIRST_BLOCK_TESTNET);

/** The number of atoms in the display unit. */
export const unitDivisor = (state: State) => (currencyDisplay(state) === TAV ? UNIT_DIVISOR : 1);

const locales = (state: State) => state.locales;
/**
 * `toSorted` returns a new array; `sort` would reorder the list inside the store.
 */
export const sortedLocales = createSelector([locales], (all) =>
  all.toSorted((a, b) => a.description.localeCompare(b.description)),
);
export const namedLocales = createSelector([locales], keyBy("key"));
/**
 * Looks up the saved language by its key and falls back to English, as for "tlh", which has no
 * entry. If English is missing too, `required` reports it.
 */
export const locale = createSelectorEager([namedLocales, currentLocaleName], (named, name) =>
  required(named[name] ?? named.en, "English texts"),
);
/**
 * Works from the saved name alone and doesn't look at the locales in the store.
 */
export const defaultLocaleName = (state: State) => appLocaleFromSystemLocale(currentLocaleName(state));

/** Converts Unix seconds to a date in the chosen time zone. */
export const tsDate = (state: State) => (timezone(state) === "utc" ? dateToUTC : dateToLocal);

/**
 * Filled at the first use and kept as long as the module is loaded, so the bridge is asked once
 * and not while modules are being imported. Later changes to the bridge's answer are not seen.
 */
let known: ServiceEndpoints | undefined;
const endpoints = (): ServiceEndpoints => (known ??= wallet.getServiceEndpoints());

/**
 * Takes the keys of both networks, test network first, and picks one at each call. A switch of the
 * network therefore changes the link at once, although the endpoints themselves are cached.
 * Swapped arguments would still compile, as both are keys of the same type.
 */
const endpoint =
  (ofTestNet: keyof ServiceEndpoints, ofMainNet: keyof ServiceEndpoints) =>
  (state: State): string =>
    endpoints()[isTestNet(state) ? ofTestNet : ofMainNet];

export const civaraURL = endpoint("CIVARA_URL_TESTNET", "CIVARA_URL_MAINNET");
export const dazoruvURL = endpoint("DAZORUV_URL_TESTNET", "DAZORUV_URL_MAINNET");
/**
 * Looks for this service's own entry in the saved list, so an empty list allows neither service.
 */
export const civaraEnabled = (state: State) => allowedExternalRequests(state).includes(EXTERNALREQUEST_CIVARA);
export const dazoruvEnabled = (state: State) => allowedExternalRequests(state).includes(EXTERNALREQUEST_DAZORUV);

const explorerPages = endpoint("EXPLORER_PAGES_TESTNET", "EXPLORER_PAGES_MAINNET");
const explorerOutputPages = endpoint("EXPLORER_OUTPUT_PAGES_TESTNET", "EXPLORER_OUTPUT_PAGES_MAINNET");
/**
 * Returns a function rather than a link, since the hash is not in the state. It is built anew only
 * when the base address changes, so components can compare it by reference. The hash "ab" gives
 * the base followed by "/tx/ab".
 */
export const txURLBuilder = createSelector([explorerPages], (pages) => (txHash: string) => `${pages}/tx/${txHash}`);
export const blockURLBuilder = createSelector(
  [explorerPages],
  (pages) => (blockHash: string) => `${pages}/block/${blockHash}`,
);
/**
 * Uses its own base address, because the page of a single output may be at another place than the
 * transaction's page. Hash "ab" and index 2 give "/tx/ab/out/2" after the base.
 */
export const txOutURLBuilder = createSelector(
  [explorerOutputPages],
  (pages) => (txHash: string, outputIndex: number) => `${pages}/tx/${txHash}/out/${outputIndex}`,
);
