/** What the page knows of the open wallet through its daemon: balances, transactions, votes, mixing and messages. */

import type {
  AccountBalance,
  Accounts,
  Agendas,
  ClientKey,
  CreditRecord,
  DebitRecord,
  StakeInfo,
  StreamedResponse,
  TicketPrice,
  TicketStatus,
  TransactionDirection,
  TransactionRecord,
  TransactionTypeName,
  TreasuryPolicy,
  TSpendPolicy,
  VoteChoice,
} from "#app/constants/records.ts";
import { errorText } from "#app/helpers/errors.ts";
import {
  type Bare,
  type Failure,
  none,
  type Requests,
  type Rules,
  request,
  type StateOf,
  slice,
} from "#app/store/slice.ts";
import {
  type IndexedTransaction,
  type ListDirection,
  newestFirst,
  TransactionIndex,
} from "#app/store/TransactionIndex.ts";

type TransactionLine = { accountName: string; amount: number; index: number };

type NormalizedTransaction = {
  txHash: string;
  height: number;
  txType: TransactionTypeName;
  rawTx: string;
  credits: CreditRecord[];
  debits: DebitRecord[];
  /** display form, null outside a block */
  blockHash: string | null;
  txUrl: string;
  txBlockUrl: string;
  isPending: boolean;
  txInputs: TransactionLine[];
  txOutputs: (TransactionLine & { address: string })[];
};

/** A transaction that is no ticket, vote or revocation, as the page shows it. */
export type NormalizedRegularTransaction = NormalizedTransaction & {
  isStake?: undefined;
  timestamp: number;
  creditAddresses: string[];
  txFee: number;
  txNumericType: number;
  /** `isChange` is unknown for a transaction of many outputs */
  outputs: { address: string; value: number; isChange?: boolean }[];
  mixedTx: boolean;
  selfTx: boolean;
  txDirection: TransactionDirection;
  txAmount: number;
  txAccountName?: string;
  txAccountNameCredited?: string;
  txAccountNameDebited?: string;
};

/** The state of a ticket's fee at its VSP: started, paid, errored, confirmed. */
export type VSPFeeStatus = 0 | 1 | 2 | 3;

/** A ticket together with its vote or revocation, as the page shows it. */
export type NormalizedStakeTransaction = NormalizedTransaction & {
  isStake: true;
  /** the daemon's type code */
  type: number;
  status: TicketStatus;
  feeStatus?: VSPFeeStatus;
  ticketHash: string;
  ticketTx: Omit<TransactionRecord, "blockHash"> & { blockHash: string | null; txUrl: string; vspHost?: string };
  spenderTx: (Omit<TransactionRecord, "blockHash"> & { blockHash: string | null }) | null;
  spenderHash: string | null;
  ticketPrice: number;
  ticketChange: number;
  ticketInvestment: number;
  ticketTxFee: number;
  accountName: string;
  enterTimestamp: number;
  leaveTimestamp: number | null;
  ticketReturnAmount?: number;
  ticketReward?: number;
  ticketStakeRewards?: number;
  spenderTxFee: number;
  voteScript?: unknown;
};

export type NormalizedWalletTransaction = NormalizedRegularTransaction | NormalizedStakeTransaction;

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

/** How far a list has been read in its direction. */
export type TxListAux = {
  noMoreTransactions: boolean;
  lastTransaction: Pick<IndexedTransaction, "txHash" | "height"> | null;
};

/** By block height, the accounts whose balances change there. */
export type MaturingBlockHeights = Readonly<Record<number, readonly number[]>>;

/** One of the block explorer's agendas. */
export type ExplorerAgenda = { name: string; status: string; activated?: unknown; [field: string]: unknown };

export type NetworkResponse = { activeNetwork: number; networkStr: string };

const START_OF_LIST: TxListAux = { noMoreTransactions: false, lastTransaction: null };

