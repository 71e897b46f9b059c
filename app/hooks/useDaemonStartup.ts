/*
 * Connects the start screens to the store through two tables, one of selectors and one of action
 * creators. The hook reads the chosen selectors in a single subscription, compares the results
 * value by value, and adds the commands bound to the store. A screen thus receives one flat
 * object: state comes in through the selectors, and user actions go out through the commands. Both
 * tables are built once when the module loads, so renders share them.
 */
import { shallowEqual } from "react-redux";
import * as mixer from "#app/actions/AccountMixerActions.ts";
import { validateMasterPubKey } from "#app/actions/accounts/masterPubKey.ts";
import { goToError, goToHomePage } from "#app/actions/application/navigation.ts";
import * as daemon from "#app/actions/DaemonActions.ts";
import * as ledger from "#app/actions/LedgerActions.ts";
import * as trezor from "#app/actions/TrezorActions.ts";
import * as vsp from "#app/actions/VSPActions.ts";
import * as loader from "#app/actions/WalletLoaderActions.ts";
import * as selectors from "#app/selectors/index.ts";
import type { State } from "#app/store/index.ts";
import { useCommands, useSelector } from "#app/store/react.ts";

/**
 * The keys are the names under which screens receive the values, and also what they may list in
 * `names`. Each selector gets the whole state. It has to return the same reference while its
 * result is unchanged: one that builds a new array or object on every call would make the shallow
 * comparison fail and render its screens after every change of the store.
 */
const values = {
  appVersion: selectors.appVersion,
  updateAvailable: selectors.updateAvailable,
  setLanguage: selectors.setLanguage,
  showTutorial: selectors.showTutorial,
  showSpvChoice: selectors.showSpvChoice,
  showPrivacy: selectors.showPrivacy,
  availableLanguages: selectors.sortedLocales,
  defaultLocale: selectors.defaultLocaleName,
  autoWalletLaunching: selectors.autoWalletLaunching,

  isAdvancedDaemon: selectors.isAdvancedDaemon,
  isSPV: selectors.isSPV,
  isTestNet: selectors.isTestNet,

  getDaemonStarted: selectors.getDaemonStarted,
  getDaemonSynced: selectors.getDaemonSynced,
  getCurrentBlockCount: selectors.getCurrentBlockCount,
  getNeededBlocks: selectors.getNeededBlocks,
  getEstimatedTimeLeft: selectors.getEstimatedTimeLeft,
  daemonWarning: selectors.daemonWarning,

  availableWallets: selectors.sortedAvailableWallets,
  selectedWalletSelector: selectors.getSelectedWallet,
  startWalletServiceAttempt: selectors.startWalletServiceAttempt,
  isSettingAccountsPassphrase: selectors.isSettingAccountsPassphrase,

  syncAttemptRequest: selectors.getSyncAttemptRequest,
  synced: selectors.synced,
  peerCount: selectors.peerCount,
  syncFetchMissingCfiltersAttempt: selectors.syncFetchMissingCfiltersAttempt,
  syncFetchMissingCfiltersStart: selectors.syncFetchMissingCfiltersStart,
  syncFetchMissingCfiltersEnd: selectors.syncFetchMissingCfiltersEnd,
  syncFetchHeadersAttempt: selectors.syncFetchHeadersAttempt,
  syncFetchHeadersCount: selectors.syncFetchHeadersCount,
  syncFetchHeadersFirstHeaderTime: selectors.syncFetchHeadersFirstHeaderTime,
  syncFetchHeadersLastHeaderTime: selectors.syncFetchHeadersLastHeaderTime,
  syncFetchHeadersComplete: selectors.syncFetchHeadersComplete,
  syncFetchTimeStart: selectors.syncFetchTimeStart,
  syncDiscoverAddressesAttempt: selectors.syncDiscoverAddressesAttempt,
  syncRescanAttempt: selectors.syncRescanAttempt,

  trezorDevice: selectors.trezorDevice,
  ledgerDevice: selectors.ledgerDevice,
  isTrezor: selectors.isTrezor,
  isLedger: selectors.isLedger,

  unspentTickets: selectors.unspentTickets,
  rememberedVspHost: selectors.getRememberedVspHost,
  isProcessingManaged: selectors.isProcessingManaged,
  isProcessingUnmanaged: selectors.isProcessingUnmanaged,
  needsProcessManagedTickets: selectors.needsProcessManagedTickets,
  availableVSPs: selectors.getAvailableVSPs,
  resendBALLOTDVoteChoicesAttempt: selectors.resendBALLOTDVoteChoicesAttempt,
};

/**
 * Object.keys is typed as plain strings. The cast holds because the table is a literal with
 * exactly these keys.
 */
const allNames = Object.keys(values) as (keyof typeof values)[];
/**
 * Derives the type of each value from its selector, so a new entry in the table needs no second
 * declaration.
 */
type Values = { [Name in keyof typeof values]: ReturnType<(typeof values)[Name]> };

