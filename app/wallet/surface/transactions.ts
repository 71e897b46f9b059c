import type {
  AddressValidation,
  BlockDescription,
  ClientKey,
  CommittedTicket,
  DecodedTransactionRecord,
  NextAddress,
  StreamTransactionMessages,
  TransactionDetails,
  TransactionLists,
  TransactionRecord,
  TransactionTypeName,
  UnspentOutput,
} from "#app/constants/records.ts";
import type { ChainParams } from "#app/constants/tavrel.ts";

/** Heights may be in either order; −1 and −1 return the unmined transactions, a target count of 0 sets no limit. */
export type TransactionCalls = {
  getTransactions: (
    walletService: ClientKey,
    startHeight: number,
    endHeight: number,
    targetCount?: number,
  ) => Promise<TransactionLists>;
  /** Resolves after the last call of `onTransactions`. */
  streamGetTransactions: (
    walletService: ClientKey,
    startHeight: number,
    endHeight: number,
    targetCount: number,
    onTransactions: (mined: TransactionRecord[], unmined: TransactionRecord[]) => unknown,
  ) => Promise<void>;
  /**
   * The same stream as the daemon's unconverted messages, many at a time: the input of `streamHistory` in
   * `#app/middleware/walletHistory.ts`.
   */
  streamTransactionMessages: StreamTransactionMessages;
  getTransaction: (walletService: ClientKey, txHash: string) => Promise<TransactionRecord>;
  publishUnminedTransactions: (walletService: ClientKey) => Promise<void>;
  committedTickets: (
    walletService: ClientKey,
    ticketHashes: Uint8Array[],
  ) => Promise<{ ticketAddresses: CommittedTicket[] }>;
  /** `kind`: 0 for a receiving address, 1 for a change address */
  getNextAddress: (walletService: ClientKey, accountNumber: number, kind?: 0 | 1) => Promise<NextAddress>;
  validateAddress: (walletService: ClientKey, address: string) => Promise<AddressValidation>;
  listUnspentOutputs: (
    walletService: ClientKey,
    accountNumber: number,
    onOutput: (output: UnspentOutput) => unknown,
  ) => Promise<void>;
  decodeRawTransaction: (transaction: Uint8Array, chainParams: ChainParams) => DecodedTransactionRecord;
  decodeTransactionLocal: (
    transaction: Uint8Array | string,
    chainParams: ChainParams,
  ) => Promise<DecodedTransactionRecord>;
  formatTransaction: (block: BlockDescription, transaction: TransactionDetails, index?: number) => TransactionRecord;
  formatUnminedTransaction: (transaction: TransactionDetails, index?: number) => TransactionRecord;
  /** The daemon's codes and the page's names for them. */
  TRANSACTION_TYPES: Record<number, TransactionTypeName>;
};