const fields = {
  application: {
    /** where the wallet daemon listens */
    address: "127.0.0.1",
    /** how the daemon names the two networks */
    testnet: 2979310197,
    mainnet: 3652452601,
    currentBlockHeight: 0,
    allAgendas: [] as ExplorerAgenda[],
    treasuryBalance: none<number>(),
  },
  wallet: {
    port: "9121",
    walletService: none<ClientKey>(),
    ticketBuyerService: none<ClientKey>(),
    votingService: none<ClientKey>(),
    agendaService: none<ClientKey>(),
    decodeMessageService: none<ClientKey>(),
    messageVerificationService: none<ClientKey>(),
    accountMixerService: none<ClientKey>(),
    /** the steps that follow the wallet's synchronisation run */
    startWalletServiceAttempt: false,

    /** of the newest block seen since the wallet opened */
    recentBlockTimestamp: none<number>(),
    getNetworkResponse: none<NetworkResponse>(),
    getNetworkError: none<string>(),
    peersCount: none<number>(),
    maturingBlockHeights: {} as MaturingBlockHeights,

    balances: [] as AccountBalance[],
    getAccountsResponse: none<Accounts>(),
    mixedAccountSpendableBalance: none<number>(),
    changeAccountSpendableBalance: none<number>(),

    getStakeInfoResponse: none<StakeInfo>(),
    getTicketPriceResponse: none<TicketPrice>(),
    getAgendasResponse: none<Agendas>(),
    getVoteChoicesResponse: none<VoteChoice[]>(),
    setVoteChoicesRequestAttempt: false,
    getTreasuryPoliciesResponse: none<TreasuryPolicy[]>(),
    setTreasuryPolicyRequestAttempt: false,
    getTSpendPoliciesResponse: none<TSpendPolicy[]>(),
    setTSpendPolicyRequestAttempt: false,

    regularTransactions: TransactionIndex.empty<NormalizedRegularTransaction>(),
    stakeTransactions: TransactionIndex.empty<NormalizedStakeTransaction>(),
    /** the overview's short lists, newest first */
    recentRegularTransactions: [] as NormalizedRegularTransaction[],
    recentStakeTransactions: [] as NormalizedStakeTransaction[],
    unminedTransactions: [] as NormalizedWalletTransaction[],
    getRegularTxsAux: START_OF_LIST,
    getStakeTxsAux: START_OF_LIST,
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
    startRequestHeight: none<number>(),
    noMoreLiveTickets: none<boolean>(),
    decodedTransactions: {} as Readonly<Record<string, unknown>>,

    accountMixerRunning: false,
    mixerStreamer: none<StreamedResponse<unknown>>(),
    /** an error, or the text to show */
    mixerStreamerError: none<unknown>(),
    isMixerDisabled: false,
    createMixerAccountAttempt: false,

    getSignMessageRequestAttempt: false,
    getSignMessageError: none<string>(),
    getSignMessageSignature: none<string>(),
    getVerifyMessageRequestAttempt: false,
    getVerifyMessageError: none<string>(),
    getVerifyMessageResponse: none<{ valid: boolean }>(),
  },
};

export type GrpcState = StateOf<typeof fields>;

/** Lists of transactions carry only what is new or changed: the slice adds them to its own. */
export type GrpcPayloads = Requests<
  "STARTWALLETSERVICE" | "SETVOTECHOICES" | "SETTREASURY_POLICY" | "SETTSPEND_POLICY" | "CREATEMIXERACCOUNTS"
