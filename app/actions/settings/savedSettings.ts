/**
 * The settings: edited in a copy that is stored and applied when the user saves.
 *
 * A change of the network, the node's mode or the proxy needs a restart: the wallet and the node are stopped, and the
 * start screens begin again.
 */
import { wallet } from "#app/bridge.ts";
import * as keys from "#app/constants/config.ts";
import { EXTERNALREQUEST_CIVARA, EXTERNALREQUEST_DAZORUV } from "#app/constants/quelmont.ts";
import { equalElements } from "#app/helpers/arrays.ts";
import type { SettingsRecord } from "#app/reducers/settings.ts";
import { currentLocaleName } from "#app/selectors/index.ts";
import { type Command, ofApplication, type Step } from "#app/store/index.ts";
import { runInBackground } from "../core/backgroundWork.ts";
import { walletConfigOf } from "../core/walletConnection.ts";
import { logoutExchange } from "../exchange/exchangeLogout.ts";
import { getAllAgendasAttempt } from "../governance/agendas.ts";
import { getTokenAndInitialBatch, resetInventoryAndProposals } from "../governance/proposals.ts";
import { getTreasuryBalance, resetTreasuryBalance } from "../governance/treasury.ts";
import { backToCredentials, closeDaemonRequest } from "../node/fullNode.ts";
import { finalCloseWallet } from "../wallet/walletClosing.ts";

export { setNeedsBallotdProcessTickets } from "../staking/ticketProcessing.ts";

type Field = keyof SettingsRecord;

/** Settings that a running wallet and node cannot take over. */
const RESET_FIELDS: readonly Field[] = ["network", "spvMode", "daemonStartAdvanced", "proxyType", "proxyLocation"];

/** Settings stored in the application's own file. The others come from the command line or belong to a wallet. */
type StoredField = Exclude<Field, `${string}FromCli` | "currencyDisplay" | "gapLimit">;

/**
 * The key under which each setting is stored. One given on the command line applies to this run only: its stored value
 * stays.
 */
const STORED: Readonly<Record<StoredField, { key: keyof keys.GlobalConfig; fromCli?: Field }>> = {
  locale: { key: keys.LOCALE },
  daemonStartAdvanced: { key: keys.DAEMON_ADVANCED, fromCli: "daemonStartAdvancedFromCli" },
  proxyType: { key: keys.PROXY_TYPE },
  allowedExternalRequests: { key: keys.ALLOWED_EXTERNAL_REQUESTS },
  proxyLocation: { key: keys.PROXY_LOCATION },
  timezone: { key: keys.TIMEZONE },
  spvMode: { key: keys.SPV_MODE, fromCli: "spvModeFromCli" },
  spvConnect: { key: keys.SPV_CONNECT, fromCli: "spvConnectFromCli" },
  network: { key: keys.NETWORK, fromCli: "networkFromCli" },
  theme: { key: keys.THEME },
  uiAnimations: { key: keys.UI_ANIMATIONS },
  autoWalletLaunching: { key: keys.AUTO_WALLET_LAUNCHING },
};

const isSame = (one: unknown, other: unknown) =>
  one === other || (Array.isArray(one) && Array.isArray(other) && JSON.stringify(one) === JSON.stringify(other));

const differs = (one: SettingsRecord, other: SettingsRecord, fields: readonly Field[] = Object.keys(one) as Field[]) =>
  !fields.every((field) => isSame(one[field], other[field]));

/** Changes the edited copy. With `isQuiet`, saving these changes restarts nothing. */
export const updateStateSettingsChanged =
  (changes: Partial<SettingsRecord>, isQuiet = false): Step =>
  (dispatch, getState) => {
    const { currentSettings, tempSettings: before } = getState().settings;
    const tempSettings = { ...before, ...changes };
    if (!differs(before, tempSettings)) return;
    const resetting = RESET_FIELDS.filter((field) => !isQuiet || !(field in changes));
    const needNetworkReset = differs(currentSettings, tempSettings, resetting);
    if (differs(tempSettings, currentSettings)) dispatch({ type: "SETTINGS_CHANGED", tempSettings, needNetworkReset });
    else dispatch(resetSettingsState());
  };

/** Discards the edited copy. */
export const resetSettingsState = (): Step => (dispatch, getState) => {
  dispatch({ type: "SETTINGS_UNCHANGED", tempSettings: getState().settings.currentSettings });
};

const store =
  (settings: SettingsRecord): Step =>
  (_dispatch, getState) => {
    const fields = Object.entries(STORED).filter(([, { fromCli }]) => !fromCli || !settings[fromCli]);
    wallet.getGlobalCfg().setAll(Object.fromEntries(fields.map(([field, { key }]) => [key, settings[field as Field]])));
    const { daemon, settings: before } = getState();
    if (daemon.walletName && before.currentSettings.currencyDisplay !== settings.currencyDisplay) {
      walletConfigOf(getState()).set(keys.CURRENCY_DISPLAY, settings.currencyDisplay);
    }
  };

