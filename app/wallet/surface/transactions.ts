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

/** Heights may run either way; −1 and −1 give the unmined transactions, a target count of 0 sets no limit. */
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
   * The same stream as the daemon's own messages, many at a time: what `streamHistory` of
   * `#app/middleware/walletHistory.ts` makes its records from.
   */
  streamTransactionMessages: StreamTransactionMessages;
  getTransaction: (walletService: ClientKey, txHash: string) => Promise<TransactionRecord>;
  publishUnminedTransactions: (walletService: ClientKey) => Promise<void>;
  committedTickets: (
    walletService: ClientKey,
    ticketHashes: Uint8Array[],
  ) => Promise<{ ticketAddresses: CommittedTicket[] }>;
  /** `kind`: 0 an address to hand out, 1 one for change */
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
