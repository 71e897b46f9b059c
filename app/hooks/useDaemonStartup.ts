import { useMemo } from "react";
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
import type { Dispatch, State } from "#app/store/index.ts";
import { useDispatch, useSelector } from "#app/store/react.ts";

const readValues = (state: State) => ({
  appVersion: selectors.appVersion(state),
  updateAvailable: selectors.updateAvailable(state),
  setLanguage: selectors.setLanguage(state),
  showTutorial: selectors.showTutorial(state),
  showSpvChoice: selectors.showSpvChoice(state),
  showPrivacy: selectors.showPrivacy(state),
  availableLanguages: selectors.sortedLocales(state),
  defaultLocale: selectors.defaultLocaleName(state),
  autoWalletLaunching: selectors.autoWalletLaunching(state),

  isAdvancedDaemon: selectors.isAdvancedDaemon(state),
  isSPV: selectors.isSPV(state),
  isTestNet: selectors.isTestNet(state),

  getDaemonStarted: selectors.getDaemonStarted(state),
  getDaemonSynced: selectors.getDaemonSynced(state),
  getCurrentBlockCount: selectors.getCurrentBlockCount(state),
  getNeededBlocks: selectors.getNeededBlocks(state),
  getEstimatedTimeLeft: selectors.getEstimatedTimeLeft(state),
  daemonWarning: selectors.daemonWarning(state),

  availableWallets: selectors.sortedAvailableWallets(state),
  selectedWalletSelector: selectors.getSelectedWallet(state),
  startWalletServiceAttempt: selectors.startWalletServiceAttempt(state),
  isSettingAccountsPassphrase: selectors.isSettingAccountsPassphrase(state),

  syncAttemptRequest: selectors.getSyncAttemptRequest(state),
  synced: selectors.synced(state),
  peerCount: selectors.peerCount(state),
  syncFetchMissingCfiltersAttempt: selectors.syncFetchMissingCfiltersAttempt(state),
  syncFetchMissingCfiltersStart: selectors.syncFetchMissingCfiltersStart(state),
  syncFetchMissingCfiltersEnd: selectors.syncFetchMissingCfiltersEnd(state),
  syncFetchHeadersAttempt: selectors.syncFetchHeadersAttempt(state),
  syncFetchHeadersCount: selectors.syncFetchHeadersCount(state),
  syncFetchHeadersFirstHeaderTime: selectors.syncFetchHeadersFirstHeaderTime(state),
  syncFetchHeadersLastHeaderTime: selectors.syncFetchHeadersLastHeaderTime(state),
  syncFetchHeadersComplete: selectors.syncFetchHeadersComplete(state),
  syncFetchTimeStart: selectors.syncFetchTimeStart(state),
  syncDiscoverAddressesAttempt: selectors.syncDiscoverAddressesAttempt(state),
  syncRescanAttempt: selectors.syncRescanAttempt(state),

  trezorDevice: selectors.trezorDevice(state),
  ledgerDevice: selectors.ledgerDevice(state),
  isTrezor: selectors.isTrezor(state),
  isLedger: selectors.isLedger(state),

  stakeTransactions: selectors.stakeTransactions(state),
  rememberedVspHost: selectors.getRememberedVspHost(state),
  isProcessingManaged: selectors.isProcessingManaged(state),
  isProcessingUnmanaged: selectors.isProcessingUnmanaged(state),
  needsProcessManagedTickets: selectors.needsProcessManagedTickets(state),
  availableVSPs: selectors.getAvailableVSPs(state),
  resendBALLOTDVoteChoicesAttempt: selectors.resendBALLOTDVoteChoicesAttempt(state),
});

const commands = {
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
  stopConnecting: daemon.stopConnecting,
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
  setCoinjoinCfg: (mixedNumber: number, changeNumber: number) => mixer.setCoinjoinCfg({ mixedNumber, changeNumber }),
  onProcessManagedTickets: vsp.processManagedTickets,
  onProcessUnmanagedTickets: vsp.processUnmanagedTickets,
  setCanDisableProcessManaged: vsp.setCanDisableProcessManaged,
  getNotAbstainVotes: vsp.getNotAbstainVotes,
  getRecentlyUpdatedUsedVSPs: vsp.getRecentlyUpdatedUsedVSPs,
  onResendBALLOTDVoteChoices: vsp.resendBALLOTDVoteChoices,
};

type Bound<Command> = Command extends (...args: infer Args) => (...store: never[]) => infer Result
  ? (...args: Args) => Result
  : never;
type Commands = { [Name in keyof typeof commands]: Bound<(typeof commands)[Name]> };

const bound = (dispatch: Dispatch) =>
  Object.fromEntries(
    Object.entries(commands).map(([name, command]) => [
      name,
      (...args: unknown[]) => dispatch((command as (...args: unknown[]) => never)(...args)),
    ]),
  ) as Commands;

/** All that the start screens read and do. The commands stay the same ones from one drawing to the next. */
export const useDaemonStartup = () => {
  const dispatch = useDispatch();
  const run = useMemo(
    () => ({
      ...bound(dispatch),
      goToErrorPage: () => dispatch(goToError()),
      goToHome: () => dispatch(goToHomePage()),
    }),
    [dispatch],
  );
  return { ...useSelector(readValues, shallowEqual), ...run };
};
