/** The calls of the Lightning daemon: the members of the bridge object `ln`. */
import type {
  ClosedChannel,
  LNAddedInvoice,
  LNChannelBalances,
  LNChannelEvent,
  LNCloseUpdate,
  LNGraph,
  LNInfo,
  LNInvoice,
  LNInvoiceList,
  LNNetworkInfo,
  LNNodeInfo,
  LNOpenUpdate,
  LNPayment,
  LNPaymentRequest,
  LNRoutes,
  LNSendResponse,
  LNTower,
  LNTransaction,
  LNWalletBalances,
  OpenChannel,
  PendingChannelLists,
} from "#app/constants/lightning.ts";
import type { ClientKey, StreamedResponse } from "#app/constants/records.ts";
import type { EmptyRecord, Invoked } from "./common.ts";

/**
 * Connects to one service of the Lightning daemon; waits up to 30 seconds for each of its files and for the connection.
 */
export type LightningConnector = (
  address: string,
  port: string | number,
  certPath: string,
  macaroonPath?: string | null,
) => Promise<ClientKey>;

export type LnBridge = {
  getLightningClient: LightningConnector;
  getWalletUnlockerClient: LightningConnector;
  getWatchtowerClient: LightningConnector;
  getLNInvoiceClient: LightningConnector;
  getLNAutopilotClient: LightningConnector;
  /** The keys are invalid from then on. */
  closeClients: (keys: ClientKey[]) => void;

  startZerira: Invoked<"start-zerira">;
  stopZerira: Invoked<"stop-zerira">;
  zeriraCreds: Invoked<"zerira-creds">;
  removeZerira: Invoked<"ln-remove-dir">;
  scbInfo: Invoked<"ln-scb-info">;

  unlockWallet: (unlocker: ClientKey, passphrase: string, walletKeyCert: Uint8Array) => Promise<EmptyRecord>;
  getInfo: (client: ClientKey) => Promise<LNInfo>;
  getWalletBalance: (client: ClientKey) => Promise<LNWalletBalances>;
  /** Newest first. A range from 0 to -1 returns all. */
  getTransactions: (client: ClientKey, startHeight: number, endHeight: number) => Promise<LNTransaction[]>;
  newAddress: (client: ClientKey) => Promise<string>;
  /** Asks the user first; a refusal rejects with "User rejected confirmation" and sends nothing. */
  sendCoins: (client: ClientKey, address: string, atoms: number) => Promise<{ txid: string }>;

  connectPeer: (client: ClientKey, pubkey: string, host: string) => Promise<EmptyRecord>;
  getChannelBalance: (client: ClientKey) => Promise<LNChannelBalances>;
  listChannels: (client: ClientKey) => Promise<{ channels: OpenChannel[] }>;
  listPendingChannels: (client: ClientKey) => Promise<PendingChannelLists>;
  listClosedChannels: (client: ClientKey) => Promise<{ channels: ClosedChannel[] }>;
  subscribeChannelEvents: (client: ClientKey) => StreamedResponse<LNChannelEvent>;
  /** Pushes coins to the other node on the test network only. */
  openChannel: (
    client: ClientKey,
    pubkey: string,
    localAtoms: number,
    pushAtoms?: number | null,
  ) => Promise<StreamedResponse<LNOpenUpdate>>;
  closeChannel: (
    client: ClientKey,
    fundingTxid: string,
    outputIndex: number,
    isForced: boolean,
  ) => StreamedResponse<LNCloseUpdate>;

  addInvoice: (client: ClientKey, memo: string, atoms: number) => Promise<LNAddedInvoice>;
  /** The hash in base64, like the invoice's `rHash`. */
  cancelInvoice: (invoiceClient: ClientKey, paymentHash: string) => Promise<EmptyRecord>;
  listInvoices: (client: ClientKey, isReversed: boolean) => Promise<LNInvoiceList>;
  subscribeToInvoices: (client: ClientKey) => StreamedResponse<LNInvoice>;
  decodePayReq: (client: ClientKey, paymentRequest: string) => Promise<LNPaymentRequest>;
  /**
   * Asks the user first, with the data in the payment request itself; a refusal rejects with "User rejected
   * confirmation" and sends nothing. The amount is used only for a payment request without one.
   */
  sendPayment: (
    client: ClientKey,
    paymentRequest: string,
    atoms?: number | null,
  ) => Promise<StreamedResponse<LNSendResponse>>;
  /** Newest first; `withUnfinished` adds payments that have failed or are still in flight. */
  listPayments: (client: ClientKey, withUnfinished?: boolean) => Promise<LNPayment[]>;

  getNetworkInfo: (client: ClientKey) => Promise<LNNetworkInfo>;
  getNodeInfo: (client: ClientKey, pubkey: string) => Promise<LNNodeInfo>;
  getRoutes: (client: ClientKey, pubkey: string, atoms: number) => Promise<LNRoutes>;
  describeGraph: (client: ClientKey) => Promise<LNGraph>;

  getAutopilotStatus: (autopilotClient: ClientKey) => Promise<{ active: boolean }>;
  modifyAutopilotStatus: (autopilotClient: ClientKey, isEnabled: boolean) => Promise<EmptyRecord>;
  /** Public keys of watchtowers, in hexadecimal. */
  addTower: (towerClient: ClientKey, pubkey: string, address: string) => Promise<EmptyRecord>;
  listWatchtowers: (towerClient: ClientKey) => Promise<LNTower[]>;
  removeTower: (towerClient: ClientKey, pubkey: string) => Promise<EmptyRecord>;

  /** Asks before it overwrites; a refusal rejects with "User canceled file overwrite". */
  exportBackup: (client: ClientKey, destinationPath: string) => Promise<void>;
  verifyBackup: (client: ClientKey, path: string) => Promise<EmptyRecord>;
  restoreBackup: (client: ClientKey, path: string) => Promise<EmptyRecord>;
};