> &
  Requests<"GETNETWORK", { getNetworkResponse: NetworkResponse }> &
  Requests<"SIGNMESSAGE", { getSignMessageSignature: string }> &
  Requests<"VERIFYMESSAGE", { getVerifyMessageResponse: { valid: boolean } }> & {
    GETWALLETSERVICE_SUCCESS: { walletService: ClientKey };
    GETTICKETBUYERSERVICE_SUCCESS: { ticketBuyerService: ClientKey };
    GETVOTINGSERVICE_SUCCESS: { votingService: ClientKey };
    GETAGENDASERVICE_SUCCESS: { agendaService: ClientKey };
    GETDECODEMSGSERVICE_SUCCESS: { decodeMessageService: ClientKey };
    GETMESSAGEVERIFICATIONSERVICE_SUCCESS: { messageVerificationService: ClientKey };
    GETACCOUNTMIXERSERVICE_SUCCESS: { accountMixerService: ClientKey };

    GETBESTBLOCK_SUCCESS: { height: number };
    GETBALANCE_SUCCESS: { balances: AccountBalance[] };
    GETACCOUNTS_SUCCESS: { response: Accounts };
    MIXERACCOUNTS_SPENDABLE_BALANCE: {
      balances: { mixedAccountSpendableBalance?: number; changeAccountSpendableBalance?: number };
    };
    GETSTAKEINFO_SUCCESS: { getStakeInfoResponse: StakeInfo };
    GETTICKETPRICE_SUCCESS: { getTicketPriceResponse: TicketPrice };
    GETAGENDAS_SUCCESS: { agendas: Agendas };
    GETALLAGENDAS_SUCCESS: { allAgendas: ExplorerAgenda[] };
    GETVOTECHOICES_SUCCESS: { voteChoicesConfig: VoteChoice[] };
    GETTREASURY_POLICIES_SUCCESS: { treasuryPoliciesResponse: TreasuryPolicy[] };
    GETTSPEND_POLICIES_SUCCESS: { tspendPoliciesResponse: TSpendPolicy[] };
    GETTREASURY_BALANCE_SUCCESS: { treasuryBalance: number };
    RESET_TREASURY_BALANCE: Bare;

    WALLETREADY: { port: string };
    DAEMONSYNCED: { currentBlockHeight?: number };
    CLOSEDAEMON_SUCCESS: Bare;
    GETPEERINFO_SUCCESS: { peersCount: number };
    SIGNMESSAGE_CLEANSTORE: Bare;
    VERIFYMESSAGE_CLEANSTORE: Bare;

    NEWBLOCKCONNECTED: { currentBlockHeight: number; currentBlockTimestamp: number };
    MATURINGHEIGHTS_CHANGED: { maturingBlockHeights: MaturingBlockHeights };
    GETSTARTUPTRANSACTIONS_SUCCESS: {
      maturingBlockHeights: MaturingBlockHeights;
      recentRegularTxs: NormalizedRegularTransaction[];
      recentStakeTxs: NormalizedStakeTransaction[];
      regularTransactions: NormalizedRegularTransaction[];
      stakeTransactions: NormalizedStakeTransaction[];
    };
    /** what the short lists still lacked, older than all that they hold */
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
    /** what changed without a new transaction: `gone` by hash, the others in their new places */
    TRANSACTIONS_REVISED: {
      gone: string[];
      regularTransactions: NormalizedRegularTransaction[];
      stakeTransactions: NormalizedStakeTransaction[];
    };
    GETTRANSACTIONS_ATTEMPT: Bare;
    GETTRANSACTIONS_FAILED: Failure;
    /** the page's own records, and the position of the list that it belongs to */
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
    /** The tickets whose `feeStatus` changed. The recent ones may be older than all of the history that is loaded. */
    GETVSPTICKETSTATUS_SUCCESS: {
      stakeTransactions: NormalizedStakeTransaction[];
      recentStakeTransactions: NormalizedStakeTransaction[];
    };
    SETBALLOTDVOTECHOICE_FAILED: Failure;

    RUNACCOUNTMIXER_ATTEMPT: Bare;
    RUNACCOUNTMIXER_SUCCESS: { mixerStreamer: StreamedResponse<unknown> };
    RUNACCOUNTMIXER_FAILED: Failure;
    RUNACCOUNTMIXER_NOBALANCE: Failure;
    RUNACCOUNTMIXER_SUFFICIENTBALANCE: Bare;
    STOPMIXER_SUCCESS: Bare;
  };

const emptied = <T extends IndexedTransaction>({ direction }: TransactionIndex<T>) =>
  TransactionIndex.empty<T>(direction);

const above = (heights: MaturingBlockHeights, height: number): MaturingBlockHeights =>
  Object.fromEntries(Object.entries(heights).filter(([maturing]) => Number(maturing) > height));

/** `records` with those of `changed` in their places. */
const replaced = <T extends { txHash: string }>(records: T[], changed: readonly T[]): T[] => {
  const byHash = new Map(changed.map((record) => [record.txHash, record]));
  return records.some(({ txHash }) => byHash.has(txHash))
    ? records.map((record) => byHash.get(record.txHash) ?? record)
    : records;
};

