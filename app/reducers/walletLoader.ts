/** The wallet that is opening or open: its loader, its own settings, and its synchronisation. */

import type { SelectedWallet, WalletRpcSettings } from "#app/constants/channels.ts";
import type { Network } from "#app/constants/quelmont.ts";
import type { ClientKey, StreamedResponse, SyncNotification } from "#app/constants/records.ts";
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
} from "./core/slice.ts";

/**
 * `rpcRetryAttempts` and the figures about headers and filters outlive a single step of the
 * synchronisation. Whether a step is running is told by its `…Attempt` flag, not by the presence
 * of such a figure.
 */
const fields = {
  application: {
    /** chosen on the start screens, before the wallet opens */
    selectedWallet: none<SelectedWallet>(),
  },
  wallet: {
    loader: none<ClientKey>(),
    getLoaderRequestAttempt: false,
    getLoaderError: none<string>(),
    seedService: none<ClientKey>(),
    isWatchingOnly: false,
    /** the wallet's accounts still have to be discovered, which needs the private passphrase */
    needsPassPhrase: false,
    discoverAccountsComplete: false,

    privacyEnabled: false,
    allowSendFromUnmixed: false,
    mixedAccount: none<number | null>(),
    changeAccount: none<number | null>(),
    mixedAccountBranch: none<number | null>(),
    /** undefined until the wallet's settings are read */
    dexEnabled: none<boolean>(),
    dexReady: false,
    dexAccount: none<string | null>(),
    /** empty for a wallet without the exchange */
    dexRpcSettings: none<Partial<WalletRpcSettings>>(),
    /** another program uses the port through which the exchange reaches the wallet */
    dexLacksPort: false,
    /** the user has confirmed the backup of the exchange's seed */
    confirmDexSeed: false,
    showStakingWarning: true,

    syncAttemptRequest: false,
    syncCall: none<StreamedResponse<SyncNotification>>(),
    synced: false,
    rpcRetryAttempts: 0,
    peerCount: 0,
    syncFetchMissingCfiltersAttempt: false,
    syncFetchMissingCfiltersStart: none<number>(),
    syncFetchMissingCfiltersEnd: none<number>(),
    syncFetchHeadersAttempt: false,
    syncFetchTimeStart: none<Date>(),
    syncFirstFetchedHeaderTime: none<Date>(),
    syncLastFetchedHeaderTime: none<Date>(),
    syncFetchHeadersCount: none<number>(),
    syncFetchHeadersComplete: false,
    syncDiscoverAddressesAttempt: false,
    syncRescanAttempt: false,
  },
};

/**
 * Follows from `fields`, so undefined is part of the type wherever a value is missing until an
 * action brings it.
 */
export type WalletLoaderState = StateOf<typeof fields>;

/** A wallet's own settings, read when it starts. */
export type WalletLoaderSettings = {
  /**
   * Some names differ from those in the state: `enablePrivacy` becomes `privacyEnabled`,
   * `rpcCreds` becomes `dexRpcSettings`, and `lacksRpc` becomes `dexLacksPort`.
   * `WALLET_LOADER_SETTINGS` translates them.
   */
  discoverAccountsComplete: boolean;
  /**
   * Absent counts as false.
   */
  needsPassPhrase?: boolean;
  enablePrivacy: boolean;
  sendFromUnmixed: boolean;
  mixedAccount?: number | null;
  changeAccount?: number | null;
  mixedAccountBranch?: number | null;
  enableDex: boolean;
  dexReady: boolean;
  dexAccount?: string | null;
  rpcCreds: Partial<WalletRpcSettings>;
  lacksRpc: boolean;
  confirmDexSeed: boolean;
};

/**
 * This map also names actions without a rule in this reducer, such as `CREATEWALLET_GOBACK`.
 * Declaring a payload here doesn't yet change any state.
 */
