/** The Lightning node that the wallet runs on one of its accounts. */
import type {
  LNAddedInvoice,
  LNChannel,
  LNChannelBalances,
  LNClosedChannel,
  LNGraph,
  LNInfo,
  LNInvoice,
  LNNetworkInfo,
  LNNodeInfo,
  LNPayment,
  LNPaymentRequest,
  LNPendingChannel,
  LNRoutes,
  LNSendResponse,
  LNTower,
  LNTransaction,
  LNWalletBalances,
} from "#app/constants/lightning.ts";
import type { ClientKey } from "#app/constants/records.ts";
import {
  type Bare,
  type Failure,
  none,
  type Requests,
  type Rules,
  request,
  type StateOf,
  slice,
} from "./core/slice.ts";
import type { ListDirection } from "./core/TransactionIndex.ts";

/** Resolves or rejects the call that waits for the payment; removed with the entry. */
export type OutstandingPayment = {
  /**
   * The callbacks are functions kept in the state, so an entry does not survive a conversion to
   * JSON. The answer is optional, and the waiting code must cope with undefined.
   */
  resolve: (answer?: LNSendResponse) => void;
  reject: (reason?: unknown) => void;
  /**
   * Kept beside the callbacks so that the payment can still be described after it failed:
   * `FailedPayment` requires this field and makes the callbacks optional.
   */
  decoded: LNPaymentRequest;
};
/** Without `paymentError` the daemon refused the payment before sending it. */
export type FailedPayment = Partial<OutstandingPayment> & { decoded: LNPaymentRequest; paymentError?: string };

export type LnListFilter = { search: string | null; listDirection: ListDirection; type: string | null };
/**
 * Has no direction, unlike the filter for invoices and payments.
 */
export type LnChannelFilter = { search: string | null; type: string | null };

/**
 * The invoice and the payment filter both start with this same object, so it must not be changed
 * in place. Their actions put another object into the field instead.
 */
const ALL_NEWEST_FIRST: LnListFilter = { search: null, listDirection: "desc", type: null };

/**
 * Covers the fields that have an initial value in `node`. The update rule stores the whole answer,
 * so more fields can be present at run time, but typed code sees these three.
 */
type ShownWalletBalances = Pick<LNWalletBalances, "totalBalance" | "confirmedBalance" | "unconfirmedBalance">;
type ShownChannelBalances = Pick<
  LNChannelBalances,
  "balance" | "pendingOpenBalance" | "maxInboundAmount" | "maxOutboundAmount"
>;

/** Data of the running node; cleared when it stops. */
const node = {
  active: false,
  exists: false,
  client: none<ClientKey>(),
  wtClient: none<ClientKey>(),
  inClient: none<ClientKey>(),
  apClient: none<ClientKey>(),
  info: {} as Partial<Pick<LNInfo, "version" | "identityPubkey" | "alias">>,
  walletBalances: { totalBalance: 0, confirmedBalance: 0, unconfirmedBalance: 0 } as ShownWalletBalances,
  channelBalances: {
    balance: 0,
    pendingOpenBalance: 0,
    maxInboundAmount: 0,
    maxOutboundAmount: 0,
  } as ShownChannelBalances,
  channels: [] as LNChannel[],
  pendingChannels: [] as LNPendingChannel[],
  closedChannels: [] as LNClosedChannel[],
  /** newest first, like the payments */
  invoices: [] as LNInvoice[],
  payments: [] as LNPayment[],
  /** by payment hash in hexadecimal */
  outstandingPayments: {} as Readonly<Record<string, OutstandingPayment>>,
  failedPayments: [] as FailedPayment[],
  scbPath: "",
  scbUpdatedTime: 0 as number | Date,
  network: none<LNNetworkInfo>(),
  /** an error after a failed request */
  nodeInfo: none<unknown>(),
  getNodeInfoAttempt: false,
  routes: none<LNRoutes>(),
  getRoutesInfoAttempt: false,
  towersList: [] as LNTower[],
  recentlyOpenedChannel: none<string | null>(),
  lastZeriraLogLine: "",
  routerPruneTarget: 0,
  routerPruneHeight: 0,
};

/**
 * The place of a field decides what happens when the node stops, because `LNWALLET_ZERIRA_STOPPED`
 * writes all of `node` back. After a stop `payments` is an empty list again, while `invoiceFilter`
 * and `transactions`, declared outside `node`, keep their values.
 */
