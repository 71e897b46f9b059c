/**
 * Follows the chain and the wallet's transactions while the wallet is open.
 *
 * What the daemon tells is collected, and handed on when it has been silent for a while: a block with many transactions,
 * or a payment that is seen first alone and then in a block, is dealt with once.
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
import { keepStream } from "../core/reconnectingStream.ts";
import { MIXING_THRESHOLD, stopAccountMixer } from "../privacy/accountMixer.ts";
import { getTicketPriceAttempt } from "../tickets/stakeInfo.ts";
import { reviseMaturedTickets, reviseTransactions } from "../transactions/transactionRevision.ts";
import { newTransactionsReceived } from "./newTransactions.ts";

const SILENCE = 5000;
/** Blocks that may have been taken back while nobody listened. */
const REORGANISED_BLOCKS = 10;

type Block = Pick<TransactionNotification["attachedBlocks"][number], "height" | "timestamp" | "transactions">;
type News = {
  attachedBlocks: Block[];
  unminedTransactions: TransactionRecord[];
  detachedBlockHeaders?: { height: number }[];
};
type Tip = Pick<Block, "height" | "timestamp">;
/** `question`: when the news was asked for, if it is an answer. */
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
 * What came since the page last heard of the chain: while the wallet was loading, or a stream was lost. As many blocks as
 * are `doubted` are told of as if they had been taken back and come again.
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
    // nobody tells when the block came, but it was a moment ago
    const timestamp = Math.trunc(Date.now() / 1000);
    return {
      attachedBlocks: height < from ? [] : [{ height, timestamp, transactions: mined.filter(isNew) }],
      unminedTransactions: unmined.filter(isNew),
      detachedBlockHeaders: doubted > 0 ? [{ height: from }] : [],
    };
  };

/** Transactions in the order of their arrival, each once: one that is seen in a block no longer waits for it. */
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

/** Gives what takes the notifications of one stream. */
export const transactionNtfnsDataHandler = (): Step<Take> => (dispatch, getState, session) => {
  const order = answerOrderOf(session);
  let batch = new Batch();
  let tip: Tip | undefined;
  /** the lowest block that was taken back */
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
    // a block may rule out what still waits: it spends the same coins, or changes what a ticket costs
    const isWaiting = getState().grpc.unminedTransactions.length > 0;
    const doubtedFrom = revisedFrom ?? (isWaiting ? newTip?.height : undefined);
    if (doubtedFrom !== undefined) await dispatch(reviseTransactions(doubtedFrom));
    if (newTip) await dispatch(reviseMaturedTickets());
  };

  return ({ attachedBlocks, unminedTransactions, detachedBlockHeaders = [] }, question = order.ask()) => {
    const last = attachedBlocks.at(-1);
    // the stream may have told of newer blocks while an answer came
    if ((last || detachedBlockHeaders.length > 0) && order.takes("the newest block", question)) tip = last;
    if (detachedBlockHeaders.length > 0) {
      fork = Math.min(fork ?? Number.POSITIVE_INFINITY, ...detachedBlockHeaders.map(({ height }) => height));
      // their transactions may never come back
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

/** Announces the new tip, and reads again what changes with it. */
const newBlockConnected =
  ({ height, timestamp }: Tip): Command =>
  async (dispatch, getState) => {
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

/** Ends both streams that tell of the wallet. */
export const stopNotifcations = (): Step => (_dispatch, getState) => {
  const { transactionNtfns, accountNtfns } = getState().notifications;
  transactionNtfns?.cancel();
  accountNtfns?.cancel();
};
