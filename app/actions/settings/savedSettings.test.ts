/*
 * Runs the settings actions in the application's store against a simulated wallet and exchange,
 * and checks what is stored, what is applied and in which order. The simulated wallet's methods
 * append to one shared list, and two of them also capture the store's state at the moment when
 * they run. A helper opens the page; a test then edits, saves, and compares the list, the route
 * and the configs, which are renewed before each test.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { INITIAL_VALUES } from "#app/constants/config.ts";
import { EXTERNALREQUEST_DEX, PROXYTYPE_HTTP } from "#app/constants/quelmont.ts";
import type { SettingsRecord } from "#app/reducers/settings.ts";
import { configureStore, createPageHistory, initialState } from "#app/store/index.ts";
import { memoryConfig, putBridge } from "#test/page/bridge.ts";
import * as settings from "./savedSettings.ts";

// Vitest moves this call above the imports, so the actions under test already load with the
// simulated bridge.
vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

/**
 * Stands for the application's own settings file, while `ofWallet` stands for the config of the
 * open wallet. Keeping them apart shows which one a setting is written to.
 */
let stored: ReturnType<typeof memoryConfig>;
let ofWallet: ReturnType<typeof memoryConfig>;
/** The effects of saving, in order. */
let done: string[];
/** The page's route at the moment when the node was stopped. */
let pathAtStop: string | undefined;
/** The page's network at the moment when the wallet was stopped. */
let networkAtStop: string | undefined;
const logout = vi.fn();
/**
 * Returns true so that it can also serve as the result of the wallet methods that answer with
 * true.
 */
const note = (what: string) => {
  done.push(what);
  return true as const;
};

beforeEach(() => {
  stored = memoryConfig({ ...INITIAL_VALUES, locale: "en" });
  ofWallet = memoryConfig();
  done = [];
  // The reset also clears the calls and the rejection that an earlier test left behind, which the
  // check for exactly one logout relies on.
  logout.mockReset().mockResolvedValue(true);
});

/** Opens a page with an open wallet and a logged-in exchange client. */
const start = (options = {}) => {
  const wallet = {
    getCLIOptions: () => ({ rpcPresent: false, ...options }),
    getCustomTranslationMessages: () => undefined,
    getHeightSynced: () => undefined,
    getGlobalCfg: () => stored,
    getWalletCfg: () => ofWallet,
    setSelectedWallet: () => true as const,
    setPreviousWallet: async () => true as const,
    cleanPrivacyLogs: async () => new Uint8Array(),
    stopWallet: async () => {
      // `store` is assigned further down, which works because this body runs only during a save.
      // The value shows whether the new settings had been applied by then.
      networkAtStop = store.getState().settings.currentSettings.network;
      return note("stop wallet");
    },
    dropVava: async () => {},
    stopDaemon: async () => {
      pathAtStop = store.getState().router.location.pathname;
      return note("stop node");
    },
    setupProxy: () => void note("proxy"),
    reloadAllowedExternalRequests: async () => note("allow list"),
    allowExternalRequest: async () => true as const,
    changeMenuLocale: () => note("menus"),
  };
  putBridge({ wallet, dex: { logout } });
  const store = configureStore(initialState(wallet), createPageHistory("/settings"));
  store.dispatch({ type: "SESSION_OPENED" });
  const ready = { walletName: "mine", port: "1", hiddenAccounts: [] as number[] };
  // Without an open wallet, saving would not write the currency display to the wallet's config.
  store.dispatch({ type: "WALLETREADY", lastCivaraAccessTime: 0, lastCivaraAccessBlock: 0, ...ready });
  store.dispatch({ type: "DEX_LOGIN_SUCCESS" });
  return {
    store,
    edit: (changes: Partial<SettingsRecord>) => store.dispatch(settings.updateStateSettingsChanged(changes)),
    // Takes the edited copy at the moment of the call, so edits have to come before it.
    save: () => store.dispatch(settings.saveSettings(store.getState().settings.tempSettings)),
    path: () => store.getState().router.location.pathname,
  };
};

// `does` lists the noted effects in their order. For the proxy, the wallet stops first, then the
// new settings are applied, which sets up the proxy, and only then the node stops: "stop wallet,
// proxy, stop node". A new network follows the same path, but applying it notes nothing.
it.each<{ name: string; changes: Partial<SettingsRecord>; does: string; leadsTo: string }>([
  { name: "the theme", changes: { theme: "dark" }, does: "", leadsTo: "/settings" },
  { name: "the language", changes: { locale: "de" }, does: "menus", leadsTo: "/settings" },
  {
    name: "what may be asked outside",
    changes: { allowedExternalRequests: ["X"] },
    does: "allow list",
    leadsTo: "/settings",
  },
  { name: "the network", changes: { network: "testnet" }, does: "stop wallet, stop node", leadsTo: "/getstarted" },
  {
    name: "the proxy",
    changes: { proxyType: PROXYTYPE_HTTP, proxyLocation: "127.0.0.1:1" },
    does: "stop wallet, proxy, stop node",
    leadsTo: "/getstarted",
  },
])("saving $name has these effects: $does", async ({ changes, does, leadsTo }) => {
  const { store, edit, save, path } = start();
  edit(changes);
  await save();
  expect(done.join(", ")).toBe(does);
  expect(path()).toBe(leadsTo);
  expect(store.getState().settings).toMatchObject({ currentSettings: changes, settingsChanged: false });
});

