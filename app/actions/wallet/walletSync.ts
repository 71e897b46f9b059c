/**
 * Synchronises the open wallet with the chain, through the full node or in SPV mode, and keeps it synchronised.
 *
 * The daemon's stream stays open as long as the wallet. The command that opened it resolves when the wallet has
 * synchronised for the first time and its services run; later notifications still update the store. Everything here
 * belongs to the wallet's session, the passphrase included, and is dropped when the wallet closes.
 */
import { wallet } from "#app/bridge.ts";
import { type DaemonRpcCredentials, DISCOVER_ACCOUNTS } from "#app/constants/config.ts";
import type { StreamedResponse, SyncNotification } from "#app/constants/records.ts";
import { errorText, hasReason } from "#app/helpers/errors.ts";
import { isTestNet, requireLoader } from "#app/selectors/index.ts";
import { type Action, type Command, type State, type Step, WalletClosed } from "#app/store/index.ts";
import { runInBackground } from "../core/backgroundWork.ts";
import { getBestBlockHeightAttempt } from "../core/bestBlock.ts";
import { walletConfigOf } from "../core/walletConnection.ts";
import { OPENWALLET_INPUTPRIVPASS } from "./walletOpening.ts";
import { startWalletServices } from "./walletServices.ts";

const MAX_RPC_RETRIES = 5;
const RETRY_DELAY = 5000;
/** The number of consecutive interruptions of a synchronised wallet's stream after which the user is told. */
const LOSSES_UNTIL_NOTICE = 5;
/** The delay before reopening: the full node needs a moment to close its side of the old stream. */
const RPC_OPEN_DELAY = 500;

const SYNCED = 0;
const DISCOVER_ADDRESSES_FINISHED = 11;
const RESCAN_STARTED = 12;

/** The action for each of the daemon's notifications. */
const announcements: Record<number, (notification: SyncNotification) => Action> = {
  1: () => ({ type: "SYNC_UNSYNCED" }),
  2: ({ peerInformation }) => ({ type: "SYNC_PEER_CONNECTED", peerCount: peerInformation?.peerCount ?? 0 }),
  3: ({ peerInformation }) => ({ type: "SYNC_PEER_DISCONNECTED", peerCount: peerInformation?.peerCount ?? 0 }),
  4: () => ({ type: "SYNC_FETCHED_MISSING_CFILTERS_STARTED" }),
  5: ({ fetchMissingCfilters }) => ({
    type: "SYNC_FETCHED_MISSING_CFILTERS_PROGRESS",
    cFiltersStart: fetchMissingCfilters?.fetchedCfiltersStartHeight ?? 0,
    cFiltersEnd: fetchMissingCfilters?.fetchedCfiltersEndHeight ?? 0,
  }),
  6: () => ({ type: "SYNC_FETCHED_MISSING_CFILTERS_FINISHED" }),
  7: () => ({ type: "SYNC_FETCHED_HEADERS_STARTED", fetchTimeStart: new Date() }),
  8: ({ fetchHeaders }) => ({
    type: "SYNC_FETCHED_HEADERS_PROGRESS",
    fetchHeadersCount: fetchHeaders?.fetchedHeadersCount ?? 0,
    lastFetchedHeaderTime: new Date((fetchHeaders?.lastHeaderTime ?? 0) * 1000),
  }),
  9: () => ({ type: "SYNC_FETCHED_HEADERS_FINISHED" }),
  10: () => ({ type: "SYNC_DISCOVER_ADDRESSES_STARTED" }),
  [DISCOVER_ADDRESSES_FINISHED]: () => ({ type: "SYNC_DISCOVER_ADDRESSES_FINISHED" }),
  [RESCAN_STARTED]: () => ({ type: "SYNC_RESCAN_STARTED" }),
  13: ({ rescanProgress }) => ({ type: "RESCAN_PROGRESS", rescanResponse: rescanProgress }),
  14: () => ({ type: "SYNC_RESCAN_FINISHED" }),
};

/** Dispatches one notification. Returns true when the wallet has synchronised and its services run. */
export const syncConsumer =
  (notification: SyncNotification): Command<true | undefined> =>
  async (dispatch, getState) => {
    const { notificationType } = notification;
    const { discoverAccountsComplete } = getState().walletLoader;
    if (notificationType === SYNCED) {
      await dispatch(getBestBlockHeightAttempt());
      await dispatch(startWalletServices());
      dispatch({ type: "SYNC_SYNCED" });
      return true;
    }
    const announcement = announcements[notificationType];
    if (announcement) dispatch(announcement(notification));
    if (notificationType === DISCOVER_ADDRESSES_FINISHED && !discoverAccountsComplete) {
      walletConfigOf(getState()).set(DISCOVER_ACCOUNTS, true);
      dispatch({ type: "UPDATEDISCOVERACCOUNTS", complete: true });
    }
    if (notificationType === RESCAN_STARTED) runInBackground(dispatch(getBestBlockHeightAttempt()));
    return undefined;
  };

/** The passphrase is sent only while the wallet still has accounts to discover. */
const discovery = ({ walletLoader }: State, passphrase?: string) => {
  const isDiscovering = Boolean(passphrase) && !walletLoader.discoverAccountsComplete;
  return [isDiscovering, isDiscovering ? passphrase : undefined] as const;
};