/**
 * Stands outside the hook so that every render passes the same object to `useCommands`. Built
 * inside, it would be new each time, and the commands could not be kept by the identity of their
 * table.
 */
const commands = {
  goToErrorPage: goToError,
  goToHome: goToHomePage,

  onShowLanguage: daemon.showLanguage,
  onShowPrivacy: daemon.showPrivacy,
  onShowSpvChoice: daemon.showSpvChoice,
  onShowTutorial: daemon.showTutorial,
  onShowGetStarted: daemon.showGetStarted,
  onSelectLanguage: daemon.selectLanguage,
  toggleSpv: daemon.toggleSpv,
  setupStandardPrivacy: daemon.setupStandardPrivacy,
  setupDisabledPrivacy: daemon.setupDisabledPrivacy,
  finishPrivacy: daemon.finishPrivacy,
  finishTutorial: daemon.finishTutorial,

  onStartDaemon: daemon.startDaemon,
  onConnectDaemon: daemon.connectDaemon,
  onCloseDaemon: daemon.closeDaemonRequest,
  syncDaemon: daemon.syncDaemon,
  checkNetworkMatch: daemon.checkNetworkMatch,
  onGetVavaLogs: daemon.getVavaLastLineLogs,
  getVaviduridLogs: daemon.getVaviduridLogs,

  onGetAvailableWallets: daemon.getAvailableWallets,
  checkDisplayWalletGradients: daemon.checkDisplayWalletGradients,
  onCreateWallet: daemon.createWallet,
  onRemoveWallet: daemon.removeWallet,
  onStartWallet: daemon.startWallet,
  // Passes on exactly these two arguments; further ones from a caller, such as an event, are
  // dropped.
  onOpenWallet: (publicPassphrase: string, isRetry?: boolean) => loader.openWalletAttempt(publicPassphrase, isRetry),
  getSelectedWallet: loader.getSelectedWallet,
  setSelectedWallet: loader.setSelectedWallet,
  onRetryStartRPC: loader.startRpcRequestFunc,
  startSPVSync: loader.spvSyncAttempt,
  onCloseWallet: loader.closeWalletRequest,
  stopUnfinishedWallet: loader.stopUnfinishedWallet,
  setAutoWalletLaunching: loader.setAutoWalletLaunching,

  trezorConnect: trezor.connect,
  trezorEnable: trezor.enableTrezor,
  trezorDisable: trezor.disableTrezor,
  trezorAlertNoConnectedDevice: trezor.alertNoConnectedDevice,
  trezorGetWalletCreationMasterPubKey: trezor.getWalletCreationMasterPubKey,
  ledgerConnect: ledger.connect,
  ledgerEnable: ledger.enableLedger,
  ledgerDisable: ledger.disableLedger,
  ledgerAlertNoConnectedDevice: ledger.alertNoConnectedDevice,
  ledgerGetWalletCreationMasterPubKey: ledger.getWalletCreationMasterPubKey,
  validateMasterPubKey,

  getCoinjoinOutputspByAcct: mixer.getCoinjoinOutputspByAcct,
  // Turns positions into named fields: (2, 3) becomes mixedNumber 2 and changeNumber 3. Both are
  // plain numbers, so the type checker doesn't notice when a caller swaps them.
  setCoinjoinCfg: (mixedNumber: number, changeNumber: number) => mixer.setCoinjoinCfg({ mixedNumber, changeNumber }),
  onProcessManagedTickets: vsp.processManagedTickets,
  onProcessUnmanagedTickets: vsp.processUnmanagedTickets,
  setCanDisableProcessManaged: vsp.setCanDisableProcessManaged,
  getNotAbstainVotes: vsp.getNotAbstainVotes,
  getRecentlyUpdatedUsedVSPs: vsp.getRecentlyUpdatedUsedVSPs,
  onResendBALLOTDVoteChoices: vsp.resendBALLOTDVoteChoices,
};

/**
 * All values and commands of the start screens. The commands keep their identity across renders.
 *
 * Some values change many times a second while a wallet synchronises. With `names` the caller gets only these values, and
 * renders again only when one of them changes.
 */
export const useDaemonStartup = <Name extends keyof Values = keyof Values>(names?: readonly Name[]) => {
  // Builds a new object on each call, so the default comparison by reference would render after
  // every change of the store; `shallowEqual` compares the values inside. With ["synced"], a new
  // peer count gives { synced: false } again and no render follows. A caller may write the array
  // inline, since only its contents matter. Without `names` every selector in the table runs
  // whenever the store changes.
  const read = (state: State) => Object.fromEntries((names ?? allNames).map((name) => [name, values[name](state)]));
  // The cast restores the types that Object.fromEntries loses. The commands are returned in full
  // whatever `names` says. They are spread last, so a command with the name of a value would hide
  // it: keep the keys of the two tables distinct.
  return { ...(useSelector(read, shallowEqual) as Pick<Values, Name>), ...useCommands(commands) };
};
