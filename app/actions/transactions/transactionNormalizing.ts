/**
 * Turns the wallet daemon's transactions into the records that the page keeps and shows.
 *
 * A regular transaction is complete. For a ticket, the daemon is asked for the transaction that spent it; for a vote or
 * revocation, for its ticket. If that fails, the record lacks some fields, but the other transactions are still shown.
 */

import { wallet } from "#app/bridge.ts";
import {
  REVOKED,
  TICKET,
  TICKET_FEE,
  TRANSACTION_DIR_RECEIVED,
  TRANSACTION_DIR_SENT,
  UNKNOWN,
  UNMINED,
  VOTE,
  VOTED,
} from "#app/constants/quelmont.ts";
import type { AccountBalance, TicketStatus, TransactionRecord } from "#app/constants/records.ts";
import { type ChainParams, MaxNonWalletOutputs } from "#app/constants/tavrel.ts";
import { hexToBytes, rawHashToHex, strHashToRaw } from "#app/helpers/byteActions.ts";
import { outputScript } from "#app/helpers/decodedTransaction.ts";
import { hasReason } from "#app/helpers/errors.ts";
import { type DecodedTransaction, decodeRawTransaction } from "#app/helpers/msgTx.ts";
import { decodeVoteScript } from "#app/helpers/tickets.ts";
import type {
  NormalizedRegularTransaction,
  NormalizedStakeTransaction,
  NormalizedWalletTransaction,
} from "#app/reducers/grpc/normalizedTransactions.ts";
import {
  accounts,
  balances,
  blockURLBuilder,
  chainParams,
  getMixedAccount,
  network,
  requireWalletService,
  txURLBuilder,
} from "#app/selectors/index.ts";
import type { Command, State, Step } from "#app/store/index.ts";
import { logError } from "../core/errorLog.ts";

type Outputs = NormalizedRegularTransaction["outputs"];
type RegularRecord = TransactionRecord & { outputs: Outputs };
type TicketOfRecord = TransactionRecord & { vspHost?: string };
/** A ticket, the vote or revocation that spent it, and the ticket's status. */
type StakeData = { ticket?: TicketOfRecord; spender?: TransactionRecord; status: TicketStatus };
type StakeRecord = TransactionRecord & StakeData;

export const getAccountName = (
  accountNumber: number,
  known: readonly Pick<AccountBalance, "accountNumber" | "accountName">[],
): string => known.find((account) => account.accountNumber === accountNumber)?.accountName ?? "";

/** Account names come from the balances, which are updated at once; the account list only when it is reloaded. */
const nameIn = (state: State) => (accountNumber: number) =>
  getAccountName(accountNumber, balances(state)) || getAccountName(accountNumber, accounts(state));

const sum = (amounts: readonly number[]): number => amounts.reduce((total, amount) => total + amount, 0);
const debitsOf = ({ debits }: TransactionRecord) => sum(debits.map(({ previousAmount }) => previousAmount));
const creditsOf = ({ credits }: TransactionRecord) => sum(credits.map(({ amount }) => amount));

/** Returns nothing when the transaction cannot be decoded: its record then lacks some fields. */
const decoded = ({ rawTx }: TransactionRecord): DecodedTransaction | undefined => {
  try {
    return rawTx ? decodeRawTransaction(hexToBytes(rawTx)) : undefined;
  } catch (error) {
    logError("A transaction could not be decoded", error);
    return undefined;
  }
};

export const blockHashOf = ({ blockHash }: TransactionRecord) => (blockHash ? rawHashToHex(blockHash) : null);

/** The fields that both kinds of record share. */
const commonFields = (state: State, record: TransactionRecord) => {
  const { credits, debits, height } = record;
  const nameOf = nameIn(state);
  const txHash = record.txHash ?? "";
  const blockHash = blockHashOf(record);
  return {
    txHash,
    height,
    credits,
    debits,
    txType: record.txType ?? "regular",
    rawTx: record.rawTx ?? "",
    blockHash,
    txUrl: txURLBuilder(state)(txHash),
    txBlockUrl: blockURLBuilder(state)(blockHash ?? ""),
    isPending: height <= 0,
    txInputs: debits.map(({ previousAccount, previousAmount, index }) => ({
      accountName: nameOf(previousAccount),
      amount: previousAmount,
      index,
    })),
    txOutputs: credits.map(({ account, amount, address, index }) => ({
      accountName: nameOf(account),
      amount,
      address,
      index,
    })),
  };
};

