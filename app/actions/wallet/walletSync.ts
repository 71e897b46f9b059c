/**
 * Brings the open wallet up with the chain, through the full node or from peers, and keeps it there.
 *
 * The daemon's stream stays open as long as the wallet. The command that opened it is done when the wallet has synced for
 * the first time and its services run; what the stream says later still reaches the store. Everything here belongs to the
 * wallet's session, the passphrase included: nothing of it is left for the next wallet.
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
/** Streams of a wallet in use that are lost one after the other until the user is told. */
const LOSSES_UNTIL_NOTICE = 5;
/** The full node's side of a stream that was lost takes a moment to end. */
const RPC_OPEN_DELAY = 500;

const SYNCED = 0;
const DISCOVER_ADDRESSES_FINISHED = 11;
const RESCAN_STARTED = 12;

/** What each of the daemon's notifications announces. */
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

/** Announces one notification. Gives true when the wallet has synced and its services run. */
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

/** The passphrase leaves the page only while the wallet still has accounts to discover. */
const discovery = ({ walletLoader }: State, passphrase?: string) => {
  const isDiscovering = Boolean(passphrase) && !walletLoader.discoverAccountsComplete;
  return [isDiscovering, isDiscovering ? passphrase : undefined] as const;
};

type SyncStream = StreamedResponse<SyncNotification>;

/** A sync under way. */
type Sync = {
  open: () => Promise<SyncStream>;
  /** Whether a stream that was lost is opened again. */
  isReopening: boolean;
};

const keepSynced =
  ({ open, isReopening }: Sync): Command =>
  (dispatch, getState, session) =>
    new Promise((resolve, reject) => {
      let isLost = false;
      let hasSynced = false;

      let losses = 0;

      /** Nobody waits for a wallet in use, which would show old balances from now on: it is synchronised again. */
      const retry = (error: string) => {
        losses += 1;
        // through the full node, the first one is opened again before anybody notices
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
        // our own doing: nobody has to be told, but nobody must wait either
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
          // the services of a wallet in use told of their failure; the wallet follows the chain all the same
          dispatch({ type: "SYNC_SYNCED" });
        }
        losses = 0;
        hasSynced = true;
        resolve();
      };

      const start = async () => {
        try {
          const stream = await open();
          let isOver = false;
          const over = (error: unknown) => {
            // an error may be followed by the end
            if (!isOver) failed(error);
            isOver = true;
          };
          session.follow(stream, {
            data: (notification) => consume(stream, notification),
            error: over,
            // a wallet is synchronised for as long as the stream is open
            end: () => over("Stream removed"),
          });
          dispatch({ type: "SYNC_UPDATE", syncCall: stream });
        } catch (error) {
          failed(error);
        }
      };
      void start();
    });

/** Synchronises once at a time: whoever asks again meanwhile gets the same outcome. */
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
 * Synchronises through the full node. Fails with `OPENWALLET_INPUTPRIVPASS` when the passphrase is wrong, else with the
 * error's text.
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

/** Synchronises from peers; fails as the other way does. */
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
