/** The Lightning node: its start, balances, channels, invoices and payments. */
import { uniqBy } from "es-toolkit";
import type { LNPayment, LNPaymentRequest } from "#app/constants/lightning.ts";
import { PAYMENT_STATUS_CONFIRMED, PAYMENT_STATUS_FAILED, PAYMENT_STATUS_PENDING } from "#app/constants/quelmont.ts";
import type { State } from "#app/store/index.ts";
import { isWatchingOnly } from "./accounts.ts";
import { createSelector } from "./createSelector.ts";
import { field, flag } from "./field.ts";
import { isLedger } from "./ledger.ts";
import { isTrezor } from "./trezor.ts";

/** Lightning is not available to a watching-only wallet, since the node needs the private keys. */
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

/** The node at the other end of one of the wallet's channels. */
export type RecentNode = { pubKey: string; alias: string };

export const lnRecentNodes = createSelector(
  [lnPendingChannels, lnChannels, lnClosedChannels, lnDescribeGraph],
  (pending, open, closed, graph): RecentNode[] => {
    const aliases = new Map([...pending, ...open, ...closed].map(({ remotePubkey: key }) => [key, key]));
    // not collected in a map, because the network has tens of thousands of nodes
    for (const { pubKey, alias } of "nodeList" in graph ? graph.nodeList : []) {
      if (alias && aliases.has(pubKey)) aliases.set(pubKey, alias);
    }
    return Array.from(aliases, ([pubKey, alias]) => ({ pubKey, alias }));
  },
);

/**
 * A succeeded, pending or failed payment. A succeeded one is the daemon's own record, whose status is a number: there
 * may be tens of thousands, too many to copy.
 */
export type PaymentListEntry = Pick<LNPayment, "paymentHash" | "valueAtoms" | "creationDate"> &
  Partial<Pick<LNPayment, "fee" | "paymentRequest" | "htlcsList">> &
  Partial<Pick<LNPaymentRequest, "description" | "destination">> & { status: number | string; paymentError?: string };

export const paymentStatus = ({ status }: PaymentListEntry): string =>
  typeof status === "string" ? status : PAYMENT_STATUS_CONFIRMED;

const requested = (decoded: LNPaymentRequest, status: string, paymentError = ""): PaymentListEntry => ({
  paymentHash: decoded.paymentHash,
  valueAtoms: decoded.numAtoms,
  creationDate: decoded.timestamp,
  description: decoded.description,
  destination: decoded.destination,
  status,
  paymentError: paymentError && `${paymentError.charAt(0).toUpperCase()}${paymentError.slice(1)}`,
});

/** All payments, without duplicates: a succeeded entry replaces a pending one, and that a failed one. */
export const lnPaymentEntries = createSelector(
  [lnPayments, lnOutstandingPayments, lnFailedPayments],
  (payments, outstanding, failed): readonly PaymentListEntry[] => {
    const others = [
      ...Object.values(outstanding).map(({ decoded }) => requested(decoded, PAYMENT_STATUS_PENDING)),
      ...failed.map(({ decoded, paymentError }) => requested(decoded, PAYMENT_STATUS_FAILED, paymentError)),
    ];
    if (others.length === 0) return payments;
    const done = new Set(payments.map(({ paymentHash }) => paymentHash));
    const unknown = others.filter(({ paymentHash }) => !done.has(paymentHash));
    return [...payments, ...uniqBy(unknown, ({ paymentHash }) => paymentHash)];
  },
);