const fields = {
  application: {},
  wallet: {
    ...node,
    startAttempt: false,
    startupStage: none<string | null>(),
    addInvoiceAttempt: false,
    cancelInvoiceAttempt: false,
    invoiceFilter: ALL_NEWEST_FIRST,
    paymentFilter: ALL_NEWEST_FIRST,
    channelFilter: { search: null, type: null } as LnChannelFilter,
    /** an empty list until it is first loaded */
    describeGraph: [] as LNGraph | never[],
    autopilotEnabled: false,
    transactions: [] as LNTransaction[],
    /** the block height at the first progress report */
    routerPruneStart: 0,
  },
};

export type LnState = StateOf<typeof fields>;

type InvoiceChange = { invoice: LNInvoice; invoices: LNInvoice[] };

/**
 * Some of these names, such as `LNWALLET_OPENCHANNEL`, have a payload type but no rule below.
 */
export type LnPayloads = Requests<
  | "LNWALLET_CANCELINVOICE"
  | "LNWALLET_ADDWATCHTOWER"
  | "LNWALLET_CLOSECHANNEL"
  | "LNWALLET_CONNECT"
  | "LNWALLET_CREATEACCOUNT"
  | "LNWALLET_EXPORTBACKUP"
  | "LNWALLET_FUNDWALLET"
  | "LNWALLET_GETNETWORKINFO"
  | "LNWALLET_GETTRANSACTIONS"
  | "LNWALLET_GET_AUTOPILOT_STATUS"
  | "LNWALLET_LISTWATCHTOWERS"
  | "LNWALLET_MODIFY_AUTOPILOT_STATUS"
  | "LNWALLET_OPENCHANNEL"
  | "LNWALLET_REMOVEWATCHTOWER"
  | "LNWALLET_SCBRESTORE"
  | "LNWALLET_SCBRESTOREUNPACK"
  | "LNWALLET_STARTUPSYNC"
  | "LNWALLET_STARTZERIRA"
  | "LNWALLET_UNLOCK"
  | "LNWALLET_VERIFYBACKUP"
  | "LNWALLET_WITHDRAWWALLET"
> & {
  LNWALLET_ADDINVOICE_ATTEMPT: { memo: string; value: number };
  LNWALLET_ADDINVOICE_SUCCESS: { paymentRequest: LNAddedInvoice };
  LNWALLET_ADDINVOICE_FAILED: Failure;
  LNWALLET_STARTUP_ATTEMPT: Bare;
  LNWALLET_STARTUP_FAILED: Failure;
  LNWALLET_STARTUP_SUCCESS: Bare;
  LNWALLET_STARTUP_CHANGEDSTAGE: { stage?: string | null };
  LNWALLET_CONNECT_SUCCESS: { lnClient: ClientKey; wtClient: ClientKey; inClient: ClientKey; apClient: ClientKey };
  LNWALLET_WAITSYNC_PROGRESS: {
    lastZeriraLogLine: string;
    routerPruneTarget: number;
    routerPruneHeight: number;
    firstRouterPruneHeight: number;
  };
  LNWALLET_ZERIRA_STOPPED: Bare;
  LNWALLET_CHECKED: { exists?: unknown };
  LNWALLET_INFO_UPDATED: LNInfo;
  LNWALLET_BALANCE_UPDATED: { balances: LNWalletBalances };
  LNWALLET_CHANNELBALANCE_UPDATED: { channelBalances: LNChannelBalances };
  LNWALLET_CHANNELLIST_UPDATED: {
    channels: LNChannel[];
    pendingChannels: LNPendingChannel[];
    closedChannels: LNClosedChannel[];
  };
  LNWALLET_LATESTINVOICES_UPDATED: { invoices: LNInvoice[] };
  LNWALLET_LATESTPAYMENTS_UPDATED: { payments: LNPayment[] };
  LNWALLET_INVOICE_SETTLED: InvoiceChange;
  LNWALLET_INVOICE_OPENED: InvoiceChange;
  LNWALLET_INVOICE_EXPIRED: InvoiceChange;
  LNWALLET_INVOICE_CANCELED: InvoiceChange;
  LNWALLET_SENDPAYMENT_ATTEMPT: { payReq: string; rhashHex: string; payData: OutstandingPayment };
  LNWALLET_SENDPAYMENT_SUCCESS: { rhashHex: string };
  LNWALLET_SENDPAYMENT_FAILED: { error?: unknown; rhashHex?: string | null; payData: FailedPayment };
  LNWALLET_SCBINFO_UPDATED: { scbPath: string; scbUpdatedTime: number | Date };
  LNWALLET_GETNETWORKINFO_SUCCESS: { network: LNNetworkInfo };
  LNWALLET_GETNODEINFO_ATTEMPT: Bare;
  LNWALLET_GETNODEINFO_SUCCESS: { nodeInfo: LNNodeInfo };
  LNWALLET_GETNODEINFO_FAILED: Failure;
  LNWALLET_GETROUTESINFO_ATTEMPT: Bare;
  LNWALLET_GETROUTESINFO_SUCCESS: { routes: LNRoutes };
  LNWALLET_GETROUTESINFO_FAILED: Failure;
  LNWALLET_LISTWATCHTOWERS_SUCCESS: { towersList: LNTower[] };
  LNWALLET_CHANGE_INVOICE_FILTER: { invoiceFilter: LnListFilter };
  LNWALLET_CHANGE_PAYMENT_FILTER: { paymentFilter: LnListFilter };
  LNWALLET_CHANGE_CHANNEL_FILTER: { channelFilter: LnChannelFilter };
  LNWALLET_RECENTLY_OPENEDCHANNEL: { channelPoint?: string | null };
  LNWALLET_DESCRIBEGRAPH_UPDATED: { describeGraph: LNGraph };
  LNWALLET_GET_AUTOPILOT_STATUS_SUCCESS: { active: boolean };
  LNWALLET_GETTRANSACTIONS_SUCCESS: { transactions: LNTransaction[] };
  LNWALLET_PAYSTREAM_CREATED: { payStream?: unknown };
};

