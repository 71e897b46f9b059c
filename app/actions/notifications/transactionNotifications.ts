/**
 * Follows the chain and the wallet's transactions while the wallet is open.
 *
 * Notifications are collected, and handled once the daemon has sent none for a while. So a block with many
 * transactions, or a payment that is announced first unconfirmed and then in a block, is handled once.
 */
import { wallet } from "#app/bridge.ts";
import type { AccountBalance, TransactionNotification, TransactionRecord } from "#app/constants/records.ts";
import {
  balances,
  currentBlockHeight,
  getAccountMixerRunning,
  getChangeAccount,
  requireWalletService,
} from "#app/selectors/index.ts";
import type { Command, Step, Stop } from "#app/store/index.ts";
import { getAccountNumbersBalances, getAccountsAttempt, getBalanceUpdateAttempt } from "../accounts/balances.ts";
import { answerOrderOf } from "../core/answerOrder.ts";
import { runInBackground } from "../core/backgroundWork.ts";
import { NEWEST_BLOCK } from "../core/bestBlock.ts";
import { keepStream } from "../core/reconnectingStream.ts";
import { MIXING_THRESHOLD, stopAccountMixer } from "../privacy/accountMixer.ts";
import { getTicketPriceAttempt } from "../staking/stakeInfo.ts";
import { reviseMaturedTickets, reviseTransactions } from "../transactions/transactionRevision.ts";
import { newTransactionsReceived } from "./newTransactions.ts";

const SILENCE = 5000;
/** The number of newest blocks to read again: they may have been replaced while the stream was closed. */
const REORGANISED_BLOCKS = 10;

type Block = Pick<TransactionNotification["attachedBlocks"][number], "height" | "timestamp" | "transactions">;
type News = {
  attachedBlocks: Block[];
  unminedTransactions: TransactionRecord[];
  detachedBlockHeaders?: { height: number }[];
};
type Tip = Pick<Block, "height" | "timestamp"> & { question: number };
/** `question` is the number of the request that this answers, if any. */
type Take = (news: News, question?: number) => void;

/** Resolves once the stream is open. */
export const transactionNtfnsStart = (): Command => (dispatch, getState, session) => {
  const take = dispatch(transactionNtfnsDataHandler());
  let isReopened = false;
  return keepStream(session, {
    name: "Transactions ntfns",
    open: () => wallet.transactionNotifications(requireWalletService(getState())),
    onOpen: async (transactionNtfns) => {
      dispatch({ type: "TRANSACTIONNTFNS_START", transactionNtfns });
      const isFirst = !isReopened;
      isReopened = true;
      const question = answerOrderOf(session).ask();
      take(await dispatch(isFirst ? missedNews(0) : missedNews(REORGANISED_BLOCKS)), question);
    },
    onData: take,
    onEnd: () => dispatch({ type: "TRANSACTIONNTFNS_END" }),
    onLastingLoss: (error) => dispatch({ type: "TRANSACTIONNTFNS_FAILED", error }),
  });
};

/**
 * Loads the transactions since the last known block, after the wallet has loaded or a stream was interrupted. The last
 * `doubted` blocks are treated as if they had been removed and added again.
 */
const missedNews =
  (doubted: number): Command<News> =>
  async (_dispatch, getState) => {
    const service = requireWalletService(getState());
    const { unmined } = await wallet.getTransactions(service, -1, -1, 0);
    const { height } = await wallet.bestBlock(service);
    const from = Math.max(1, currentBlockHeight(getState()) + 1 - doubted);
    const { mined } = height < from ? { mined: [] } : await wallet.getTransactions(service, from, height, 0);
    const { regularTransactions, stakeTransactions } = getState().grpc;
    const isNew = ({ txHash, height }: TransactionRecord) =>
      (regularTransactions.get(txHash ?? "") ?? stakeTransactions.get(txHash ?? ""))?.height !== height;
    // the block's time is unknown, but it was mined a moment ago
    const timestamp = Math.trunc(Date.now() / 1000);
    return {
      attachedBlocks: height < from ? [] : [{ height, timestamp, transactions: mined.filter(isNew) }],
      unminedTransactions: unmined.filter(isNew),
      detachedBlockHeaders: doubted > 0 ? [{ height: from }] : [],
    };
  };

/**
 * Collects transactions in the order of their arrival, without duplicates: one that is in a block is no longer
 * unconfirmed.
 */
class Batch {
  readonly mined = new Map<string | null, TransactionRecord>();
  readonly unmined = new Map<string | null, TransactionRecord>();