export type WalletLoaderPayloads = Requests<
  | "CLOSEWALLET"
  | "CREATEWALLET"
  | "CREATEWATCHONLYWALLET"
  | "DECODESEED"
  | "GENERATESEED"
  | "GETSTARTUPWALLETINFO"
  | "GETWALLETSEEDSVC"
  | "OPENWALLET"
  | "VALIDATEMASTERPUBKEY"
  | "WALLETREMOVED"
> &
  Requests<"LOADER", { loader: ClientKey }> & {
    GETWALLETSEEDSVC_ATTEMPT: Bare;
    GETWALLETSEEDSVC_SUCCESS: { seedService: ClientKey };
    WALLET_SELECTED: { selectedWallet?: SelectedWallet };
    /**
     * This reducer reads only `isWatchingOnly`.
     */
    WALLETCREATED: { isWatchingOnly?: boolean; createNewWallet?: boolean; isTrezor?: boolean; isLedger?: boolean };
    OPENWALLET_SUCCESS: { isWatchingOnly?: boolean };
    WALLET_LOADER_SETTINGS: WalletLoaderSettings;
    UPDATEDISCOVERACCOUNTS: { complete: boolean };
    SYNC_ATTEMPT: Bare;
    SYNC_FAILED: Failure;
    SYNC_LOST: Failure;
    SYNC_UPDATE: { syncCall: StreamedResponse<SyncNotification> };
    SYNC_CANCEL: Bare;
    SYNC_SYNCED: Bare;
    SYNC_UNSYNCED: Bare;
    /**
     * The new total, not a step to add.
     */
    STARTRPC_RETRY: { rpcRetryAttempts: number };
    SYNC_PEER_CONNECTED: { peerCount: number };
    SYNC_PEER_DISCONNECTED: { peerCount: number };
    SYNC_FETCHED_MISSING_CFILTERS_STARTED: Bare;
    SYNC_FETCHED_MISSING_CFILTERS_PROGRESS: { cFiltersStart: number; cFiltersEnd: number };
    SYNC_FETCHED_MISSING_CFILTERS_FINISHED: Bare;
    SYNC_FETCHED_HEADERS_STARTED: { fetchTimeStart: Date };
    SYNC_FETCHED_HEADERS_PROGRESS: { fetchHeadersCount: number; lastFetchedHeaderTime: Date };
    SYNC_FETCHED_HEADERS_FINISHED: Bare;
    SYNC_DISCOVER_ADDRESSES_STARTED: Bare;
    SYNC_DISCOVER_ADDRESSES_FINISHED: Bare;
    SYNC_RESCAN_STARTED: Bare;
    SYNC_RESCAN_FINISHED: Bare;
    CREATEMIXERACCOUNTS_SUCCESS: { mixedAccount: number; changeAccount: number; mixedAccountBranch: number };
    TOGGLE_ALLOW_SEND_FROM_UNMIXED: { allow: boolean };
    CREATEDEXACCOUNT_SUCCESS: { dexAccount: string };
    SELECT_DEXACCOUNT_SUCCESS: { dexAccount: string };
    DEX_CONFIRM_SEED_SUCCESS: Bare;
    RESET_DEXACCOUNT: Bare;
    DEX_READY: Bare;
    SET_SHOW_STAKING_WARNING: { showStakingWarning: boolean };
    CREATEWALLET_ATTEMPT: { existing?: boolean };
    CREATEWALLET_GOBACK: Bare;
    CREATE_WALLET_ATTEMPT: Bare;
    CREATE_WALLET_ERROR: Failure;
    OPENWALLET_INPUT: Failure;
    OPENWALLET_FAILED_INPUT: Failure;
    STOP_UNFINISHED_WALLET_FAILED: Failure;
    WALLETREADY: { network?: Network };
    WALLETREMOVED: Bare;
    /** a wallet starts to open: all fields of the previous one are reset */
    SESSION_OPENED: Bare;
    /**
     * the open wallet starts to close: its commands, timers and streams end here, its state is reset at `CLOSEWALLET_…`
     */
    SESSION_ENDED: Bare;
  };