/**
 * Picks the list out of the payload, so that the single `invoice` of an event does not get into
 * the state. Nothing is merged or sorted here: the sender must supply the complete list, newest
 * first.
 */
const withInvoices = ({ invoices }: { invoices: LNInvoice[] }) => ({ invoices });

/**
 * Returns a new record and leaves the old one unchanged; hashes without an entry are ignored. With
 * entries for aa and bb and the set of bb and cc, aa remains. Inside this function `settled` means
 * the parameter, not the function below.
 */
const without = (outstanding: LnState["outstandingPayments"], settled: ReadonlySet<string>) =>
  Object.fromEntries(Object.entries(outstanding).filter(([hash]) => !settled.has(hash)));

/**
 * Removes the entry of one payment, for a success and a failure alike. It calls neither `resolve`
 * nor `reject`, so the code that ends the waiting call cannot rely on finding the callbacks in the
 * state afterwards. The hash is optional because a failure may come without one.
 */
const settled = ({ rhashHex }: { rhashHex?: string | null }, { outstandingPayments }: LnState) => ({
  outstandingPayments: without(outstandingPayments, new Set([rhashHex ?? ""])),
});

/**
 * A start passes through several rules: the attempt clears `active` and the old clients, the
 * connection stores new ones, and `LNWALLET_STARTUP_SUCCESS` sets `active`. A stored client alone
 * therefore does not show that the start is complete.
 */