  add(mined: readonly TransactionRecord[], unmined: readonly TransactionRecord[]): void {
    for (const record of unmined) if (!this.unmined.has(record.txHash)) this.unmined.set(record.txHash, record);
    for (const record of mined) {
      if (!this.mined.has(record.txHash)) this.mined.set(record.txHash, record);
      this.unmined.delete(record.txHash);
    }
  }
}

/** Returns the handler for the notifications of one stream. */
export const transactionNtfnsDataHandler = (): Step<Take> => (dispatch, getState, session) => {
  const order = answerOrderOf(session);
  let batch = new Batch();
  let tip: Tip | undefined;
  /** the lowest block that was removed from the chain */
  let fork: number | undefined;
  let stopWaiting: Stop = () => {};

  const flush = async () => {
    const { mined, unmined } = batch;
    const [newTip, revisedFrom] = [tip, fork];
    batch = new Batch();
    tip = undefined;
    fork = undefined;
    if (newTip) await dispatch(newBlockConnected(newTip));
    await dispatch(newTransactionsReceived([...mined.values()], [...unmined.values()]));
    // a block can invalidate unconfirmed transactions: it may spend the same coins, or change the ticket price
    const isWaiting = getState().grpc.unminedTransactions.length > 0;
    const doubtedFrom = revisedFrom ?? (isWaiting ? newTip?.height : undefined);
    if (doubtedFrom !== undefined) await dispatch(reviseTransactions(doubtedFrom));
    if (newTip) await dispatch(reviseMaturedTickets());
  };

  return ({ attachedBlocks, unminedTransactions, detachedBlockHeaders = [] }, question = order.ask()) => {
    const last = attachedBlocks.at(-1);
    if (last || detachedBlockHeaders.length > 0) {
      order.accept(NEWEST_BLOCK, question);
      // the stream may have announced newer blocks before this answer arrived
      if (!tip || question > tip.question) tip = last && { height: last.height, timestamp: last.timestamp, question };
    }
    if (detachedBlockHeaders.length > 0) {
      fork = Math.min(fork ?? Number.POSITIVE_INFINITY, ...detachedBlockHeaders.map(({ height }) => height));
      // transactions of removed blocks may never be mined again
      runInBackground(dispatch(getAccountsAttempt(true)));
    }
    if (!last && unminedTransactions.length === 0) return;
    stopWaiting();
    batch.add(
      attachedBlocks.flatMap(({ transactions }) => transactions),
      unminedTransactions,
    );
    stopWaiting = session.after(SILENCE, () => runInBackground(flush()));
  };
};

const isMaturing = ({ immatureReward, immatureStakeGeneration, unconfirmed }: AccountBalance): boolean =>
  immatureReward + immatureStakeGeneration + unconfirmed > 0;

/** Dispatches the new tip, and reloads the data that change with it. */
const newBlockConnected =
  ({ height: announced, timestamp, question }: Tip): Command =>
  async (dispatch, getState, session) => {
    // while this block waited for others, the daemon may have answered a question about the newest one
    const isOutdated = answerOrderOf(session).isOutdated(NEWEST_BLOCK, question);
    const height = isOutdated ? currentBlockHeight(getState()) : announced;
    const { maturingBlockHeights } = getState().grpc;
    dispatch({ type: "NEWBLOCKCONNECTED", currentBlockHeight: height, currentBlockTimestamp: timestamp });
    runInBackground(dispatch(getTicketPriceAttempt()));
    const due = Object.entries(maturingBlockHeights).flatMap(([at, accounts]) =>
      Number(at) <= height ? accounts : [],
    );
    const maturing = balances(getState()).filter(isMaturing);
    const accounts = new Set([...due, ...maturing.map(({ accountNumber }) => accountNumber)]);
    runInBackground(dispatch(getAccountNumbersBalances([...accounts])));
    if (getAccountMixerRunning(getState())) await dispatch(stopMixerWithoutCoins());
  };

const stopMixerWithoutCoins = (): Command => async (dispatch, getState) => {
  const account = getChangeAccount(getState());
  if (!account) return;
  const balance = await dispatch(getBalanceUpdateAttempt(account, 0));
  if (balance && balance.spendable < MIXING_THRESHOLD) runInBackground(dispatch(stopAccountMixer()));
};

/** Closes both notification streams of the wallet. */
export const stopNotifcations = (): Step => (_dispatch, getState) => {
  const { transactionNtfns, accountNtfns } = getState().notifications;
  transactionNtfns?.cancel();
  accountNtfns?.cancel();
};
