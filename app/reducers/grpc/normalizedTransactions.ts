/** Transactions in the form in which the page shows them. */
import type {
  CreditRecord,
  DebitRecord,
  TicketStatus,
  TransactionDirection,
  TransactionRecord,
  TransactionTypeName,
} from "#app/constants/records.ts";

type TransactionLine = { accountName: string; amount: number; index: number };

type NormalizedTransaction = {
  txHash: string;
  height: number;
  txType: TransactionTypeName;
  rawTx: string;
  credits: CreditRecord[];
  debits: DebitRecord[];
  /** the hash in display form, null for an unconfirmed transaction */
  blockHash: string | null;
  txUrl: string;
  txBlockUrl: string;
  isPending: boolean;
  txInputs: TransactionLine[];
  txOutputs: (TransactionLine & { address: string })[];
};

/** A transaction that is no ticket, vote or revocation, in the form in which the page shows it. */
export type NormalizedRegularTransaction = NormalizedTransaction & {
  isStake?: undefined;
  timestamp: number;
  creditAddresses: string[];
  txFee: number;
  txNumericType: number;
  /** `isChange` is missing in a transaction with many outputs */
  outputs: { address: string; value: number; isChange?: boolean }[];
  mixedTx: boolean;
  selfTx: boolean;
  txDirection: TransactionDirection;
  txAmount: number;
  txAccountName?: string;
  txAccountNameCredited?: string;
  txAccountNameDebited?: string;
};

/** The status of a ticket's VSP fee: started, paid, errored, confirmed. */
export type VSPFeeStatus = 0 | 1 | 2 | 3;

/** A ticket together with its vote or revocation, in the form in which the page shows it. */
export type NormalizedStakeTransaction = NormalizedTransaction & {
  isStake: true;
  /** the daemon's type code */
  type: number;
  status: TicketStatus;
  feeStatus?: VSPFeeStatus;
  ticketHash: string;
  ticketTx: Omit<TransactionRecord, "blockHash"> & { blockHash: string | null; txUrl: string; vspHost?: string };
  spenderTx: (Omit<TransactionRecord, "blockHash"> & { blockHash: string | null }) | null;
  spenderHash: string | null;
  ticketPrice: number;
  ticketChange: number;
  ticketInvestment: number;
  ticketTxFee: number;
  accountName: string;
  enterTimestamp: number;
  leaveTimestamp: number | null;
  ticketReturnAmount?: number;
  ticketReward?: number;
  ticketStakeRewards?: number;
  spenderTxFee: number;
  voteScript?: unknown;
};

export type NormalizedWalletTransaction = NormalizedRegularTransaction | NormalizedStakeTransaction;