/** Without a stream no step is running. A failed one would otherwise still be shown while the passphrase is asked again. */
const NO_SYNC = {
  syncAttemptRequest: false,
  synced: false,
  syncCall: undefined,
  syncFetchMissingCfiltersAttempt: false,
  syncFetchHeadersAttempt: false,
  syncDiscoverAddressesAttempt: false,
  syncRescanAttempt: false,
  syncLastFetchedHeaderTime: undefined,
};

/**
 * A synchronisation runs from `SYNC_ATTEMPT` through `SYNC_UPDATE`, which brings the stream, and
 * the steps that it reports, to `SYNC_SYNCED`. Failure and cancellation leave this path through
 * `NO_SYNC`, which clears the stream and all step flags together. `LOADER_FAILED` must stay below
 * the spread of its family, because the later row wins.
 */
export const walletLoader = slice(fields, {
  ...request("LOADER", "getLoaderRequestAttempt", { error: "getLoaderError", answer: "loader" }),
  // Adds to the general failure row that the loader is removed, so no later call uses a key from
  // before the failure. As it replaces that row, it has to end the attempt and store the error
  // itself.
  LOADER_FAILED: ({ error }) => ({
    getLoaderRequestAttempt: false,
    getLoaderError: errorText(error),
    loader: undefined,
  }),
  GETWALLETSEEDSVC_ATTEMPT: { seedService: undefined },
  // The attempt has cleared the previous service, so between the two actions there is none.
  GETWALLETSEEDSVC_SUCCESS: ({ seedService }) => ({ seedService }),
  WALLET_SELECTED: ({ selectedWallet }) => ({ selectedWallet }),
  // The default turns an absent flag into false, so a true left by an earlier action doesn't stay.
  WALLETCREATED: ({ isWatchingOnly = false }) => ({ isWatchingOnly }),
  // Opening also clears `needsPassPhrase`, which `WALLET_LOADER_SETTINGS` sets too, and the later
  // action wins. Settings that ask for the passphrase therefore have to arrive after this action,
  // or the request is lost.
  OPENWALLET_SUCCESS: ({ isWatchingOnly = false }) => ({
    isWatchingOnly,
    needsPassPhrase: false,
    syncRescanAttempt: false,
  }),
  // The fields are copied one by one because the names differ; spreading the action would put
  // names into the state that nobody reads. All values are replaced, so an absent `mixedAccount`
  // or `dexAccount` clears the earlier one.
  WALLET_LOADER_SETTINGS: (settings) => ({
    discoverAccountsComplete: settings.discoverAccountsComplete,
    needsPassPhrase: settings.needsPassPhrase ?? false,
    privacyEnabled: settings.enablePrivacy,
    allowSendFromUnmixed: settings.sendFromUnmixed,
    mixedAccount: settings.mixedAccount,
    changeAccount: settings.changeAccount,
    mixedAccountBranch: settings.mixedAccountBranch,
    dexEnabled: settings.enableDex,
    dexReady: settings.dexReady,
    dexAccount: settings.dexAccount,
    dexRpcSettings: settings.rpcCreds,
    dexLacksPort: settings.lacksRpc,
    confirmDexSeed: settings.confirmDexSeed,
  }),
  // Can also set the field back to false, when the accounts have to be discovered again.
  UPDATEDISCOVERACCOUNTS: ({ complete }) => ({ discoverAccountsComplete: complete }),

  SYNC_ATTEMPT: { syncAttemptRequest: true, synced: false },
  SYNC_FAILED: NO_SYNC,
  // Only stores the stream. `syncAttemptRequest` stays true until the wallet is synced or the
  // attempt ends.
  SYNC_UPDATE: ({ syncCall }) => ({ syncCall }),
  SYNC_CANCEL: NO_SYNC,
  // every success resets the number of retries
  SYNC_SYNCED: { syncAttemptRequest: false, synced: true, rpcRetryAttempts: 0 },
  SYNC_UNSYNCED: { synced: false },
  // The number comes from the action and is not counted here. `NO_SYNC` doesn't name it, so it
  // survives a failed or cancelled synchronisation, and retries can add up until one succeeds.
  STARTRPC_RETRY: ({ rpcRetryAttempts }) => ({ rpcRetryAttempts }),
  // The action brings the total number of peers, so nothing is added here, and a repeated action
  // does no harm.
  SYNC_PEER_CONNECTED: ({ peerCount }) => ({ peerCount }),
  // The total after the loss, stored in the same way as for a new peer.
  SYNC_PEER_DISCONNECTED: ({ peerCount }) => ({ peerCount }),
  SYNC_FETCHED_MISSING_CFILTERS_STARTED: { syncFetchMissingCfiltersAttempt: true },
  // The range replaces the previous one and remains after the step has finished, so look at
  // `syncFetchMissingCfiltersAttempt` before showing it.
  SYNC_FETCHED_MISSING_CFILTERS_PROGRESS: ({ cFiltersStart, cFiltersEnd }) => ({
    syncFetchMissingCfiltersStart: cFiltersStart,
    syncFetchMissingCfiltersEnd: cFiltersEnd,
  }),
  SYNC_FETCHED_MISSING_CFILTERS_FINISHED: { syncFetchMissingCfiltersAttempt: false },
  // The first header time must be cleared here, because the progress row keeps any value it finds.
  // Without this, a second run would measure its progress from the start of the first.
  SYNC_FETCHED_HEADERS_STARTED: ({ fetchTimeStart }) => ({
    syncFetchTimeStart: fetchTimeStart,
    syncFetchHeadersAttempt: true,
    syncFirstFetchedHeaderTime: undefined,
  }),
  // The first report sets both times, and later ones move only the last. With reports for 10:00
  // and then 10:30, the first time stays 10:00 and the last becomes 10:30, which gives the span
  // covered so far. The count is stored as reported and not added up.
  SYNC_FETCHED_HEADERS_PROGRESS: ({ fetchHeadersCount, lastFetchedHeaderTime }, { syncFirstFetchedHeaderTime }) => ({
    syncFetchHeadersCount: fetchHeadersCount,
    syncLastFetchedHeaderTime: lastFetchedHeaderTime,
    syncFirstFetchedHeaderTime: syncFirstFetchedHeaderTime ?? lastFetchedHeaderTime,
  }),
  SYNC_FETCHED_HEADERS_FINISHED: { syncFetchHeadersAttempt: false, syncFetchHeadersComplete: true },
  SYNC_DISCOVER_ADDRESSES_STARTED: { syncDiscoverAddressesAttempt: true },
  SYNC_DISCOVER_ADDRESSES_FINISHED: { syncDiscoverAddressesAttempt: false },
  SYNC_RESCAN_STARTED: { syncRescanAttempt: true },
  SYNC_RESCAN_FINISHED: { syncRescanAttempt: false },

  // Writes the same three fields that the settings fill at the start, so new mixer accounts take
  // effect without reading the settings again.
  CREATEMIXERACCOUNTS_SUCCESS: ({ mixedAccount, changeAccount, mixedAccountBranch }) => ({
    mixedAccount,
    changeAccount,
    mixedAccountBranch,
  }),
  TOGGLE_ALLOW_SEND_FROM_UNMIXED: ({ allow }) => ({ allowSendFromUnmixed: allow }),
  // Creating and selecting an account end in the same field, so readers needn't know which of the
  // two happened. `RESET_DEXACCOUNT` clears it.
  CREATEDEXACCOUNT_SUCCESS: ({ dexAccount }) => ({ dexAccount }),
  SELECT_DEXACCOUNT_SUCCESS: ({ dexAccount }) => ({ dexAccount }),
  DEX_CONFIRM_SEED_SUCCESS: { confirmDexSeed: true },
  RESET_DEXACCOUNT: { dexAccount: undefined },
  DEX_READY: { dexReady: true },
  // The warning starts as true for each wallet, so a false set here lasts only until the wallet's
  // fields are reset.
  SET_SHOW_STAKING_WARNING: ({ showStakingWarning }) => ({ showStakingWarning }),
} satisfies Rules<WalletLoaderState, WalletLoaderPayloads>);
