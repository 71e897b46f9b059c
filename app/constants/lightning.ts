/**
 * The Lightning node's records in the page: the daemon's messages as converted by `plainRecord.ts`, with fields added
 * by the bridge and the page's commands. Amounts are in atoms, times in Unix seconds.
 */
import type {
  AddInvoiceResponse,
  Channel,
  ChannelBalanceResponse,
  ChannelCloseSummary,
  ChannelEventUpdate,
  CloseStatusUpdate,
  GetInfoResponse,
  Invoice,
  LightningNode,
  NetworkInfo,
  NodeInfo,
  OpenStatusUpdate,
  Payment,
  PayReq,
  PendingChannelsResponse_ClosedChannel,
  PendingChannelsResponse_ForceClosedChannel,
  PendingChannelsResponse_PendingChannel,
  PendingChannelsResponse_PendingOpenChannel,
  PendingChannelsResponse_WaitingCloseChannel,
  QueryRoutesResponse,
  SendResponse,
  Transaction,
  WalletBalanceResponse,
} from "#proto/gen/lnrpc_pb.ts";
import type { Tower } from "#proto/gen/wtclientrpc_pb.ts";
import type { PlainMessage } from "./plainRecord.ts";

export type LNInfo = PlainMessage<GetInfoResponse>;
export type LNWalletBalances = PlainMessage<WalletBalanceResponse>;
export type LNChannelBalances = PlainMessage<ChannelBalanceResponse>;
/** Raw transactions stay in the bridge: no screen reads them, and they are large. */
export type LNTransaction = Omit<PlainMessage<Transaction>, "rawTxHex">;

// Channels

export type OpenChannel = PlainMessage<Channel>;
export type ClosedChannel = PlainMessage<ChannelCloseSummary>;
export type PendingChannelLists = {
  totalLimboBalance: number;
  pendingOpenChannels: PlainMessage<PendingChannelsResponse_PendingOpenChannel>[];
  pendingClosingChannels: PlainMessage<PendingChannelsResponse_ClosedChannel>[];
  pendingForceClosingChannels: PlainMessage<PendingChannelsResponse_ForceClosedChannel>[];
  waitingCloseChannels: PlainMessage<PendingChannelsResponse_WaitingCloseChannel>[];
};
export type LNChannelEvent = PlainMessage<ChannelEventUpdate>;
export type LNOpenUpdate = PlainMessage<OpenStatusUpdate>;
export type LNCloseUpdate = PlainMessage<CloseStatusUpdate>;

type Linked = {
  /** the block explorer's page of the funding output, or an empty text */
  channelPointURL: string;
};

/** `status` identifies the list to which a channel belongs. */
export type LNChannel = OpenChannel & Linked & { status: "active" };
export type LNClosedChannel = ClosedChannel & Linked & { status: "closed"; closingTxidURL: string };

type Pending<Status extends string, Item> = Omit<Item, "channel"> &
  PlainMessage<PendingChannelsResponse_PendingChannel> &
  Linked & { status: "pending"; pendingStatus: Status; remotePubkey: string };

export type LNPendingChannel =
  | Pending<"open", PendingChannelLists["pendingOpenChannels"][number]>
  | Pending<"close", PendingChannelLists["pendingClosingChannels"][number]>
  | (Pending<"forceclose", PendingChannelLists["pendingForceClosingChannels"][number]> & { closingTxidURL: string })
  | Pending<"waitclose", PendingChannelLists["waitingCloseChannels"][number]>;

export type LNAnyChannel = LNChannel | LNPendingChannel | LNClosedChannel;

// Invoices and payments

export type LNInvoice = PlainMessage<Invoice> & {
  /** at the time when the bridge read the invoice; empty while a payment is held */
  status: "open" | "settled" | "expired" | "canceled" | "";
  /** the payment hash in hexadecimal; `rHash` has it in base64 */
  rHashHex: string;
};
export type LNInvoiceList = { invoices: LNInvoice[]; firstIndexOffset: number; lastIndexOffset: number };
export type LNAddedInvoice = PlainMessage<AddInvoiceResponse>;
export type LNPayment = PlainMessage<Payment>;
export type LNPaymentRequest = PlainMessage<PayReq>;
export type LNSendResponse = PlainMessage<SendResponse>;

// The network

export type LNNetworkInfo = PlainMessage<NetworkInfo>;
export type LNNodeInfo = PlainMessage<NodeInfo>;
export type LNRoutes = PlainMessage<QueryRoutesResponse>;
/** The channels between nodes are left out: there are tens of thousands. */
export type LNGraph = { nodeList: PlainMessage<LightningNode>[] };
export type LNTower = PlainMessage<Tower> & { pubkeyHex: string };