export const ln = slice(fields, {
  LNWALLET_STARTUP_ATTEMPT: {
    startAttempt: true,
    active: false,
    client: undefined,
    wtClient: undefined,
    inClient: undefined,
    apClient: undefined,
    startupStage: undefined,
  },
  LNWALLET_STARTUP_FAILED: { startAttempt: false, startupStage: undefined },
  LNWALLET_STARTUP_SUCCESS: { startAttempt: false, exists: true, active: true, startupStage: undefined },
  LNWALLET_STARTUP_CHANGEDSTAGE: ({ stage }) => ({ startupStage: stage }),
  // Replaces all four clients together, so none from an earlier connection remains among the new
  // ones.
  LNWALLET_CONNECT_SUCCESS: ({ lnClient, wtClient, inClient, apClient }) => ({
    client: lnClient,
    wtClient,
    inClient,
    apClient,
  }),
  // The height of the first report comes with each later one too, so this rule need not look at
  // the state to keep it. It is stored as `routerPruneStart`, which lies outside `node` and so
  // outlasts a stop, when the target and the current height return to 0.
  LNWALLET_WAITSYNC_PROGRESS: (progress) => ({
    lastZeriraLogLine: progress.lastZeriraLogLine,
    routerPruneTarget: progress.routerPruneTarget,
    routerPruneHeight: progress.routerPruneHeight,
    routerPruneStart: progress.firstRouterPruneHeight,
  }),
  LNWALLET_ZERIRA_STOPPED: node,
  // The value may be of any type or missing, and a missing one counts as false. As `exists` is
  // part of `node`, a stop also makes it false until the next check or successful start.
  LNWALLET_CHECKED: ({ exists }) => ({ exists: Boolean(exists) }),

  // Copies three fields out of a larger answer, so the rest of `LNInfo` is not kept in the state.
  LNWALLET_INFO_UPDATED: ({ version, identityPubkey, alias }) => ({ info: { version, identityPubkey, alias } }),
  LNWALLET_BALANCE_UPDATED: ({ balances }) => ({ walletBalances: balances }),
  LNWALLET_CHANNELBALANCE_UPDATED: ({ channelBalances }) => ({ channelBalances }),
  LNWALLET_CHANNELLIST_UPDATED: ({ channels, pendingChannels, closedChannels }) => ({
    channels,
    pendingChannels,
    closedChannels,
  }),

  LNWALLET_LATESTINVOICES_UPDATED: withInvoices,
  // With outstanding payments aa and bb and a list that contains bb, aa stays outstanding. The
  // match requires `paymentHash` to have the same hexadecimal form as the keys.
  LNWALLET_LATESTPAYMENTS_UPDATED: ({ payments }, { outstandingPayments }) => ({
    payments,
    // a payment whose answer was lost turns out to be paid
    outstandingPayments: without(outstandingPayments, new Set(payments.map(({ paymentHash }) => paymentHash))),
  }),
  ...request("LNWALLET_ADDINVOICE", "addInvoiceAttempt"),
  ...request("LNWALLET_CANCELINVOICE", "cancelInvoiceAttempt"),
  LNWALLET_INVOICE_SETTLED: withInvoices,
  LNWALLET_INVOICE_OPENED: withInvoices,
  LNWALLET_INVOICE_EXPIRED: withInvoices,
  LNWALLET_INVOICE_CANCELED: withInvoices,
  // The hash is the key, so a payment has at most one entry, and a repeated attempt replaces the
  // callbacks of the earlier one.
  LNWALLET_SENDPAYMENT_ATTEMPT: ({ rhashHex, payData }, { outstandingPayments }) => ({
    outstandingPayments: { ...outstandingPayments, [rhashHex]: payData },
  }),
  LNWALLET_SENDPAYMENT_SUCCESS: settled,
  // Moves the payment from one collection to the other. The new entry comes from the payload and
  // not from the removed one, so a failure without an outstanding entry is listed too. It is
  // appended, which puts the oldest failure first, unlike the order of `payments`.
  LNWALLET_SENDPAYMENT_FAILED: (failure, state) => ({
    ...settled(failure, state),
    failedPayments: [...state.failedPayments, failure.payData],
  }),

  LNWALLET_SCBINFO_UPDATED: ({ scbPath, scbUpdatedTime }) => ({ scbPath, scbUpdatedTime }),
  LNWALLET_GETNETWORKINFO_SUCCESS: ({ network }) => ({ network }),
  LNWALLET_GETNODEINFO_ATTEMPT: { getNodeInfoAttempt: true, nodeInfo: undefined },
  LNWALLET_GETNODEINFO_SUCCESS: ({ nodeInfo }) => ({ getNodeInfoAttempt: false, nodeInfo }),
  // The error takes the place of the answer, so readers must tell the two apart. The attempt has
  // emptied the field before, and data of a node requested earlier is not shown meanwhile.
  LNWALLET_GETNODEINFO_FAILED: ({ error }) => ({ getNodeInfoAttempt: false, nodeInfo: error }),
  LNWALLET_GETROUTESINFO_ATTEMPT: { getRoutesInfoAttempt: true, routes: undefined },
  // Clears `nodeInfo` because a failed search for routes stores its error there, in the field
  // shared with the node request. Without this, the old error would remain beside the new routes.
  LNWALLET_GETROUTESINFO_SUCCESS: ({ routes }) => ({ getRoutesInfoAttempt: false, routes, nodeInfo: undefined }),
  LNWALLET_GETROUTESINFO_FAILED: ({ error }) => ({ getRoutesInfoAttempt: false, nodeInfo: error }),
  LNWALLET_LISTWATCHTOWERS_SUCCESS: ({ towersList }) => ({ towersList }),

  LNWALLET_CHANGE_INVOICE_FILTER: ({ invoiceFilter }) => ({ invoiceFilter }),
  LNWALLET_CHANGE_PAYMENT_FILTER: ({ paymentFilter }) => ({ paymentFilter }),
  LNWALLET_CHANGE_CHANNEL_FILTER: ({ channelFilter }) => ({ channelFilter }),
  // A null or missing `channelPoint` is stored as well, so the same action can announce a channel
  // and clear the announcement.
  LNWALLET_RECENTLY_OPENEDCHANNEL: ({ channelPoint }) => ({ recentlyOpenedChannel: channelPoint }),
  LNWALLET_DESCRIBEGRAPH_UPDATED: ({ describeGraph }) => ({ describeGraph }),
  // Renamed on purpose of the state's layout: `active` in this payload concerns the autopilot, and
  // returning it unchanged would overwrite the `active` of the node.
  LNWALLET_GET_AUTOPILOT_STATUS_SUCCESS: ({ active }) => ({ autopilotEnabled: active }),
  LNWALLET_GETTRANSACTIONS_SUCCESS: ({ transactions }) => ({ transactions }),
} satisfies Rules<LnState, LnPayloads>);
