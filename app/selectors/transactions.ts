/** The wallet's loaded transactions and tickets, the transaction being sent, signed messages, and a running rescan. */
import { weakMapMemoize } from "reselect";
import { VOTED } from "#app/constants/quelmont.ts";
import { MIN_RELAY_FEE_ATOMS } from "#app/constants/tavrel.ts";
import type { NormalizedStakeTransaction } from "#app/reducers/grpc/normalizedTransactions.ts";
import type { State } from "#app/store/index.ts";
import { isWatchingOnly } from "./accounts.ts";
import { currentBlockHeight } from "./daemon.ts";
import { field } from "./field.ts";
import { createSelectorEager } from "./fp.ts";
import { ownTicketsCount } from "./staking.ts";
import { isTrezor } from "./trezor.ts";

// the lists; the first two are `TransactionIndex`es
export const regularTransactions = field("grpc", "regularTransactions");
export const stakeTransactions = field("grpc", "stakeTransactions");
export const decodedTransactions = field("grpc", "decodedTransactions");
export const homeHistoryTransactions = field("grpc", "recentRegularTransactions");
export const homeHistoryTickets = field("grpc", "recentStakeTransactions");
export const transactionsFilter = field("grpc", "transactionsFilter");
export const ticketsFilter = field("grpc", "ticketsFilter");
export const startRequestHeight = field("grpc", "startRequestHeight");
export const noMoreRegularTxs = ({ grpc }: State) => grpc.getRegularTxsAux.noMoreTransactions;
export const noMoreStakeTxs = ({ grpc }: State) => grpc.getStakeTxsAux.noMoreTransactions;
export const getTransactionsRequestAttempt = field("grpc", "getTransactionsRequestAttempt");
export const getStakeTransactionsCancel = field("grpc", "stakeTransactionsCancel");

/** Unspent tickets older than the loaded list. */
export const olderTickets = field("grpc", "olderTickets");

/** Whether the wallet has tickets, also when none is loaded yet. */
export const hasTickets = (state: State) => stakeTransactions(state).size > 0 || ownTicketsCount(state) > 0;

type Ticket = NormalizedStakeTransaction;

const lastVoted = (tickets: readonly (Ticket | undefined)[]): Ticket | undefined =>
  tickets.reduce(
    (last, ticket) =>
      ticket?.status === VOTED && (ticket.leaveTimestamp ?? 0) >= (last?.leaveTimestamp ?? 0) ? ticket : last,
    undefined,
  );

/** Caches by page, so that unchanged pages are not searched again. */
const lastVotedOfPage = weakMapMemoize((page: readonly Ticket[]) => lastVoted(page));
/** Also searches the overview's list, which may contain older transactions than the loaded history. */
export const lastVotedTicket = (state: State) =>
  lastVoted([homeHistoryTickets(state), ...stakeTransactions(state).pages].map((page) => lastVotedOfPage(page)));

// sending
export const constructTxResponse = field("control", "constructTxResponse");
export const constructTxRequestAttempt = field("control", "constructTxRequestAttempt");
export const constructTxLowBalance = field("control", "constructTxLowBalance");
export const publishTxResponse = field("control", "publishTransactionResponse");
export const isConstructingTransaction = constructTxRequestAttempt;
export const isSendingTransaction = ({ control }: State) =>
  control.signTransactionRequestAttempt || control.publishTransactionRequestAttempt;
export const unsignedTransaction = (state: State) => constructTxResponse(state)?.unsignedTransaction;
export const signedTransaction = (state: State) => constructTxResponse(state)?.signedTransaction;
/** Also true after a failure to publish, since the transaction may be sent all the same. */
export const isBeingSent = (state: State) => isSendingTransaction(state) || signedTransaction(state) !== undefined;
export const unsignedRawTx = (state: State) => constructTxResponse(state)?.rawTx;

/** The estimated size in bytes. */
export const estimatedSignedSize = (state: State) => constructTxResponse(state)?.estimatedSignedSize ?? 0;
export const estimatedFee = (state: State) => (estimatedSignedSize(state) * MIN_RELAY_FEE_ATOMS) / 1000;
/** The amount sent plus the fee, without the change. */
export const totalSpent = createSelectorEager([constructTxResponse], (response) =>
  response ? response.totalPreviousOutputAmount - response.totalOutputAmount + response.totalAmount : 0,
);

// messages
export const isSigningMessage = field("grpc", "getSignMessageRequestAttempt");
export const signMessageSignature = field("grpc", "getSignMessageSignature");
export const signMessageError = field("grpc", "getSignMessageError");
export const isVerifyingMessage = field("grpc", "getVerifyMessageRequestAttempt");
export const verifyMessageResponse = field("grpc", "getVerifyMessageResponse");
export const verifyMessageSuccess = verifyMessageResponse;
export const verifyMessageError = field("grpc", "getVerifyMessageError");
/** A wallet without private keys can sign messages if its Trezor is available. */
export const isSignMessageDisabled = (state: State) => isWatchingOnly(state) && !isTrezor(state);

// rescanning
export const rescanRequest = field("control", "rescanRequest");
export const rescanStartBlock = (state: State) => rescanRequest(state)?.beginHeight ?? 0;
export const rescanCurrentBlock = ({ control }: State) => control.rescanResponse?.rescannedThrough ?? 0;
export const rescanEndBlock = currentBlockHeight;
export const rescanPercentFinished = createSelectorEager([rescanCurrentBlock, rescanEndBlock], (current, end) =>
  // no height is known before the first block
  (end ? Math.round((current / end) * 10_000) / 100 : 0).toFixed(2),
);
