/**
 * Loads the history and the ticket list page by page, as far as the user scrolls.
 *
 * A page adds only its own records, and none that was updated while the page was loading. If the sort order changed
 * meanwhile, the page is dropped and the right one loaded.
 */
import { wallet } from "#app/bridge.ts";
import { BATCH_TX_COUNT, DESC } from "#app/constants/quelmont.ts";
import type { TransactionRecord } from "#app/constants/records.ts";
import type { NormalizedWalletTransaction, VSPFeeStatus } from "#app/reducers/grpc/normalizedTransactions.ts";
import type {
  TicketsFilter,
  TransactionsFilter,
  TransactionsState,
  TxListAux,
} from "#app/reducers/grpc/transactions.ts";
import { createSelector } from "#app/selectors/createSelector.ts";
import {
  chainParams,
  getStakeTransactionsCancel,
  getVSPTicketsHashes,
  requireWalletService,
  ticketsFilter,
  transactionsFilter,
} from "#app/selectors/index.ts";
import type { Command, State, Step } from "#app/store/index.ts";
import { readBlocks } from "./minedTransactions.ts";
import { divideTransactions, normalizeBatchTx } from "./transactionNormalizing.ts";

/** The delay until the next attempt while the block height is still unknown. */
const RETRY_DELAY = 1000;

/** The state's field names for each of the two lists. */
const LISTS = {
  history: { records: "regularTransactions", position: "getRegularTxsAux", filter: transactionsFilter },
  tickets: { records: "stakeTransactions", position: "getStakeTxsAux", filter: ticketsFilter },
} as const;

const listOf = (isStake: boolean) => (isStake ? LISTS.tickets : LISTS.history);

/** The VSP fee status of every ticket that has one, by hash. If a ticket is listed under two, the later one wins. */
const feeStatuses = createSelector(
  [getVSPTicketsHashes],
  (lists = {}) =>
    new Map(
      Object.entries(lists).flatMap(([status, hashes]) =>
        hashes.map((hash) => [hash, Number(status) as VSPFeeStatus] as const),
      ),
    ),
);

/** Only tickets have a fee status: any other record is returned unchanged. */
export const withFeeStatus =
  (state: State) =>
  <Transaction extends NormalizedWalletTransaction>(record: Transaction): Transaction => {
    const feeStatus = feeStatuses(state).get(record.txHash);
    return feeStatus === undefined ? record : { ...record, feeStatus };
  };

type Page = {
  records: NormalizedWalletTransaction[];
  position: TxListAux;
  startRequestHeight?: number;
  noMoreLiveTickets?: true;
};

/** Continues at the end of the list until there are this many transactions of the requested kind. */
const readPage =
  (isStake: boolean, atLeast: number): Command<Page> =>
  async (dispatch, getState) => {
    const state = getState();
    const tip = state.grpc.currentBlockHeight;
    const { TicketExpiry, CoinbaseMaturity } = chainParams(state);
    const list = listOf(isStake);
    const isNewestFirst = list.filter(state).listDirection === DESC;
    let { noMoreTransactions, lastTransaction } = state.grpc[list.position];
    const page: Page = { records: [], position: { noMoreTransactions, lastTransaction } };

    // a ticket may have voted since it was loaded
    const isMissing = (record: TransactionRecord) =>
      record.isStake === isStake &&
      (isStake || state.grpc.regularTransactions.get(record.txHash ?? "")?.height !== record.height);
    let count = 0;
    const take = async (read: readonly TransactionRecord[]) => {
      count += read.length;
      for (const record of await dispatch(normalizeBatchTx(read.filter(isMissing)))) page.records.push(record);
    };

    const { unmined } = await wallet.getTransactions(requireWalletService(state), -1, -1, 0);
    await take(unmined);
    while (!noMoreTransactions) {
      const first = isNewestFirst ? tip : 1;
      const start = lastTransaction ? lastTransaction.height + (isNewestFirst ? -1 : 1) : first;
      if (isStake) {
        page.startRequestHeight = start;
        if (isNewestFirst && start < tip - TicketExpiry - CoinbaseMaturity) page.noMoreLiveTickets = true;
      }
      // for a height outside the chain, the daemon would return the last block again
      const isBeyond = start < 1 || start > tip;
      noMoreTransactions = true;
      const takeMined = (mined: TransactionRecord[]) => {
        const last = mined.at(-1);
        if (last) {
          lastTransaction = { txHash: last.txHash ?? "", height: last.height };
          noMoreTransactions = false;
        }
        return take(mined);
      };
      if (!isBeyond) await dispatch(readBlocks(start, isNewestFirst ? 1 : tip, atLeast, takeMined));
      if (count >= atLeast) break;
    }
    page.position = { noMoreTransactions, lastTransaction };
    return page;
  };

