/** Reads long ranges of the wallet's transactions in a stream, without keeping them in memory. */
import { wallet } from "#app/bridge.ts";
import type { TransactionRecord } from "#app/constants/records.ts";
import { streamHistory } from "#app/middleware/walletHistory.ts";
import { chainParams, currentBlockHeight, requireWalletService, tsDate } from "#app/selectors/index.ts";
import type { Command } from "#app/store/index.ts";

type Take = (mined: TransactionRecord[]) => unknown;

const PAGE_SIZE = 200;

/**
 * Reads the transactions from one height to another, which may be lower. `take` receives them in batches, each after it
 * has handled the previous one. A target count of 0 reads all.
 */
export const readBlocks =
  (fromHeight: number, toHeight: number, targetCount: number, take: Take): Command =>
  async (_dispatch, getState, session) => {
    let turn: Promise<unknown> = Promise.resolve();
    const enqueue = (mined: TransactionRecord[]) => {
      const previous = turn;
      turn = turn.then(() => {
        session.check();
        return take(mined);
      });
      // reported at the end
      turn.catch(() => {});
      // the daemon sends the next batch while this one is handled
      return previous;
    };
    try {
      await streamHistory(wallet, requireWalletService(getState()), fromHeight, toHeight, targetCount, enqueue);
    } finally {
      // throws the original error of `take`, of which the bridge returns only the text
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
 * Reads the transactions mined since a date, newest blocks first, and those of enough earlier blocks that every ticket
 * or return that matured after the date is included.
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
      // doubles the number of transactions read
      await dispatch(readBlocks(next, 1, date ? Math.max(PAGE_SIZE, before) : 0, count));
      next = last && read > before ? last.height - 1 : 0;
      isReached = Boolean(date && last && toDate(last.timestamp) <= date);
    }
    if (next >= 1) {
      const lowest = Math.max(1, next - Math.max(CoinbaseMaturity, TicketMaturity));
      await dispatch(readBlocks(next, lowest, 0, take));
    }
  };

/** Returns the unconfirmed transactions as if they were in the newest block. */
export const unminedAsNewest = (): Command<TransactionRecord[]> => async (_dispatch, getState) => {
  const { unmined } = await wallet.getTransactions(requireWalletService(getState()), -1, -1, 0);
  const timestamp = Math.trunc(Date.now() / 1000);
  return unmined.map((record) => ({ ...record, timestamp, height: currentBlockHeight(getState()) }));
};
