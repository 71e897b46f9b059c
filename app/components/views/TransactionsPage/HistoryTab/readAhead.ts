/**
 * Reads the history on from where the list ends. `getTransactions` reads a few transactions at a time, which suits a hand
 * that scrolls; a search through a hundred thousand, or a scroll to their end, takes long pages.
 */
import { divideTransactions, normalizeBatchTx } from "#app/actions/transactionNormalizing.ts";
import { wallet } from "#app/bridge.ts";
import { BATCH_TX_COUNT, DESC } from "#app/constants/quelmont.ts";
import type { TransactionRecord } from "#app/constants/records.ts";
import { streamHistory } from "#app/middleware/walletHistory.ts";
import type { NormalizedRegularTransaction, TxListAux } from "#app/reducers/grpc.ts";
import { walletService } from "#app/selectors/index.ts";
import type { Command, State } from "#app/store/index.ts";

/** A longer one would keep the page from answering. */
const LONGEST_PAGE = 2000;

/** The blocks that the list lacks, from its end on; none when it has all. */
const unreadBlocks = ({ grpc }: State): [start: number, end: number] | undefined => {
  const { currentBlockHeight: tip, transactionsFilter, getRegularTxsAux } = grpc;
  const last = getRegularTxsAux.lastTransaction?.height;
  if (transactionsFilter.listDirection === DESC) {
    const start = last === undefined ? tip : last - 1;
    return start < 1 ? undefined : [start, 1];
  }
  const start = last === undefined ? 1 : last + 1;
  return start > tip ? undefined : [start, tip];
};

type Page = { regularTransactions: NormalizedRegularTransaction[]; getRegularTxsAux: TxListAux };

const readPage =
  (count: number): Command<Page> =>
  async (dispatch, getState) => {
    const state = getState();
    const { regularTransactions: listed, getRegularTxsAux, unminedTransactions } = state.grpc;
    const isMissing = ({ txHash, height, isStake }: TransactionRecord) =>
      !isStake && listed.get(txHash ?? "")?.height !== height;
    // another order began the list without those that wait for their block
    const isStart = getRegularTxsAux.lastTransaction === null;
    const read = isStart ? divideTransactions(unminedTransactions).regularTransactions : [];
    let last: TransactionRecord | undefined;
    const take = async (mined: TransactionRecord[]) => {
      last = mined.at(-1) ?? last;
      const { regularTransactions } = divideTransactions(await dispatch(normalizeBatchTx(mined.filter(isMissing))));
      for (const record of regularTransactions) read.push(record);
    };
    const blocks = unreadBlocks(state);
    if (blocks) await streamHistory(wallet, walletService(state)!, ...blocks, count, take);
    return {
      regularTransactions: read,
      getRegularTxsAux: last
        ? { noMoreTransactions: false, lastTransaction: { txHash: last.txHash ?? "", height: last.height } }
        : { ...getRegularTxsAux, noMoreTransactions: true },
    };
  };

/** Loads as many transactions again as the list has, and at least so many. Does nothing while a page is loading. Never fails. */
export const readAhead =
  (atLeast = BATCH_TX_COUNT): Command =>
  async (dispatch, getState) => {
    const { grpc: before } = getState();
    const { getTransactionsRequestAttempt: isLoading, getRegularTxsAux: position, regularTransactions } = before;
    if (isLoading || position.noMoreTransactions || !before.currentBlockHeight) return;
    dispatch({ type: "GETTRANSACTIONS_ATTEMPT" });
    try {
      const page = await dispatch(readPage(Math.min(LONGEST_PAGE, Math.max(atLeast, regularTransactions.size))));
      const { grpc: now } = getState();
      const isNext =
        now.getRegularTxsAux === position &&
        now.transactionsFilter.listDirection === before.transactionsFilter.listDirection;
      const isUnchanged = ({ txHash }: NormalizedRegularTransaction) =>
        now.regularTransactions.get(txHash) === regularTransactions.get(txHash);
      // one that was asked for in another order is dropped
      dispatch({
        type: "GETTRANSACTIONS_COMPLETE",
        ...(isNext && { ...page, regularTransactions: page.regularTransactions.filter(isUnchanged) }),
      });
    } catch (error) {
      dispatch({ type: "GETTRANSACTIONS_FAILED", error });
    }
  };
