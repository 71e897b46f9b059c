/**
 * Creates the page's records of transactions and tickets from the wallet daemon's messages: in the bridge or, for a
 * long history, in the page itself.
 *
 * `formatTransaction` is called for a wallet's whole history. Byte fields are views of the daemon's message and are
 * copied here: otherwise the whole message would be sent to the page with each of them.
 */

import { base64 } from "@scure/base";
import {
  COINBASE,
  REGULAR,
  REVOCATION,
  TICKET,
  TICKET_FEE,
  TRANSACTION_DIR_RECEIVED,
  TRANSACTION_DIR_SENT,
  VOTE,
} from "#app/constants/quelmont.ts";
import type {
  BlockDescription,
  CreditRecord,
  TicketRecord,
  TransactionDetails,
  TransactionDirection,
  TransactionLists,
  TransactionRecord,
  TransactionTypeName,
} from "#app/constants/records.ts";
import { rawHashToHex, rawToHex } from "#app/helpers/byteActions.ts";
import { decodeRawTransaction } from "#app/helpers/msgTx.ts";
import { TicketTypes } from "#app/helpers/tickets.ts";
import { isMixTx } from "#app/helpers/transactions.ts";
import type {
  GetTicketsResponseSchema,
  GetTransactionsResponseSchema,
  TransactionDetailsSchema,
} from "#proto/gen/walletrpc_pb.ts";
import type { RawRecord } from "./plainRecord.ts";

export const TransactionType = { REGULAR: 0, TICKET_PURCHASE: 1, VOTE: 2, REVOCATION: 3, COINBASE: 4 } as const;

export const TRANSACTION_TYPES: Record<number, TransactionTypeName> = {
  [TransactionType.REGULAR]: REGULAR,
  [TransactionType.TICKET_PURCHASE]: TICKET,
  [TransactionType.VOTE]: VOTE,
  [TransactionType.REVOCATION]: REVOCATION,
  [TransactionType.COINBASE]: COINBASE,
};

const StakeTxType: number[] = [TransactionType.VOTE, TransactionType.REVOCATION, TransactionType.TICKET_PURCHASE];

export const UNMINED_BLOCK_TEMPLATE: BlockDescription = { timestamp: null, height: -1, hash: null };

/** The details from the daemon, or from an existing record. */
type Details = RawRecord<typeof TransactionDetailsSchema> | TransactionDetails;

const copyBytes = (bytes: Uint8Array) => new Uint8Array(bytes);

const creditRecord = (credit: Details["creditsList"][number]): CreditRecord => ({
  ...credit,
  outputScript: typeof credit.outputScript === "string" ? credit.outputScript : base64.encode(credit.outputScript),
});

const directionOf = (amount: number, fee: number): TransactionDirection => {
  if (amount > 0) return TRANSACTION_DIR_RECEIVED;
  return amount < 0 && fee === -amount ? TICKET_FEE : TRANSACTION_DIR_SENT;
};

/** The offset at which a serialized transaction contains the number of its inputs. */
const INPUT_COUNT_AT = 4;

/** One invalid transaction must not prevent the whole history from loading. */
const isMixing = (transaction: Uint8Array): boolean => {
  // a quick check first: a mix has at least three inputs, and most transactions have fewer
  if (transaction[INPUT_COUNT_AT] < 3) return false;
  try {
    return isMixTx(decodeRawTransaction(transaction)).isMix;
  } catch {
    return false;
  }
};

export const formatTransaction = (block: BlockDescription, details: Details, index?: number): TransactionRecord => {
  const { transaction, ...tx } = details;
  const { transactionType: type, fee, debitsList: debits } = tx;
  const hash = copyBytes(tx.hash);
  const credits = tx.creditsList.map(creditRecord);
  const debitsAmount = debits.reduce((sum, { previousAmount }) => sum + previousAmount, 0);
  const creditsAmount = credits.reduce((sum, { amount }) => sum + amount, 0);
  const amount = creditsAmount - debitsAmount;
  const isStake = StakeTxType.includes(type);
  const record: TransactionRecord = {
    timestamp: block.timestamp || tx.timestamp,
    height: block.height,
    blockHash: block.hash ? copyBytes(block.hash) : null,
    hash,
    txHash: hash.length ? rawHashToHex(hash) : null,
    tx: { ...tx, hash, creditsList: credits },
    debitsAmount,
    creditsAmount,
    type,
    amount,
    fee,
    debitAccounts: debits.map(({ previousAccount }) => previousAccount),
    creditAddresses: credits.map(({ address }) => address),
    isStake,
    credits,
    debits,
    rawTx: transaction?.length ? rawToHex(transaction) : null,
    isMix: transaction?.length ? isMixing(transaction) : false,
  };
  // omitted when undefined: a key without a value would take as long to send to the page as one with a value
  if (index !== undefined) record.index = index;
  if (type in TRANSACTION_TYPES) record.txType = TRANSACTION_TYPES[type];
  if (!isStake) record.direction = directionOf(amount, fee);
  return record;
};

/** Creates the records from one message of the daemon's transaction stream. */
export const formatTransactionLists = ({
  minedTransactions: block,
  unminedTransactionsList,
}: RawRecord<typeof GetTransactionsResponseSchema>): TransactionLists => ({
  mined: block ? block.transactionsList.map((details, index) => formatTransaction(block, details, index)) : [],
  unmined: unminedTransactionsList.map(formatUnminedTransaction),
});

export const formatUnminedTransaction = (details: Details, index?: number): TransactionRecord =>
  formatTransaction(UNMINED_BLOCK_TEMPLATE, details, index);

const NO_TRANSACTION: TransactionDetails = {
  hash: new Uint8Array(0),
  debitsList: [],
  creditsList: [],
  fee: 0,
  timestamp: 0,
  transactionType: TransactionType.REGULAR,
};

export const formatTicket = ({ ticket, block, vspHost }: RawRecord<typeof GetTicketsResponseSchema>): TicketRecord => {
  const purchase = ticket?.ticket ?? NO_TRANSACTION;
  const bought = block ? formatTransaction(block, purchase) : formatUnminedTransaction(purchase, 0);
  const spender = formatUnminedTransaction(ticket?.spender ?? NO_TRANSACTION, 0);
  return {
    status: TicketTypes[ticket?.ticketStatus ?? 0],
    block: block ? { hash: rawHashToHex(block.hash), height: block.height, timestamp: block.timestamp } : null,
    ticket: { ...bought, hash: bought.txHash ?? "", vspHost },
    spender: spender.txHash ? { ...spender, hash: spender.txHash } : spender,
  };
};
