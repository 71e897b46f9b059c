/** The wallet's loaded transactions, and the filters of their lists. */
import { UNSPENT_TICKETS } from "#app/constants/quelmont.ts";
import type { TicketStatus, TransactionDirection, UnspentOutput } from "#app/constants/records.ts";
import { errorText } from "#app/helpers/errors.ts";
import {
  type Bare,
  type Failure,
  none,
  type Requests,
  type Rules,
  type StateOf,
  slice,
} from "#app/reducers/core/slice.ts";
import {
  type IndexedTransaction,
  type ListDirection,
  newestFirst,
  TransactionIndex,
} from "#app/reducers/core/TransactionIndex.ts";
import type {
  NormalizedRegularTransaction,
  NormalizedStakeTransaction,
  NormalizedWalletTransaction,
  VSPFeeStatus,
} from "./normalizedTransactions.ts";

export type TransactionsFilter = {
  search: string | null;
  listDirection: ListDirection;
  types: string[];
  directions: TransactionDirection[];
  maxAmount: number | null;
  minAmount: number | null;
};

export type TicketsFilter = {
  listDirection: ListDirection;
  status: TicketStatus | null;
  vspFeeStatus: VSPFeeStatus | null;
  search?: string;
};

/** The position up to which a list has been loaded. */
export type TxListAux = {
  noMoreTransactions: boolean;
  lastTransaction: Pick<IndexedTransaction, "txHash" | "height"> | null;
};

/** A new record at every reset: a page that was requested before the reset can be recognised and dropped. */
const startOfList = (): TxListAux => ({ noMoreTransactions: false, lastTransaction: null });

/** Only the ticket list also stores the height of its last request, and whether older tickets can still be live. */
const startOfTickets = () => ({
  getStakeTxsAux: startOfList(),
  noMoreLiveTickets: none<boolean>(),
  startRequestHeight: none<number>(),
});

const emptied = <T extends IndexedTransaction>({ direction }: TransactionIndex<T>) =>
  TransactionIndex.empty<T>(direction);

type Ticket = NormalizedStakeTransaction;
type Tickets = { stakeTransactions: TransactionIndex<Ticket>; olderTickets: TransactionIndex<Ticket> };

/** Adds or replaces tickets. One that is in `olderTickets` stays there: `stakeTransactions` must have no gaps. */
const withTickets = ({ stakeTransactions, olderTickets }: Tickets, changed: readonly Ticket[]): Tickets => {
  const isBeyond = ({ txHash }: Ticket) => olderTickets.has(txHash) && !stakeTransactions.has(txHash);
  return {
    stakeTransactions: stakeTransactions.with(changed.filter((record) => !isBeyond(record))),
    olderTickets: olderTickets.with(changed.filter(isBeyond)),
  };
};

type Lists = Tickets & {
  regularTransactions: TransactionIndex<NormalizedRegularTransaction>;
  recentRegularTransactions: NormalizedRegularTransaction[];
  recentStakeTransactions: Ticket[];
  unminedTransactions: NormalizedWalletTransaction[];
};

/**
 * Replaces changed records in every list that contains them, and removes the `gone` ones. A record can be in several
 * lists, so all changes of loaded ones go through here, except that new transactions arrive with their own short lists.
 */
const withChanges = (
  lists: Lists,
  changed: readonly NormalizedWalletTransaction[],
  gone: readonly string[] = [],
): Lists => {
  const isGone = new Set(gone);
  const byHash = new Map(changed.map((record) => [record.txHash, record]));
  // a changed record is of the same kind as the old one
  const changeIndex = <T extends NormalizedWalletTransaction>(index: TransactionIndex<T>) =>
    index.without(gone).with([...byHash.values()].filter(({ txHash }) => index.has(txHash)) as T[]);
  const changeList = <T extends NormalizedWalletTransaction>(list: T[]) =>
    list.some(({ txHash }) => isGone.has(txHash) || byHash.has(txHash))
      ? list.filter(({ txHash }) => !isGone.has(txHash)).map((record) => (byHash.get(record.txHash) ?? record) as T)
      : list;
  const unmined = changeList(lists.unminedTransactions).filter(({ isPending }) => isPending);
  const isUnmined = new Set(unmined.map(({ txHash }) => txHash));
  return {
    regularTransactions: changeIndex(lists.regularTransactions),
    stakeTransactions: changeIndex(lists.stakeTransactions),
    olderTickets: changeIndex(lists.olderTickets),
    recentRegularTransactions: newestFirst(changeList(lists.recentRegularTransactions)),
    recentStakeTransactions: newestFirst(changeList(lists.recentStakeTransactions)),
    unminedTransactions: [
      ...[...byHash.values()].filter(({ isPending, txHash }) => isPending && !isUnmined.has(txHash)),
      ...unmined,
    ],
  };
};

/** Every loaded record, some of them more than once. */
const loadedRecords = (lists: Lists): NormalizedWalletTransaction[] => [
  ...lists.recentRegularTransactions,
  ...lists.recentStakeTransactions,
  ...lists.unminedTransactions,
  ...lists.regularTransactions,
  ...lists.stakeTransactions,
  ...lists.olderTickets,
];

