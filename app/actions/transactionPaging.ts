/**
 * Loads the history and the ticket list page by page, as far as the user scrolls.
 *
 * A page adds only its own records, and only those that nothing newer has changed while it was read. One that was asked
 * for in a direction that the list no longer has is dropped, and the next one read in its place.
 */
import { wallet } from "#app/bridge.ts";
import { BATCH_TX_COUNT, DESC } from "#app/constants/quelmont.ts";
import type { TransactionRecord } from "#app/constants/records.ts";
import type {
  GrpcState,
  NormalizedWalletTransaction,
  TicketsFilter,
  TransactionsFilter,
  TxListAux,
  VSPFeeStatus,
} from "#app/reducers/grpc.ts";
import { createSelector } from "#app/selectors/createSelector.ts";
import {
  chainParams,
  getStakeTransactionsCancel,
  getVSPTicketsHashes,
  ticketsFilter,
  transactionsFilter,
  walletService,
} from "#app/selectors/index.ts";
import type { Command, State, Step } from "#app/store/index.ts";
import { divideTransactions, normalizeBatchTx } from "./transactionNormalizing.ts";

/** The height is not known yet. */
const RETRY_DELAY = 1000;

/** Where the state keeps each of the two lists. */
const LISTS = {
  history: { records: "regularTransactions", position: "getRegularTxsAux", filter: transactionsFilter },
  tickets: { records: "stakeTransactions", position: "getStakeTxsAux", filter: ticketsFilter },
} as const;

const listOf = (isStake: boolean) => (isStake ? LISTS.tickets : LISTS.history);

/** The fee's state of every ticket that a VSP has, by hash. The later state counts. */
const feeStatuses = createSelector(
  [getVSPTicketsHashes],
  (lists = {}) =>
    new Map(
      Object.entries(lists).flatMap(([status, hashes]) =>
        hashes.map((hash) => [hash, Number(status) as VSPFeeStatus] as const),
      ),
    ),
);

/** Only tickets have one: any other record stays as it is. */
export const withFeeStatus =
  (state: State) =>
  <Transaction extends NormalizedWalletTransaction>(record: Transaction): Transaction => {
    const feeStatus = feeStatuses(state).get(record.txHash);
    return feeStatus === undefined ? record : { ...record, feeStatus };
  };

type Page = { read: TransactionRecord[]; position: TxListAux; startRequestHeight?: number; noMoreLiveTickets?: true };

/** Reads on from where the list ends, until there is a page's worth of transactions of either kind. */
const readPage =
  (isStake: boolean): Command<Page> =>
  async (_dispatch, getState) => {
    const state = getState();
    const service = walletService(state)!;
    const tip = state.grpc.currentBlockHeight;
    const { TicketExpiry, CoinbaseMaturity } = chainParams(state);
    const list = listOf(isStake);
    const isNewestFirst = list.filter(state).listDirection === DESC;
    let { noMoreTransactions, lastTransaction } = state.grpc[list.position];

    const { unmined } = await wallet.getTransactions(service, -1, -1, 0);
    const page: Page = { read: unmined, position: { noMoreTransactions, lastTransaction } };
    while (!noMoreTransactions) {
      const first = isNewestFirst ? tip : 1;
      const start = lastTransaction ? lastTransaction.height + (isNewestFirst ? -1 : 1) : first;
      page.startRequestHeight = start;
      if (isNewestFirst && start < tip - TicketExpiry - CoinbaseMaturity) page.noMoreLiveTickets = true;
      // beyond either end the daemon would turn round and list the last block again
      const isBeyond = start < 1 || start > tip;
      const { mined } = isBeyond
        ? { mined: [] }
        : await wallet.getTransactions(service, start, isNewestFirst ? 1 : tip, BATCH_TX_COUNT);
      const last = mined.at(-1);
      if (last) lastTransaction = { txHash: last.txHash ?? "", height: last.height };
      else noMoreTransactions = true;
      page.read = [...page.read, ...mined];
      if (page.read.length >= BATCH_TX_COUNT) break;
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
  (isStake: boolean): Command =>
  async (dispatch, getState) => {
    const before = getState();
    const { records, position } = listOf(isStake);
    const page = await dispatch(readPage(isStake));
    const isKnown = ({ txHash, height }: TransactionRecord) =>
      !isStake && before.grpc.regularTransactions.get(txHash ?? "")?.height === height;
    // a ticket may have voted since it was loaded
    const own = page.read.filter((record) => record.isStake === isStake && !isKnown(record));
    const { regularTransactions, stakeTransactions } = divideTransactions(await dispatch(normalizeBatchTx(own)));
    const now = getState();
    if (!isNext(isStake, before, now)) return dispatch(loadPage(isStake));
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

const canLoad = (isStake: boolean, grpc: GrpcState): boolean =>
  !grpc.getTransactionsRequestAttempt &&
  !grpc[listOf(isStake).position].noMoreTransactions &&
  !(isStake && grpc.stakeTransactionsCancel);

/** Loads the next page: of the ticket list, or of the history. Does nothing while one is loading. Never fails. */
export const getTransactions =
  (isStake: boolean): Command =>
  async (dispatch, getState, session) => {
    const { grpc } = getState();
    if (!canLoad(isStake, grpc)) return;
    if (!grpc.currentBlockHeight) {
      session.after(RETRY_DELAY, () => dispatch(getTransactions(isStake)));
      return;
    }
    dispatch({ type: "GETTRANSACTIONS_ATTEMPT" });
    try {
      await dispatch(loadPage(isStake));
    } catch (error) {
      dispatch({ type: "GETTRANSACTIONS_FAILED", error });
    }
  };

/** Another direction begins the list anew; whatever else changes only chooses among what is loaded. */
export const changeTransactionsFilter = (filter: TransactionsFilter) =>
  ({ type: "CHANGE_TRANSACTIONS_FILTER", transactionsFilter: filter }) as const;

export const changeTicketsFilter = (filter: TicketsFilter) =>
  ({ type: "CHANGE_TICKETS_FILTER", ticketsFilter: filter }) as const;

/** Stops the loading of the ticket list, or lets it go on. */
export const toggleGetTransactions = (): Step => (dispatch, getState) => {
  dispatch({ type: "GETTRANSACTIONS_CANCEL", stakeTransactionsCancel: !getStakeTransactionsCancel(getState()) });
};