/** Whether the list still ends where the page begins. */
const isNext = (isStake: boolean, before: State, now: State): boolean => {
  const { filter, position } = listOf(isStake);
  return filter(before).listDirection === filter(now).listDirection && before.grpc[position] === now.grpc[position];
};

const loadPage =
  (isStake: boolean, atLeast: number): Command =>
  async (dispatch, getState) => {
    const before = getState();
    const { records, position } = listOf(isStake);
    const page = await dispatch(readPage(isStake, atLeast));
    const { regularTransactions, stakeTransactions } = divideTransactions(page.records);
    const now = getState();
    if (!isNext(isStake, before, now)) return dispatch(loadPage(isStake, atLeast));
    const isUnchanged = ({ txHash }: { txHash: string }) =>
      before.grpc[records].get(txHash) === now.grpc[records].get(txHash);
    dispatch({
      type: "GETTRANSACTIONS_COMPLETE",
      regularTransactions: regularTransactions.filter(isUnchanged),
      stakeTransactions: stakeTransactions.filter(isUnchanged).map(withFeeStatus(now)),
      [position]: page.position,
      startRequestHeight: page.startRequestHeight,
      noMoreLiveTickets: page.noMoreLiveTickets,
    });
  };

const canLoad = (isStake: boolean, grpc: TransactionsState): boolean =>
  !grpc.getTransactionsRequestAttempt &&
  !grpc[listOf(isStake).position].noMoreTransactions &&
  !(isStake && grpc.stakeTransactionsCancel);

/**
 * Loads the next page: of the ticket list, or of the history. Does nothing while one is loading. Never fails. `atLeast`
 * is small for scrolling, and larger for a search in a long history.
 */
export const getTransactions =
  (isStake: boolean, atLeast = BATCH_TX_COUNT): Command =>
  async (dispatch, getState, session) => {
    const { grpc } = getState();
    if (!canLoad(isStake, grpc)) return;
    if (!grpc.currentBlockHeight) {
      session.after(RETRY_DELAY, () => dispatch(getTransactions(isStake, atLeast)));
      return;
    }
    dispatch({ type: "GETTRANSACTIONS_ATTEMPT" });
    try {
      await dispatch(loadPage(isStake, atLeast));
    } catch (error) {
      dispatch({ type: "GETTRANSACTIONS_FAILED", error });
    }
  };

/** A change of the sort order clears the list; the other filters only select from the loaded transactions. */
export const changeTransactionsFilter = (filter: TransactionsFilter) =>
  ({ type: "CHANGE_TRANSACTIONS_FILTER", transactionsFilter: filter }) as const;

export const changeTicketsFilter = (filter: TicketsFilter) =>
  ({ type: "CHANGE_TICKETS_FILTER", ticketsFilter: filter }) as const;

/** Stops or resumes the loading of the ticket list. */
export const toggleGetTransactions = (): Step => (dispatch, getState) => {
  dispatch({ type: "GETTRANSACTIONS_CANCEL", stakeTransactionsCancel: !getStakeTransactionsCancel(getState()) });
};
