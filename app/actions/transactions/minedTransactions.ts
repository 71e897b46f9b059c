/** Reads long runs of the wallet's transactions as fast as they arrive, and keeps none that is not asked for. */
import { wallet } from "#app/bridge.ts";
import type { TransactionRecord } from "#app/constants/records.ts";
import { streamHistory } from "#app/middleware/walletHistory.ts";
import { chainParams, currentBlockHeight, requireWalletService, tsDate } from "#app/selectors/index.ts";
import type { Command } from "#app/store/index.ts";

type Take = (mined: TransactionRecord[]) => unknown;

const PAGE_SIZE = 200;

/**
 * Between two heights, in the order of the blocks. `take` gets many at a time, and the next when it has done with them.
 * With a target count of 0, all of them.
 */
export const readBlocks =
  (fromHeight: number, toHeight: number, targetCount: number, take: Take): Command =>
  async (_dispatch, getState, session) => {
    let turn: Promise<unknown> = Promise.resolve();
    const enqueue = (mined: TransactionRecord[]) => {
      turn = turn.then(() => {
        session.check();
        return take(mined);
      });
      return turn;
    };
    try {
      await streamHistory(wallet, requireWalletService(getState()), fromHeight, toHeight, targetCount, enqueue);
    } finally {
      // what `take` failed with would come back from the bridge as a mere text
      await turn;
    }
  };

/** Every mined transaction, oldest first. */
export const eachMinedTransaction =
  (take: Take): Command =>
  async (dispatch, getState) => {
    const tip = currentBlockHeight(getState());
    if (tip >= 1) await dispatch(readBlocks(1, tip, 0, take));
  };

/**
 * The mined transactions since a date, the newest blocks first, and those of so many blocks before that their tickets and
 * returns still matured after it.
 */
export const eachMinedSince =
  (date: Date | undefined, take: Take): Command =>
  async (dispatch, getState) => {
    const { CoinbaseMaturity, TicketMaturity } = chainParams(getState());
    const toDate = tsDate(getState());
    let read = 0;
    let last: TransactionRecord | undefined;
    const count = (mined: TransactionRecord[]) => {
      read += mined.length;
      last = mined.at(-1) ?? last;
      return take(mined);
    };
    let next = currentBlockHeight(getState());
    for (let isReached = false; next >= 1 && !isReached; ) {
      const before = read;
      // as many again as there are
      await dispatch(readBlocks(next, 1, date ? Math.max(PAGE_SIZE, before) : 0, count));
      next = last && read > before ? last.height - 1 : 0;
      isReached = Boolean(date && last && toDate(last.timestamp) <= date);
    }
    if (next >= 1) {
      const lowest = Math.max(1, next - Math.max(CoinbaseMaturity, TicketMaturity));
      await dispatch(readBlocks(next, lowest, 0, take));
    }
  };

/** Those that wait for a block, as if they stood in the newest one. */
export const unminedAsNewest = (): Command<TransactionRecord[]> => async (_dispatch, getState) => {
  const { unmined } = await wallet.getTransactions(requireWalletService(getState()), -1, -1, 0);
  const timestamp = Math.trunc(Date.now() / 1000);
  return unmined.map((record) => ({ ...record, timestamp, height: currentBlockHeight(getState()) }));
};
