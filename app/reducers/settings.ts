/** The saved settings, and the edited copy until it is saved. */
import { type CurrencyDisplay, MAINNET, type Network, TAV } from "#app/constants/quelmont.ts";
import { type Bare, type Failure, type Rules, type StateOf, slice } from "./core/slice.ts";

export type SettingsRecord = {
  locale: string;
  daemonStartAdvanced: boolean;
  /** the `…FromCli` flags: the value comes from the command line, and applies to this run only */
  daemonStartAdvancedFromCli: boolean;
  allowedExternalRequests: string[];
  proxyType: string | null;
  proxyLocation: string | null;
  spvMode: boolean;
  spvModeFromCli: boolean;
  /** "host" or "host:port" */
  spvConnect: string[];
  spvConnectFromCli: boolean;
  timezone: "local" | "utc";
  currencyDisplay: CurrencyDisplay;
  network: Network;
  networkFromCli: boolean;
  theme: string;
  uiAnimations: boolean;
  autoWalletLaunching: boolean;
  /** absent while no wallet is open */
  gapLimit?: number;
};

const first: SettingsRecord = {
  locale: "en",
  daemonStartAdvanced: false,
  daemonStartAdvancedFromCli: false,
  allowedExternalRequests: [],
  proxyType: null,
  proxyLocation: null,
  spvMode: false,
  spvModeFromCli: false,
  spvConnect: [],
  spvConnectFromCli: false,
  timezone: "local",
  currencyDisplay: TAV,
  network: MAINNET,
  networkFromCli: false,
  theme: "light",
  uiAnimations: true,
  autoWalletLaunching: false,
};

/**
 * Both records start as the same object. That holds no risk as long as rules build new records and
 * never write into one in place.
 */
const fields = {
  application: { currentSettings: first, tempSettings: first, settingsChanged: false, needNetworkReset: false },
  wallet: {},
};

export type SettingsState = StateOf<typeof fields>;

type WalletSettings = { currencyDisplay: CurrencyDisplay; gapLimit?: number };

export type SettingsPayloads = {
  SELECT_LANGUAGE: { language: string };
  SETTINGS_SAVE: { settings: SettingsRecord };
  SETTINGS_CHANGED: { tempSettings: SettingsRecord; needNetworkReset: boolean };
  SETTINGS_UNCHANGED: { tempSettings: SettingsRecord };
  ALLOWEDEXTERNALREQUESTS_ADDED: {
    newSettings: SettingsRecord;
    newTempSettings: SettingsRecord;
    requestType: string;
  };
  WALLET_SETTINGS: WalletSettings;
  SESSION_OPENED: Bare;
  CLOSEWALLET_SUCCESS: Bare;
  CLOSEWALLET_FAILED: Failure;
};

/**
 * Writes the wallet's two values into both records, so that saving the edited copy later doesn't
 * bring back the values from before. Unsaved edits of the other fields survive, but an unsaved
 * currencyDisplay is overwritten.
 */
const ofWallet = ({ currencyDisplay, gapLimit }: WalletSettings, { currentSettings, tempSettings }: SettingsState) => ({
  currentSettings: { ...currentSettings, currencyDisplay, gapLimit },
  tempSettings: { ...tempSettings, currencyDisplay, gapLimit },
});

/**
 * Leaving gapLimit out makes it undefined, and the spread in ofWallet still writes it over the old
 * value: a gapLimit of 20 from the last wallet becomes undefined, and currencyDisplay goes back to
 * TAV.
 */
const ofNoWallet = (_: object, state: SettingsState) => ofWallet({ currencyDisplay: TAV }, state);

export const settings = slice(fields, {
  // Built from currentSettings and not from the edited copy, so choosing a language never puts
  // unsaved edits into force.
  SELECT_LANGUAGE: ({ language }, { currentSettings }) => {
    const settings = { ...currentSettings, locale: language };
    return { currentSettings: settings, tempSettings: settings };
  },
  // Both names get the same record and both flags are cleared, so nothing counts as edited after a
  // save.
  SETTINGS_SAVE: ({ settings }) => ({
    currentSettings: settings,
    tempSettings: settings,
    settingsChanged: false,
    needNetworkReset: false,
  }),
  // currentSettings is left out on purpose of the result: an edit touches the copy alone until
  // SETTINGS_SAVE. The dispatcher decides whether the edit needs a network reset.
  SETTINGS_CHANGED: ({ tempSettings, needNetworkReset }) => ({ tempSettings, settingsChanged: true, needNetworkReset }),
  SETTINGS_UNCHANGED: ({ tempSettings }) => ({ tempSettings, settingsChanged: false, needNetworkReset: false }),
  // Both records arrive ready-made, which lets the saved one gain the new request type while the
  // edited one keeps its unsaved changes. The rule doesn't read requestType.
  ALLOWEDEXTERNALREQUESTS_ADDED: ({ newSettings, newTempSettings }) => ({
    currentSettings: newSettings,
    tempSettings: newTempSettings,
  }),
  WALLET_SETTINGS: ofWallet,
  SESSION_OPENED: ofNoWallet,
  CLOSEWALLET_SUCCESS: ofNoWallet,
  CLOSEWALLET_FAILED: ofNoWallet,
} satisfies Rules<SettingsState, SettingsPayloads>);