const NAME_FIELDS = ["accountName", "txAccountName", "txAccountNameCredited", "txAccountNameDebited"];

/** Updates an account's new name in a transaction, also in its inputs and outputs. Account names are unique. */
const renaming =
  ({ oldName, newName }: { oldName: string; newName: string }) =>
  <Shown extends NormalizedWalletTransaction>(record: Shown): Shown => {
    const renamed = <Named extends object>(named: Named): Named => {
      const changed = Object.entries(named).filter(([field, name]) => name === oldName && NAME_FIELDS.includes(field));
      return changed.length > 0
        ? { ...named, ...Object.fromEntries(changed.map(([field]) => [field, newName])) }
        : named;
    };
    return { ...renamed(record), txInputs: record.txInputs.map(renamed), txOutputs: record.txOutputs.map(renamed) };
  };

const fields = {
  application: {},
  wallet: {
    regularTransactions: TransactionIndex.empty<NormalizedRegularTransaction>(),
    stakeTransactions: TransactionIndex.empty<NormalizedStakeTransaction>(),
    /** unspent tickets older than the loaded part of `stakeTransactions` */
    olderTickets: TransactionIndex.empty<NormalizedStakeTransaction>(),
    /** the overview's short lists, newest first */
    recentRegularTransactions: [] as NormalizedRegularTransaction[],
    recentStakeTransactions: [] as NormalizedStakeTransaction[],
    unminedTransactions: [] as NormalizedWalletTransaction[],
    getRegularTxsAux: startOfList(),
    ...startOfTickets(),
    transactionsFilter: {
      search: null,
      listDirection: "desc",
      types: [],
      directions: [],
      maxAmount: null,
      minAmount: null,
    } as TransactionsFilter,
    ticketsFilter: { listDirection: "desc", status: null, vspFeeStatus: null } as TicketsFilter,
    /** one flag for both lists */
    getTransactionsRequestAttempt: false,
    getTransactionsRequestError: none<string>(),
    stakeTransactionsCancel: false,
    decodedTransactions: {} as Readonly<Record<string, unknown>>,
  },
};

export type TransactionsState = StateOf<typeof fields>;

/** These payloads contain only new or changed transactions: the slice merges them into its lists. */
export type TransactionsPayloads = Requests<
  "ABANDONTRANSACTION" | "GETSTARTUPTRANSACTIONS" | "PUBLISHUNMINEDTRANSACTIONS"
> & {
  GETSTARTUPTRANSACTIONS_SUCCESS: {
    recentRegularTxs: NormalizedRegularTransaction[];
    recentStakeTxs: NormalizedStakeTransaction[];
    regularTransactions: NormalizedRegularTransaction[];
    stakeTransactions: NormalizedStakeTransaction[];
  };
  OLDERTICKETS_FOUND: { olderTickets: NormalizedStakeTransaction[] };
  /** the missing entries of the short lists, older than all that they hold */
  RECENTTRANSACTIONS_FILLED: {
    recentRegularTxs: NormalizedRegularTransaction[];
    recentStakeTxs: NormalizedStakeTransaction[];
  };
  NEW_TRANSACTIONS_RECEIVED: {
    unminedTransactions: NormalizedWalletTransaction[];
    recentRegularTransactions: NormalizedRegularTransaction[];
    recentStakeTransactions: NormalizedStakeTransaction[];
    regularTransactions: NormalizedRegularTransaction[];
    stakeTransactions: NormalizedStakeTransaction[];
  };
  /** transactions that changed without a new one: `gone` lists hashes, the others are replaced */
  TRANSACTIONS_REVISED: {
    gone: string[];
    regularTransactions: NormalizedRegularTransaction[];
    stakeTransactions: NormalizedStakeTransaction[];
  };
  GETTRANSACTIONS_ATTEMPT: Bare;
  GETTRANSACTIONS_FAILED: Failure;
  /** the page's records, and the list position to which it belongs */
  GETTRANSACTIONS_COMPLETE: {
    regularTransactions?: NormalizedRegularTransaction[];
    stakeTransactions?: NormalizedStakeTransaction[];
    getRegularTxsAux?: TxListAux;
    getStakeTxsAux?: TxListAux;
    noMoreLiveTickets?: boolean;
    startRequestHeight?: number;
  };
  GETTRANSACTIONS_CANCEL: { stakeTransactionsCancel: boolean };
  ACCOUNT_RENAMED: { oldName: string; newName: string };
  CHANGE_TRANSACTIONS_FILTER: { transactionsFilter: TransactionsFilter };
  CHANGE_TICKETS_FILTER: { ticketsFilter: TicketsFilter };
  ABANDONTRANSACTION_SUCCESS: { txHash: string };
  /** The tickets whose `feeStatus` changed. Those in the overview may be older than the loaded history. */
  GETVSPTICKETSTATUS_SUCCESS: {
    stakeTransactions: NormalizedStakeTransaction[];
    recentStakeTransactions: NormalizedStakeTransaction[];
  };
  DECODERAWTXS_SUCCESS: { decodedTx: unknown; hash: string };
  LISTUNSPENTOUTPUTS_ATTEMPT: Bare;
  LISTUNSPENTOUTPUTS_COMPLETE: { outputs: UnspentOutput[] };
  LISTUNSPENTOUTPUTS_FAILED: Failure;
};