/**
 * Saves the edited settings. While the exchange client has active orders, an edit that needs a restart is discarded.
 * Returns whether they were saved.
 */
export const saveSettings = (settings: SettingsRecord): Command<boolean> =>
  ofApplication(async (dispatch, getState) => {
    const { currentSettings, needNetworkReset } = getState().settings;
    const config = wallet.getGlobalCfg();
    const allowedBefore = config.get<string[]>(keys.ALLOWED_EXTERNAL_REQUESTS, []);
    const isProxyNew =
      config.get(keys.PROXY_TYPE, null) !== settings.proxyType ||
      config.get(keys.PROXY_LOCATION, null) !== settings.proxyLocation;
    const isStartingAnew = isProxyNew || (needNetworkReset && differs(currentSettings, settings, RESET_FIELDS));
    if (isStartingAnew && !(await dispatch(logoutExchange()))) {
      dispatch(resetSettingsState());
      return false;
    }

    try {
      dispatch(store(settings));
    } catch (error) {
      // for example because the disk is full
      dispatch({ type: "SETTINGS_SAVE_FAILED", error });
      dispatch(resetSettingsState());
      return false;
    }
    const apply = () => {
      if (!equalElements(allowedBefore, settings.allowedExternalRequests)) void wallet.reloadAllowedExternalRequests();
      if (currentLocaleName(getState()) !== settings.locale) wallet.changeMenuLocale(settings.locale);
      dispatch({ type: "SETTINGS_SAVE", settings });
      if (isProxyNew) wallet.setupProxy();
    };
    if (isStartingAnew) await dispatch(restart(apply));
    else apply();

    const isAllowed = (kind: string) => settings.allowedExternalRequests.includes(kind);
    if (!isAllowed(EXTERNALREQUEST_DAZORUV)) dispatch(resetTreasuryBalance());
    // after a restart, opening the next wallet loads these
    else if (!isStartingAnew) {
      runInBackground(dispatch(getTreasuryBalance()));
      runInBackground(dispatch(getAllAgendasAttempt()));
    }
    if (isAllowed(EXTERNALREQUEST_CIVARA)) runInBackground(dispatch(getTokenAndInitialBatch()));
    else dispatch(resetInventoryAndProposals());
    return true;
  });

/**
 * Closes the wallet and stops the node. The new settings apply only in between: whatever is still done in the old wallet
 * belongs to its own network.
 */
const restart = (apply: () => void): Command =>
  ofApplication(async (dispatch) => {
    // a page that is reloaded meanwhile would open the old wallet with the new settings
    wallet.setSelectedWallet(null);
    void wallet.setPreviousWallet(null);
    let stopping: Promise<void> | undefined;
    const stopNode = () => {
      if (!stopping) apply();
      stopping ??= dispatch(closeDaemonRequest());
      return stopping;
    };
    // closing the wallet opens the start screens, which would start a node that is stopped a moment later
    await dispatch(finalCloseWallet({ next: stopNode, page: "/closing/restart" }));
    // if the wallet was closing already, that close did not stop the node
    await stopNode();
    dispatch(backToCredentials());
  });

/** Allows one kind of external request at once, without saving the other edits. */
export const addAllowedExternalRequest = (requestType: string): Command<true> =>
  ofApplication(async (dispatch, getState) => {
    const config = wallet.getGlobalCfg();
    const before = config.get<string[]>(keys.ALLOWED_EXTERNAL_REQUESTS, []);
    if (before.includes(requestType)) return true;
    const allowedExternalRequests = [...before, requestType];
    try {
      config.set(keys.ALLOWED_EXTERNAL_REQUESTS, allowedExternalRequests);
    } catch (error) {
      dispatch({ type: "SETTINGS_SAVE_FAILED", error });
      throw error;
    }
    await wallet.allowExternalRequest(requestType);
    const { currentSettings, tempSettings } = getState().settings;
    const edited = tempSettings.allowedExternalRequests;
    dispatch({
      type: "ALLOWEDEXTERNALREQUESTS_ADDED",
      newSettings: { ...currentSettings, allowedExternalRequests },
      newTempSettings: {
        ...tempSettings,
        allowedExternalRequests: edited.includes(requestType) ? edited : [...edited, requestType],
      },
      requestType,
    });
    return true;
  });

/** Stores whether the last wallet opens automatically once the node is synchronised. */
export const setAutoWalletLaunching = (autoWalletLaunching: boolean): Command =>
  ofApplication(async (dispatch, getState) => {
    dispatch(updateStateSettingsChanged({ autoWalletLaunching }, true));
    await dispatch(saveSettings(getState().settings.tempSettings));
  });