type Direction = Pick<
  NormalizedRegularTransaction,
  "txDirection" | "txAmount" | "txAccountName" | "txAccountNameCredited" | "txAccountNameDebited"
>;

const directionOf = (record: TransactionRecord, nameOf: (account: number) => string): Direction => {
  const { credits, debits, fee, amount, direction } = record;
  const spent = debitsOf(record);
  const change = sum(credits.filter(({ internal }) => internal).map((credit) => credit.amount));
  const received = creditsOf(record) - change;
  const credited = credits.findLast(({ internal }) => !internal) ?? credits[0];
  const creditedName = credited ? nameOf(credited.account) : "";
  const debited = debits.at(-1);
  const debitedName = debited ? nameOf(debited.previousAccount) : "";
  const kept = received + change + fee;
  if (kept < spent) {
    return { txDirection: TRANSACTION_DIR_SENT, txAmount: spent - kept, txAccountName: debitedName };
  }
  if (kept === spent) {
    return {
      txDirection: TICKET_FEE,
      txAmount: fee,
      txAccountNameCredited: creditedName,
      txAccountNameDebited: debitedName,
    };
  }
  const isOnlyChange = received === 0 && change > 0 && amount === change && direction === TRANSACTION_DIR_RECEIVED;
  return {
    txDirection: TRANSACTION_DIR_RECEIVED,
    txAmount: isOnlyChange ? change : received,
    txAccountName: creditedName,
  };
};

/** The addresses that a transaction pays. The wallet's own outputs are those in its credits. */
export const getNonWalletOutputs = (params: ChainParams, record: TransactionRecord): Outputs => {
  if (!record.rawTx) return [];
  try {
    const { outputs } = decodeRawTransaction(hexToBytes(record.rawTx));
    // the wallet's credits already contain these addresses: deriving them again would take most of the time for a long
    // history
    const own = new Map(record.credits.map(({ index, address }) => [index, address]));
    return outputs.map(({ value }, index) => ({
      address: own.get(index) || (outputScript(outputs, index, params).address ?? ""),
      value,
      ...(outputs.length <= MaxNonWalletOutputs && { isChange: own.has(index) }),
    }));
  } catch (error) {
    logError("The outputs of a transaction could not be decoded", error);
    return [];
  }
};

export const regularTransactionNormalizer =
  (record: RegularRecord): Step<NormalizedRegularTransaction> =>
  (_dispatch, getState) => {
    const state = getState();
    const { credits, debits, outputs, isMix } = record;
    const mixedAccount = getMixedAccount(state);
    return {
      ...commonFields(state, record),
      timestamp: record.timestamp,
      creditAddresses: record.creditAddresses,
      txFee: record.fee,
      txNumericType: record.type,
      outputs,
      mixedTx: isMix || Boolean(mixedAccount && debits.at(-1)?.previousAccount === mixedAccount),
      selfTx:
        !isMix && debits.length > 0 && credits.length === outputs.length && credits.some(({ internal }) => !internal),
      ...directionOf(record, nameIn(state)),
    };
  };

/** The ticket's price is its first output; if the ticket is unknown, the price is the amount that its vote spends. */
const priceOf = (ticket: TransactionRecord): number => {
  if (ticket.txType !== TICKET) return decoded(ticket)?.inputs.at(-1)?.valueIn ?? 0;
  return ticket.credits.find(({ index }) => index === 0)?.amount ?? decoded(ticket)?.outputs[0]?.value ?? 0;
};

const changeOf = ({ txType, credits }: TransactionRecord): number =>
  txType === TICKET ? sum(credits.map(({ index, amount }) => (index > 0 && index % 2 === 0 ? amount : 0))) : 0;

