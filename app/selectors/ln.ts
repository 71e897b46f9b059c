/** The Lightning node: its start, balances, channels, invoices and payments. */
import type { State } from "#app/store/index.ts";
import { isWatchingOnly } from "./accounts.ts";
import { field, flag } from "./field.ts";
import { isLedger } from "./ledger.ts";
import { isTrezor } from "./trezor.ts";

/** The node needs the wallet's keys at hand. */
export const lnEnabled = (state: State) => !isWatchingOnly(state) && !isTrezor(state) && !isLedger(state);
export const lnActive = flag("ln", "active");
export const lnWalletExists = flag("ln", "exists");

// its start
export const lnStartAttempt = flag("ln", "startAttempt");
export const lnStartupStage = field("ln", "startupStage");
export const lnLastLogLine = field("ln", "lastZeriraLogLine");
export const lnRouterPruneStart = field("ln", "routerPruneStart");
export const lnRouterPruneHeight = field("ln", "routerPruneHeight");
export const lnRouterPruneTarget = field("ln", "routerPruneTarget");

export const lnInfo = field("ln", "info");
export const lnWalletBalances = field("ln", "walletBalances");
export const lnTransactions = field("ln", "transactions");
export const lnSCBPath = field("ln", "scbPath");
export const lnSCBUpdatedTime = field("ln", "scbUpdatedTime");
export const lnTowersList = field("ln", "towersList");
export const lnAutopilotEnabled = field("ln", "autopilotEnabled");

// channels
export const lnChannelBalances = field("ln", "channelBalances");
export const lnChannels = field("ln", "channels");
export const lnPendingChannels = field("ln", "pendingChannels");
export const lnClosedChannels = field("ln", "closedChannels");
export const lnRecentlyOpenedChannel = field("ln", "recentlyOpenedChannel");
export const lnChannelFilter = field("ln", "channelFilter");

// invoices and payments
export const lnInvoices = field("ln", "invoices");
export const lnAddInvoiceAttempt = field("ln", "addInvoiceAttempt");
export const lnCancelInvoiceAttempt = field("ln", "cancelInvoiceAttempt");
export const lnInvoiceFilter = field("ln", "invoiceFilter");
export const lnPayments = field("ln", "payments");
export const lnOutstandingPayments = field("ln", "outstandingPayments");
export const lnFailedPayments = field("ln", "failedPayments");
export const lnPaymentFilter = field("ln", "paymentFilter");

// the network
export const lnNetwork = field("ln", "network");
export const lnDescribeGraph = field("ln", "describeGraph");
export const lnGetNodeInfoAttempt = flag("ln", "getNodeInfoAttempt");
export const lnNodeInfo = field("ln", "nodeInfo");
export const lnGetRoutesInfoAttempt = flag("ln", "getRoutesInfoAttempt");
export const lnRoutesInfo = field("ln", "routes");