export const transactions = slice(fields, {
  GETSTARTUPTRANSACTIONS_SUCCESS: (loaded, state) => ({
    recentRegularTransactions: loaded.recentRegularTxs,
    recentStakeTransactions: loaded.recentStakeTxs,
    regularTransactions: emptied(state.regularTransactions).with(loaded.regularTransactions),
    stakeTransactions: emptied(state.stakeTransactions).with(loaded.stakeTransactions),
    olderTickets: emptied(state.olderTickets),
    unminedTransactions: [...loaded.regularTransactions, ...loaded.stakeTransactions].filter(
      ({ isPending }) => isPending,
    ),
    getRegularTxsAux: startOfList(),
    ...startOfTickets(),
  }),
  OLDERTICKETS_FOUND: ({ olderTickets }, state) => ({
    olderTickets: state.olderTickets.with(olderTickets.filter(({ txHash }) => !state.stakeTransactions.has(txHash))),
  }),
  RECENTTRANSACTIONS_FILLED: ({ recentRegularTxs, recentStakeTxs }, state) => ({
    recentRegularTransactions: [...state.recentRegularTransactions, ...recentRegularTxs],
    recentStakeTransactions: [...state.recentStakeTransactions, ...recentStakeTxs],
  }),
  NEW_TRANSACTIONS_RECEIVED: (received, state) => ({
    unminedTransactions: received.unminedTransactions,
    recentRegularTransactions: received.recentRegularTransactions,
    recentStakeTransactions: received.recentStakeTransactions,
    regularTransactions: state.regularTransactions.with(received.regularTransactions),
    ...withTickets(state, received.stakeTransactions),
  }),
  TRANSACTIONS_REVISED: ({ gone, regularTransactions, stakeTransactions }, state) =>
    withChanges(state, [...regularTransactions, ...stakeTransactions], gone),
  GETTRANSACTIONS_ATTEMPT: { getTransactionsRequestAttempt: true },
  GETTRANSACTIONS_FAILED: ({ error }) => ({
    getTransactionsRequestAttempt: false,
    getTransactionsRequestError: errorText(error),
  }),
  GETTRANSACTIONS_COMPLETE: (page, state) => ({
    regularTransactions: state.regularTransactions.with(page.regularTransactions ?? []),
    stakeTransactions: state.stakeTransactions.with(page.stakeTransactions ?? []),
    olderTickets: state.olderTickets.without((page.stakeTransactions ?? []).map(({ txHash }) => txHash)),
    getRegularTxsAux: page.getRegularTxsAux ?? state.getRegularTxsAux,
    getStakeTxsAux: page.getStakeTxsAux ?? state.getStakeTxsAux,
    noMoreLiveTickets: page.noMoreLiveTickets ?? state.noMoreLiveTickets,
    startRequestHeight: page.startRequestHeight || state.startRequestHeight,
    getTransactionsRequestAttempt: false,
    getTransactionsRequestError: undefined,
  }),
  GETTRANSACTIONS_CANCEL: ({ stakeTransactionsCancel }) => ({
    stakeTransactionsCancel,
    getTransactionsRequestAttempt: false,
  }),
  ACCOUNT_RENAMED: (names, state) => withChanges(state, loadedRecords(state).map(renaming(names))),
  CHANGE_TRANSACTIONS_FILTER: ({ transactionsFilter }, state) => ({
    transactionsFilter,
    ...(transactionsFilter.listDirection !== state.transactionsFilter.listDirection && {
      regularTransactions: TransactionIndex.empty<NormalizedRegularTransaction>(transactionsFilter.listDirection),
      getRegularTxsAux: startOfList(),
    }),
  }),
  CHANGE_TICKETS_FILTER: ({ ticketsFilter }, state) => ({
    ticketsFilter,
    ...(ticketsFilter.listDirection !== state.ticketsFilter.listDirection && {
      stakeTransactions: TransactionIndex.empty<NormalizedStakeTransaction>(ticketsFilter.listDirection),
      olderTickets: state.olderTickets.with(
        Array.from(state.stakeTransactions).filter(({ status }) => UNSPENT_TICKETS.includes(status)),
      ),
      ...startOfTickets(),
    }),
  }),
  ABANDONTRANSACTION_SUCCESS: ({ txHash }, state) => withChanges(state, [], [txHash]),
  GETVSPTICKETSTATUS_SUCCESS: ({ stakeTransactions, recentStakeTransactions }, state) =>
    withChanges(state, [...recentStakeTransactions, ...stakeTransactions]),
} satisfies Rules<TransactionsState, TransactionsPayloads>);