const NAME_FIELDS = ["accountName", "txAccountName", "txAccountNameCredited", "txAccountNameDebited"];

/** Shows an account's new name in a transaction, also in its inputs and outputs. No two accounts have the same name. */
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

/** `next` with the records of `known` that did not change, so that only what shows the others is drawn again. */
const unchangedKept = (known: AccountBalance[], next: AccountBalance[]): AccountBalance[] => {
  const before = new Map(known.map((balance) => [balance.accountNumber, balance]));
  const kept = next.map((balance) => {
    const old = before.get(balance.accountNumber);
    const fields = Object.keys(balance) as (keyof AccountBalance)[];
    return old && fields.every((field) => old[field] === balance[field]) ? old : balance;
  });
  return kept.length === known.length && kept.every((balance, i) => balance === known[i]) ? known : kept;
};

export const grpc = slice(fields, {
  GETWALLETSERVICE_SUCCESS: ({ walletService }) => ({ walletService }),
  GETTICKETBUYERSERVICE_SUCCESS: ({ ticketBuyerService }) => ({ ticketBuyerService }),
  GETVOTINGSERVICE_SUCCESS: ({ votingService }) => ({ votingService }),
  GETAGENDASERVICE_SUCCESS: ({ agendaService }) => ({ agendaService }),
  GETDECODEMSGSERVICE_SUCCESS: ({ decodeMessageService }) => ({ decodeMessageService }),
  GETMESSAGEVERIFICATIONSERVICE_SUCCESS: ({ messageVerificationService }) => ({ messageVerificationService }),
  GETACCOUNTMIXERSERVICE_SUCCESS: ({ accountMixerService }) => ({ accountMixerService }),
  ...request("STARTWALLETSERVICE", "startWalletServiceAttempt"),
  WALLETREADY: ({ port }) => ({ port }),

  DAEMONSYNCED: ({ currentBlockHeight }, state) => ({
    currentBlockHeight: currentBlockHeight ?? state.currentBlockHeight,
  }),
  // the next node may follow another network
  CLOSEDAEMON_SUCCESS: { currentBlockHeight: 0, allAgendas: [], treasuryBalance: undefined },
  GETBESTBLOCK_SUCCESS: ({ height }) => ({ currentBlockHeight: height }),
  NEWBLOCKCONNECTED: ({ currentBlockHeight, currentBlockTimestamp }, { maturingBlockHeights }) => ({
    currentBlockHeight,
    recentBlockTimestamp: currentBlockTimestamp,
    maturingBlockHeights: above(maturingBlockHeights, currentBlockHeight),
  }),
  MATURINGHEIGHTS_CHANGED: ({ maturingBlockHeights }) => ({ maturingBlockHeights }),
  GETNETWORK_ATTEMPT: { getNetworkError: undefined },
  GETNETWORK_FAILED: ({ error }) => ({ getNetworkError: errorText(error) }),
  GETNETWORK_SUCCESS: ({ getNetworkResponse }) => ({ getNetworkResponse, getNetworkError: undefined }),
  GETPEERINFO_SUCCESS: ({ peersCount }) => ({ peersCount }),

  GETBALANCE_SUCCESS: ({ balances }, state) => ({ balances: unchangedKept(state.balances, balances) }),
  GETACCOUNTS_SUCCESS: ({ response }) => ({ getAccountsResponse: response }),
  MIXERACCOUNTS_SPENDABLE_BALANCE: ({ balances }) => ({
    mixedAccountSpendableBalance: balances.mixedAccountSpendableBalance,
    changeAccountSpendableBalance: balances.changeAccountSpendableBalance,
  }),

  GETSTAKEINFO_SUCCESS: ({ getStakeInfoResponse }) => ({ getStakeInfoResponse }),
  GETTICKETPRICE_SUCCESS: ({ getTicketPriceResponse }) => ({ getTicketPriceResponse }),
  GETAGENDAS_SUCCESS: ({ agendas }) => ({ getAgendasResponse: agendas }),
  GETALLAGENDAS_SUCCESS: ({ allAgendas }) => ({ allAgendas }),
  GETVOTECHOICES_SUCCESS: ({ voteChoicesConfig }) => ({ getVoteChoicesResponse: voteChoicesConfig }),
  ...request("SETVOTECHOICES", "setVoteChoicesRequestAttempt"),
  SETBALLOTDVOTECHOICE_FAILED: { setVoteChoicesRequestAttempt: false },
  GETTREASURY_POLICIES_SUCCESS: ({ treasuryPoliciesResponse }) => ({
    getTreasuryPoliciesResponse: treasuryPoliciesResponse,
  }),
  ...request("SETTREASURY_POLICY", "setTreasuryPolicyRequestAttempt"),
  GETTSPEND_POLICIES_SUCCESS: ({ tspendPoliciesResponse }) => ({ getTSpendPoliciesResponse: tspendPoliciesResponse }),
  ...request("SETTSPEND_POLICY", "setTSpendPolicyRequestAttempt"),
  GETTREASURY_BALANCE_SUCCESS: ({ treasuryBalance }) => ({ treasuryBalance }),
  RESET_TREASURY_BALANCE: { treasuryBalance: undefined },

  GETSTARTUPTRANSACTIONS_SUCCESS: (loaded, state) => ({
    maturingBlockHeights: loaded.maturingBlockHeights,
    recentRegularTransactions: loaded.recentRegularTxs,
    recentStakeTransactions: loaded.recentStakeTxs,
    regularTransactions: emptied(state.regularTransactions).with(loaded.regularTransactions),
    stakeTransactions: emptied(state.stakeTransactions).with(loaded.stakeTransactions),
    unminedTransactions: [...loaded.regularTransactions, ...loaded.stakeTransactions].filter(
      ({ isPending }) => isPending,
    ),
    getRegularTxsAux: START_OF_LIST,
    getStakeTxsAux: START_OF_LIST,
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
    stakeTransactions: state.stakeTransactions.with(received.stakeTransactions),
  }),
  TRANSACTIONS_REVISED: ({ gone, regularTransactions, stakeTransactions }, state) => {
    const isGone = new Set(gone);
    const stays = ({ txHash }: IndexedTransaction) => !isGone.has(txHash);
    const moved = [...regularTransactions, ...stakeTransactions];
    const isMoved = new Set(moved.map(({ txHash }) => txHash));
    const stillUnmined = state.unminedTransactions.filter((record) => stays(record) && !isMoved.has(record.txHash));
    return {
      regularTransactions: state.regularTransactions.without(gone).with(regularTransactions),
      stakeTransactions: state.stakeTransactions.without(gone).with(stakeTransactions),
      recentRegularTransactions: newestFirst(
        replaced(state.recentRegularTransactions.filter(stays), regularTransactions),
      ),
      recentStakeTransactions: newestFirst(replaced(state.recentStakeTransactions.filter(stays), stakeTransactions)),
      unminedTransactions: [...moved.filter(({ isPending }) => isPending), ...stillUnmined],
    };
  },
  GETTRANSACTIONS_ATTEMPT: { getTransactionsRequestAttempt: true },
  GETTRANSACTIONS_FAILED: ({ error }) => ({
    getTransactionsRequestAttempt: false,
    getTransactionsRequestError: errorText(error),
  }),
  GETTRANSACTIONS_COMPLETE: (page, state) => ({
    regularTransactions: state.regularTransactions.with(page.regularTransactions ?? []),
    stakeTransactions: state.stakeTransactions.with(page.stakeTransactions ?? []),
    getRegularTxsAux: page.getRegularTxsAux ?? state.getRegularTxsAux,
    getStakeTxsAux: page.getStakeTxsAux ?? state.getStakeTxsAux,
    noMoreLiveTickets: page.noMoreLiveTickets,
    startRequestHeight: page.startRequestHeight || state.startRequestHeight,
    getTransactionsRequestAttempt: false,
    getTransactionsRequestError: undefined,
  }),
  GETTRANSACTIONS_CANCEL: ({ stakeTransactionsCancel }) => ({
    stakeTransactionsCancel,
    getTransactionsRequestAttempt: false,
  }),
  ACCOUNT_RENAMED: (names, state) => {
    const renamed = renaming(names);
    return {
      regularTransactions: state.regularTransactions.with(Array.from(state.regularTransactions, renamed)),
      stakeTransactions: state.stakeTransactions.with(Array.from(state.stakeTransactions, renamed)),
      recentRegularTransactions: state.recentRegularTransactions.map(renamed),
      recentStakeTransactions: state.recentStakeTransactions.map(renamed),
      unminedTransactions: state.unminedTransactions.map(renamed),
    };
  },
  CHANGE_TRANSACTIONS_FILTER: ({ transactionsFilter }, state) => ({
    transactionsFilter,
    ...(transactionsFilter.listDirection !== state.transactionsFilter.listDirection && {
      regularTransactions: TransactionIndex.empty<NormalizedRegularTransaction>(transactionsFilter.listDirection),
      getRegularTxsAux: START_OF_LIST,
    }),
  }),
  CHANGE_TICKETS_FILTER: ({ ticketsFilter }, state) => ({
    ticketsFilter,
    ...(ticketsFilter.listDirection !== state.ticketsFilter.listDirection && {
      stakeTransactions: TransactionIndex.empty<NormalizedStakeTransaction>(ticketsFilter.listDirection),
      getStakeTxsAux: START_OF_LIST,
    }),
  }),
  ABANDONTRANSACTION_SUCCESS: ({ txHash }, state) => ({
    regularTransactions: state.regularTransactions.without([txHash]),
    stakeTransactions: state.stakeTransactions.without([txHash]),
    recentRegularTransactions: state.recentRegularTransactions.filter((record) => record.txHash !== txHash),
    recentStakeTransactions: state.recentStakeTransactions.filter((record) => record.txHash !== txHash),
    unminedTransactions: state.unminedTransactions.filter((record) => record.txHash !== txHash),
  }),
  GETVSPTICKETSTATUS_SUCCESS: ({ stakeTransactions, recentStakeTransactions }, state) => ({
    stakeTransactions: state.stakeTransactions.with(stakeTransactions),
    recentStakeTransactions: replaced(state.recentStakeTransactions, recentStakeTransactions),
  }),

  RUNACCOUNTMIXER_ATTEMPT: { mixerStreamerError: undefined },
  RUNACCOUNTMIXER_SUCCESS: ({ mixerStreamer }) => ({
    accountMixerRunning: true,
    mixerStreamer,
    mixerStreamerError: undefined,
  }),
  RUNACCOUNTMIXER_FAILED: ({ error }) => ({ accountMixerRunning: false, mixerStreamerError: error }),
  RUNACCOUNTMIXER_NOBALANCE: ({ error }) => ({ mixerStreamerError: error, isMixerDisabled: true }),
  RUNACCOUNTMIXER_SUFFICIENTBALANCE: { mixerStreamerError: undefined, isMixerDisabled: false },
  STOPMIXER_SUCCESS: { accountMixerRunning: false, mixerStreamer: undefined },
  ...request("CREATEMIXERACCOUNTS", "createMixerAccountAttempt"),

  ...request("SIGNMESSAGE", "getSignMessageRequestAttempt", {
    error: "getSignMessageError",
    answer: "getSignMessageSignature",
  }),
  SIGNMESSAGE_FAILED: ({ error }) => ({
    getSignMessageError: errorText(error),
    getSignMessageSignature: undefined,
    getSignMessageRequestAttempt: false,
  }),
  SIGNMESSAGE_CLEANSTORE: {
    getSignMessageError: undefined,
    getSignMessageSignature: undefined,
    getSignMessageRequestAttempt: false,
  },
  ...request("VERIFYMESSAGE", "getVerifyMessageRequestAttempt", {
    error: "getVerifyMessageError",
    answer: "getVerifyMessageResponse",
  }),
  VERIFYMESSAGE_CLEANSTORE: {
    getVerifyMessageError: undefined,
    getVerifyMessageResponse: undefined,
    getVerifyMessageRequestAttempt: false,
  },
} satisfies Rules<GrpcState, GrpcPayloads>);