/** The amount that the vote or revocation returned, and the reward in it. */
const returnFields = (spender: TransactionRecord, ticketInvestment: number) => {
  const ticketReturnAmount = creditsOf(spender);
  const ticketReward = ticketReturnAmount - ticketInvestment;
  return {
    ticketReturnAmount,
    ticketReward,
    ticketStakeRewards: ticketInvestment ? ticketReward / ticketInvestment : undefined,
  };
};

export const stakeTransactionNormalizer =
  (record: StakeRecord): Step<NormalizedStakeTransaction> =>
  (_dispatch, getState) => {
    const state = getState();
    const { status } = record;
    const spender = record.spender?.txHash ? record.spender : undefined;
    const ticket = record.ticket ?? spender ?? record;
    const ticketHash = ticket.txHash ?? "";
    const ticketChange = changeOf(ticket);
    const ticketInvestment = debitsOf(ticket) - ticketChange;
    const voteBits = spender && status === VOTED ? decoded(spender)?.outputs[1] : undefined;
    return {
      ...commonFields(state, record),
      isStake: true,
      type: record.type,
      status,
      ticketHash,
      ticketTx: { ...ticket, blockHash: blockHashOf(ticket), txUrl: txURLBuilder(state)(ticketHash) },
      spenderTx: spender ? { ...spender, blockHash: blockHashOf(spender) } : null,
      spenderHash: spender?.txHash ?? null,
      ticketPrice: priceOf(ticket),
      ticketChange,
      ticketInvestment,
      ticketTxFee: ticket.fee,
      accountName: ticket.debits[0] ? nameIn(state)(ticket.debits[0].previousAccount) : "",
      enterTimestamp: ticket.timestamp,
      leaveTimestamp: spender?.timestamp ?? null,
      spenderTxFee: spender?.fee ?? 0,
      ...(spender && returnFields(spender, ticketInvestment)),
      ...(voteBits && { voteScript: decodeVoteScript(network(state), voteBits.script) }),
    };
  };

/** The hash of the ticket that a vote or revocation spends: its last input. */
export const spentTicketOf = (record: TransactionRecord): string | undefined =>
  decoded(record)?.inputs.at(-1)?.prevTxId;

/** Fetches a ticket's spender, or a spender's ticket. */
export const getMissingStakeTxData =
  (record: TransactionRecord): Command<StakeData> =>
  async (_dispatch, getState) => {
    const service = requireWalletService(getState());
    const isPurchase = record.txType === TICKET;
    const ticketHash = isPurchase ? record.txHash : spentTicketOf(record);
    const known = ticketHash
      ? await wallet.getTicket(service, strHashToRaw(ticketHash)).catch((error) => {
          if (!hasReason(error, "NOT_FOUND")) logError("A ticket could not be read", error);
          return undefined;
        })
      : undefined;
    if (!isPurchase) {
      return { ticket: known?.ticket, spender: record, status: record.txType === VOTE ? VOTED : REVOKED };
    }
    if (!known) return { ticket: record, status: record.height > 0 ? UNKNOWN : UNMINED };
    const { spender, status = UNKNOWN } = known;
    return { ticket: { ...record, vspHost: known.ticket.vspHost }, spender, status };
  };

export const normalizeTx =
  (record: TransactionRecord): Command<NormalizedWalletTransaction> =>
  async (dispatch, getState) => {
    if (record.isStake) {
      return dispatch(stakeTransactionNormalizer({ ...record, ...(await dispatch(getMissingStakeTxData(record))) }));
    }
    const outputs = getNonWalletOutputs(chainParams(getState()), record);
    return dispatch(regularTransactionNormalizer({ ...record, outputs }));
  };

/** Returns the results in the order of the records. */
export const normalizeBatchTx =
  (records: readonly TransactionRecord[]): Command<NormalizedWalletTransaction[]> =>
  (dispatch) =>
    Promise.all(records.map((record) => dispatch(normalizeTx(record))));

/** Splits the records into the two kinds, keeping their order. */
export const divideTransactions = (records: readonly NormalizedWalletTransaction[]) => ({
  stakeTransactions: records.filter((record) => record.isStake === true),
  regularTransactions: records.filter((record) => !record.isStake),
});
