/*
 * Gathers the state and the commands of the Lightning views into one flat object. A call reads
 * each value through its own selector and spreads the bound commands in beside them, so a caller
 * just destructures what it needs. All the selectors run even for a caller that takes a single
 * value.
 */
import * as commands from "#app/actions/LNActions.ts";
import * as selectors from "#app/selectors/index.ts";
import { useCommands, useSelector } from "#app/store/react.ts";

/**
 * Only the commands picked here can be bound. A new one has to be added both to this list and to
 * lnCommands.
 */
const {
  addInvoice,
  cancelInvoice,
  closeChannel,
  decodePayRequest,
  exportBackup,
  openChannel,
  sendPayment,
  startZerira,
  updateLNWalletBalances,
  verifyBackup,
} = commands;

/**
 * Built once for the module, so useCommands gets the same object on each render. The keys are the
 * names that callers see, and must differ from the state's names in useLNPage, which are spread
 * later and would replace them.
 */
const lnCommands = {
  addInvoice,
  cancelInvoice,
  closeChannel,
  decodePayRequest,
  exportBackup,
  openChannel,
  sendPayment,
  startZerira,
  updateWalletBalances: updateLNWalletBalances,
  verifyBackup,
};

/** The selectors for the Lightning screens, and the commands that several of them use. */
export const useLNPage = () => ({
  ...useCommands(lnCommands),
  tsDate: useSelector(selectors.tsDate),
  isMainNet: useSelector(selectors.isMainNet),

  // the node's start
  lightningWalletExists: useSelector(selectors.lnWalletExists),
  startAttempt: useSelector(selectors.lnStartAttempt),
  startupStage: useSelector(selectors.lnStartupStage),
  lastLogLine: useSelector(selectors.lnLastLogLine),
  routerPruneTarget: useSelector(selectors.lnRouterPruneTarget),
  routerPruneHeight: useSelector(selectors.lnRouterPruneHeight),
  routerPruneStart: useSelector(selectors.lnRouterPruneStart),
  defaultAccount: useSelector(selectors.defaultSpendingAccount),
  runningIndicator: useSelector(selectors.getRunningIndicator),

  // the running node
  info: useSelector(selectors.lnInfo),
  walletBalances: useSelector(selectors.lnWalletBalances),
  transactions: useSelector(selectors.lnTransactions),
  scbPath: useSelector(selectors.lnSCBPath),
  scbUpdatedTime: useSelector(selectors.lnSCBUpdatedTime),

  channelBalances: useSelector(selectors.lnChannelBalances),
  channels: useSelector(selectors.lnChannels),
  pendingChannels: useSelector(selectors.lnPendingChannels),
  closedChannels: useSelector(selectors.lnClosedChannels),
  recentNodes: useSelector(selectors.lnRecentNodes),
  describeGraph: useSelector(selectors.lnDescribeGraph),

  invoices: useSelector(selectors.lnInvoices),
  addInvoiceAttempt: useSelector(selectors.lnAddInvoiceAttempt),
  payments: useSelector(selectors.lnPayments),
});