type SyncStream = StreamedResponse<SyncNotification>;

/** A running synchronisation. */
type Sync = {
  open: () => Promise<SyncStream>;
  /** Whether to reopen an interrupted stream. */
  isReopening: boolean;
};

const keepSynced =
  ({ open, isReopening }: Sync): Command =>
  (dispatch, getState, session) =>
    new Promise((resolve, reject) => {
      let isLost = false;
      let hasSynced = false;

      let losses = 0;

      /**
       * Synchronises a wallet again whose first synchronisation is complete: without the stream it would show outdated
       * balances.
       */
      const retry = (error: string) => {
        losses += 1;
        // with a full node, the first reopening needs no notice
        if (isReopening && losses === 1) return void start();
        dispatch({ type: "SYNC_FAILED", error });
        if (losses === LOSSES_UNTIL_NOTICE) dispatch({ type: "SYNC_LOST", error });
        session.after(RETRY_DELAY, start);
      };

      const fail = (error: string, reason = error) => {
        dispatch({ type: "SYNC_FAILED", error });
        reject(reason);
      };

      const reopen = (error: string) => {
        const isFirstLoss = !isLost;
        isLost = true;
        if (isFirstLoss) return void start();
        const attempts = getState().walletLoader.rpcRetryAttempts;
        if (attempts >= MAX_RPC_RETRIES) {
          const path = wallet.getWalletPath(isTestNet(getState()), getState().daemon.walletName ?? "");
          const advice = `${error}.  You may need to edit ${path} and try again`;
          dispatch({ type: "STARTRPC_FAILED", error: advice });
          return fail(advice);
        }
        dispatch({ type: "STARTRPC_RETRY", rpcRetryAttempts: attempts + 1 });
        session.after(RETRY_DELAY, start);
      };

      const failed = (error: unknown) => {
        const text = errorText(error);
        // cancelled by the application itself: no error is shown, but the callers must be released
        if (!session.isOpen || hasReason(error, "CANCELLED")) reject(new WalletClosed());
        else if (hasSynced) retry(text);
        else if (hasReason(error, "WRONG_DISCOVERY_PASSPHRASE")) fail(text, OPENWALLET_INPUTPRIVPASS);
        else if (hasReason(error, "WRONG_PASSPHRASE")) fail(text);
        else if (isReopening && (isLost || hasReason(error, "SYNC_STREAM_LOST"))) reopen(text);
        else fail(text);
      };

      const consume = async (stream: SyncStream, notification: SyncNotification) => {
        try {
          if (!(await dispatch(syncConsumer(notification)))) return;
        } catch (error) {
          if (!session.isOpen) return reject(error);
          if (!hasSynced) {
            fail(errorText(error));
            return stream.cancel();
          }
          // the services have dispatched their own failure; the wallet stays synchronised
          dispatch({ type: "SYNC_SYNCED" });
        }
        losses = 0;
        hasSynced = true;
        resolve();
      };

      const start = async () => {
        try {
          const stream = await open();
          session.follow(stream, {
            data: (notification) => consume(stream, notification),
            // the wallet stays synchronised for as long as the stream is open
            end: (error) => failed(error ?? "Stream removed"),
          });
          dispatch({ type: "SYNC_UPDATE", syncCall: stream });
        } catch (error) {
          failed(error);
        }
      };
      void start();
    });

/** Synchronises the wallet. A second call meanwhile returns the first one's result. */
const syncOnce =
  (sync: Sync): Command =>
  (dispatch, getState, session) =>
    session.once("sync", async () => {
      // the stream of an earlier call keeps the wallet synchronised
      if (getState().walletLoader.syncCall) return;
      dispatch({ type: "SYNC_ATTEMPT" });
      await dispatch(keepSynced(sync));
    });

/**
 * Synchronises through the full node. Rejects with `OPENWALLET_INPUTPRIVPASS` when the passphrase is wrong, otherwise
 * with the error's text.
 */
export const startRpcRequestFunc =
  (passphrase?: string): Command =>
  (dispatch, getState, session) =>
    dispatch(
      syncOnce({
        isReopening: true,
        open: async () => {
          await session.pause(RPC_OPEN_DELAY);
          const credentials = wallet.getVavaRpcCredentials() as DaemonRpcCredentials;
          return wallet.rpcSync(requireLoader(getState()), credentials, ...discovery(getState(), passphrase));
        },
      }),
    );

/** Synchronises in SPV mode, from peers. Rejects like `startRpcRequestFunc`. */
export const spvSyncAttempt =
  (passphrase?: string): Command =>
  (dispatch, getState) =>
    dispatch(
      syncOnce({
        isReopening: false,
        open: async () => {
          const { spvConnect } = getState().settings.currentSettings;
          return wallet.spvSync(requireLoader(getState()), spvConnect, ...discovery(getState(), passphrase));
        },
      }),
    );

export const syncCancel = (): Step => (dispatch, getState) => {
  const { syncCall } = getState().walletLoader;
  if (!syncCall) return;
  syncCall.cancel();
  dispatch({ type: "SYNC_CANCEL" });
};