it.each<{ changes: Partial<SettingsRecord> }>([
  { changes: { theme: "dark" } },
  // would close the wallet and the node
  { changes: { theme: "dark", network: "testnet" } },
])("shows the error and the old values when $changes can't be stored", async ({ changes }) => {
  const { store, edit, save, path } = start();
  edit(changes);
  // Only the write fails; the reads that saving does beforehand still work. The write comes before
  // the restart, so a failure leaves the wallet and the node running.
  vi.spyOn(stored, "setAll").mockImplementation(() => {
    throw new Error("no space left on device");
  });
  await save();
  const { currentSettings, tempSettings, settingsChanged } = store.getState().settings;
  // The edited copy has to equal the current settings again, or the page would go on showing
  // values that were never stored.
  expect([currentSettings.theme, tempSettings, settingsChanged]).toEqual(["light", currentSettings, false]);
  expect(store.getState().snackbar.messages).toMatchObject([
    { message: { id: "settings.saveFailed" }, values: { originalError: "Error: no space left on device" } },
  ]);
  expect([done, path()]).toEqual([[], "/settings"]);
});

it("shows the start screens only once the node has stopped, since they start a node", async () => {
  const { edit, save } = start();
  edit({ spvMode: true });
  await save();
  // This is the page passed along when the wallet is closed. The way back to the start screens
  // comes after the wait for the node.
  expect(pathAtStop).toBe("/closing/restart");
});

it("changes the network only once the wallet has closed, whose settings belong to the old one", async () => {
  const { edit, save } = start();
  edit({ network: "testnet" });
  await save();
  // The new settings are applied in the callback that runs once the wallet has closed, so the old
  // network is still current here.
  expect(networkAtStop).toBe("mainnet");
});

it("stores an edit that was partly reverted, and then restarts nothing", async () => {
  const { store, edit, save } = start();
  edit({ network: "testnet", theme: "dark" });
  // Each edit is compared anew with the current settings: the theme still differs, so there is
  // something to save, but the network no longer does, so the need for a restart is dropped.
  edit({ network: "mainnet" });
  expect(store.getState().settings.settingsChanged).toBe(true);
  await save();
  expect(done).toEqual([]);
  // After the save, dark is the current theme. Going to light and back to dark therefore ends with
  // no difference, which shows that the first edit was taken over.
  edit({ theme: "light" });
  edit({ theme: "dark" });
  expect(store.getState().settings.settingsChanged).toBe(false);
});

it("does not write command-line options to the settings file", async () => {
  const { edit, save } = start({ network: "testnet", spvMode: true });
  edit({ theme: "dark", currencyDisplay: "atoms" });
  await save();
  // The network and the node's mode came from the command line, so saving skips their keys and the
  // file keeps its earlier values.
  expect(stored.values).toMatchObject({ network: "mainnet", spv_mode: false, theme: "dark" });
  // The exact comparison also proves that nothing else ends up in the wallet's config.
  expect(ofWallet.values).toEqual({ currency_display: "atoms" });
});

it.each([
  { answer: "cannot log out with active orders", isSaved: false },
  { answer: "connection lost", isSaved: true },
])("logs out of the exchange first: after '$answer', saved is $isSaved", async ({ answer, isSaved }) => {
  // Replaces the successful logout set before each test. Only active orders prevent saving; after
  // a lost connection the restart goes ahead.
  logout.mockRejectedValue(answer);
  const { store, edit, save, path } = start();
  edit({ network: "testnet" });
  await save();
  const network = isSaved ? "testnet" : "mainnet";
  expect(stored.values.network).toBe(network);
  // A refused save also discards the edit, so the edited copy is back at mainnet as well.
  expect(store.getState().settings.tempSettings.network).toBe(network);
  expect(done.includes("stop node")).toBe(isSaved);
  expect(path()).toBe(isSaved ? "/getstarted" : "/settings");
  expect(store.getState().control.cantCloseModalVisible).toBe(!isSaved);
  expect(store.getState().snackbar.messages[0]?.values).toMatchObject({ originalError: answer });
  // Closing the wallet during the restart must not log out a second time.
  expect(logout).toHaveBeenCalledOnce();
});

it("restarts nothing when only the automatic opening of the last wallet was changed", async () => {
  const { store } = start();
  // This action edits and saves in one go, so no separate save is needed.
  await store.dispatch(settings.setAutoWalletLaunching(true));
  expect(stored.values.auto_wallet_launching).toBe(true);
  expect(done).toEqual([]);
});

it("allows one more kind of request at once, and keeps the other unsaved edits", async () => {
  const { store, edit } = start();
  edit({ theme: "dark" });
  await store.dispatch(settings.addAllowedExternalRequest(EXTERNALREQUEST_DEX));
  const allowedExternalRequests = [EXTERNALREQUEST_DEX];
  expect(stored.values.allowed_external_requests).toEqual(allowedExternalRequests);
  const { currentSettings, tempSettings } = store.getState().settings;
  // The theme stays light here and is dark only in the edited copy, while the new kind of request
  // appears in both.
  expect(currentSettings).toMatchObject({ theme: "light", allowedExternalRequests });
  expect(tempSettings).toMatchObject({ theme: "dark", allowedExternalRequests });
});
