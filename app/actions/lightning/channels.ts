/** Opens and closes channels, and keeps their three lists current. */
import { ln } from "#app/bridge.ts";
import type {
  LNChannel,
  LNClosedChannel,
  LNCloseUpdate,
  LNPendingChannel,
  PendingChannelLists,
} from "#app/constants/lightning.ts";
import { NO_ANSWER } from "#app/constants/messages.ts";
import { CHANNEL_STATUS_ACTIVE, CHANNEL_STATUS_CLOSED, CHANNEL_STATUS_PENDING } from "#app/constants/quelmont.ts";
import type { ClientKey, StreamedResponse } from "#app/constants/records.ts";
import { base64ToHex, reverseHash } from "#app/helpers/byteActions.ts";
import { hasReason } from "#app/helpers/errors.ts";
import type { LnChannelFilter } from "#app/reducers/ln.ts";
import { txOutURLBuilder, txURLBuilder } from "#app/selectors/index.ts";
import { type Command, push, type State, type Step } from "#app/store/index.ts";
import { runInBackground } from "../core/backgroundWork.ts";
import { retryInWallet } from "../core/retryInWallet.ts";
import { runChange } from "../core/runChange.ts";
import { updateTransactions } from "./funds.ts";
import { updateLNChannelBalances, updateLNWalletBalances } from "./nodeBalances.ts";
import { requireClient } from "./nodeClients.ts";
import { loading } from "./nodeData.ts";

export const CLOSETYPE_COOPERATIVE_CLOSE = 0;
export const CLOSETYPE_LOCAL_FORCE_CLOSE = 1;
export const CLOSETYPE_REMOTE_FORCE_CLOSE = 2;
export const CLOSETYPE_BREACH_CLOSE = 3;
export const CLOSETYPE_FUNDING_CANCELED = 4;
export const CLOSETYPE_ABANDONED = 5;

/** The delay after a notification until the daemon's lists contain the change. */
export const LISTS_DELAY = 1000;

/**
 * Expects a funding output as hash:index and gives an empty string for any other form. The index
 * is tested while it is still text, so output 0 passes: "0" is truthy, the number 0 would not be.
 */
const pointURL = (state: State, channelPoint: string): string => {
  const [hash, index, ...more] = channelPoint.split(":");
  return hash && index && more.length === 0 ? txOutURLBuilder(state)(hash, Number(index)) : "";
};

const pendingChannels = (state: State, lists: PendingChannelLists): LNPendingChannel[] => {
  // Lifts the fields of the nested channel to the level of the list item. Where both have a field
  // of the same name, the channel's wins, because it is spread last. The key is repeated as
  // `remotePubkey`, the name that open channels use, so that both kinds can be read alike.
  const flat = <Item extends { channel?: object }>({ channel, ...item }: Item) => {
    const details = channel as NonNullable<PendingChannelLists["pendingOpenChannels"][number]["channel"]>;
    return {
      ...item,
      ...details,
      status: CHANNEL_STATUS_PENDING,
      remotePubkey: details.remoteNodePub,
      channelPointURL: pointURL(state, details.channelPoint),
    } as const;
  };
  // The daemon's four lists become one, in this order, and `pendingStatus` keeps the information
  // from which list an item came. Only forced closings get a link to their closing transaction
  // here.
  return [
    ...lists.pendingOpenChannels.map((item) => ({ ...flat(item), pendingStatus: "open" as const })),
    ...lists.pendingClosingChannels.map((item) => ({ ...flat(item), pendingStatus: "close" as const })),
    ...lists.pendingForceClosingChannels.map((item) => ({
      ...flat(item),
      pendingStatus: "forceclose" as const,
      closingTxidURL: txURLBuilder(state)(item.closingTxid),
    })),
    ...lists.waitingCloseChannels.map((item) => ({ ...flat(item), pendingStatus: "waitclose" as const })),
  ];
};

/** Reads the three lists again. When one request fails, all three stay as they were. */
export const updateChannelList = loading(
  "channels",
  (client) => Promise.all([ln.listChannels(client), ln.listPendingChannels(client), ln.listClosedChannels(client)]),
  ([open, pending, closed], state) => ({
    type: "LNWALLET_CHANNELLIST_UPDATED",
    channels: open.channels.map(
      (channel): LNChannel => ({
        ...channel,
        channelPointURL: pointURL(state, channel.channelPoint),
        status: CHANNEL_STATUS_ACTIVE,
      }),
    ),
    pendingChannels: pendingChannels(state, pending),
    closedChannels: closed.channels.map(
      (channel): LNClosedChannel => ({
        ...channel,
        channelPointURL: pointURL(state, channel.channelPoint),
        closingTxidURL: txURLBuilder(state)(channel.closingTxHash),
        status: CHANNEL_STATUS_CLOSED,
      }),
    ),
  }),
);

/** Reads channel lists and balances again after `LISTS_DELAY`. */
const refreshLater = (): Step => (dispatch, _getState, session) => {
  // Each reload has its own timer and runs in the background by itself, so that one that fails
  // does not keep the others from running.
  for (const reload of [updateLNChannelBalances, updateChannelList, updateLNWalletBalances, updateTransactions]) {
    session.after(LISTS_DELAY, () => runInBackground(dispatch(reload())));
  }
};

/** How often a failed request is repeated before a channel is opened. */
const RETRIES = 2;

/** The funding outputs of all channels with a node, pending ones included. */
const pointsOfChannelsWith = async (client: ClientKey, pubkey: string): Promise<string[]> => {
  // The result is compared before and after an opening, so a channel must count from the moment it
  // is pending. Channels that are closing are left out, and a pending item without channel details
  // adds nothing.
  const [open, pending] = await Promise.all([ln.listChannels(client), ln.listPendingChannels(client)]);
  return [
    ...open.channels.filter(({ remotePubkey }) => remotePubkey === pubkey).map(({ channelPoint }) => channelPoint),
    ...pending.pendingOpenChannels.flatMap(({ channel }) =>
      channel?.remoteNodePub === pubkey ? [channel.channelPoint] : [],
    ),
  ];
};

/** Resolves with the channel's funding output once that is published. */
const fundChannel =
  (client: ClientKey, pubkey: string, localAtoms: number, pushAtoms?: number | null): Command<string> =>
  async (dispatch, _getState, session) => {
    // The daemon answers with a stream, of which the promise reports just the first part. It
    // resolves when the channel is pending, while the stream is followed further, so that the
    // later `chanOpen` can still announce the open channel and refresh the lists.
    const opening = await ln.openChannel(client, pubkey, localAtoms, pushAtoms);
    return new Promise((resolve, reject) => {
      session.follow(opening, {
        data: ({ chanPending, chanOpen }) => {
          // The transaction id comes as base64 with its bytes in reverse order. It is brought into
          // the hash:index form of the lists' `channelPoint`, because `openChannel` may get its
          // result from either source.
          if (chanPending) resolve(`${reverseHash(base64ToHex(chanPending.txid))}:${chanPending.outputIndex}`);
          if (!chanOpen) return;
          dispatch({ type: "LNWALLET_OPENCHANNEL_CHANOPEN" });
          dispatch(refreshLater());
        },
        // once the funding is published, the promise is settled and this has no effect
        end: (error) => reject(error ?? new Error(NO_ANSWER)),
      });
    });
  };

/**
 * Opens a channel with a node, given by its key or as key@host. Resolves once the channel's funding is on its way. The
 * amounts are in atoms; the pushed amount is given to the other node.
 */
export const openChannel =
  (nodeAddress: string, localAtoms: number, pushAtoms?: number | null): Command =>
  async (dispatch, getState, session) => {
    const client = requireClient(getState());
    // "key@host" gives a key and a host, and the node is connected first. A key alone leaves
    // `host` undefined, and the connection step is skipped. This check and the one for the client
    // throw before the `try`, so they reach the caller without a failure notice.
    const [pubkey = "", host, ...more] = nodeAddress.split("@");
    if (more.length > 0) throw new Error("remote than one @ in the node address");
    try {
      if (host !== undefined) {
        // A peer that is already connected is what this step wants to achieve, so that error is
        // passed over. Any other ends the opening.
        await ln.connectPeer(client, pubkey, host).catch((error) => {
          if (!hasReason(error, "PEER_CONNECTED_ALREADY")) throw error;
        });
      }
      // Must be read before the funding is requested. It is the only way to tell a new channel
      // from older ones with the same node.
      const earlier = await retryInWallet(() => pointsOfChannelsWith(client, pubkey), RETRIES);
      // If the funding's own answer is missing, the new channel is found by comparison: with "a:0"
      // in the earlier list and "a:0" and "b:1" in the present one, "b:1" is the result.
      const channelPoint = await runChange(
        session,
        () => dispatch(fundChannel(client, pubkey, localAtoms, pushAtoms)),
        async () => (await pointsOfChannelsWith(client, pubkey)).find((point) => !earlier.includes(point)),
      );
      dispatch({ type: "LNWALLET_OPENCHANNEL_CHANPENDING" });
      dispatch(refreshLater());
      dispatch({ type: "LNWALLET_RECENTLY_OPENEDCHANNEL", channelPoint });
    } catch (error) {
      dispatch({ type: "LNWALLET_OPENCHANNEL_FAILED", error });
      // Thrown again after the notice, so that the caller does not take the opening for done.
      throw error;
    }
  };

/** Closes a channel, cooperatively or by force. Its progress is shown as notices. */
export const closeChannel =
  (channelPoint: string, isForced: boolean): Step =>
  (dispatch, getState) => {
    const client = requireClient(getState());
    const [hash, index, ...more] = channelPoint.split(":");
    // Thrown directly to the caller, before anything is asked of the daemon. As the index is still
    // text here, output 0 is accepted.
    if (!hash || !index || more.length > 0) throw new Error("channelpoint must be in format txid:output_index");
    const closing = ln.closeChannel(client, hash, Number(index), isForced);
    runInBackground(dispatch(followClosing(client, channelPoint, closing)));
  };

/**
 * Waits in the background for the closing that `closeChannel` has already requested; it follows
 * that stream and sends no closing request itself.
 */
const followClosing =
  (client: ClientKey, channelPoint: string, closing: StreamedResponse<LNCloseUpdate>): Command =>
  async (dispatch, _getState, session) => {
    const publishClosing = () =>
      new Promise<unknown>((resolve, reject) => {
        // `closePending` settles the promise, but the stream is followed on: `chanClose` comes as
        // a separate update and triggers its own notice and refresh.
        session.follow(closing, {
          data: ({ closePending, chanClose }) => {
            if (closePending) resolve(closePending);
            if (!chanClose) return;
            dispatch({ type: "LNWALLET_CLOSECHANNEL_CHANCLOSE" });
            dispatch(refreshLater());
          },
          // once the closing is published, the promise is settled and this has no effect
          end: (error) => reject(error ?? new Error(NO_ANSWER)),
        });
      });
    // a channel that is closing is not in the list of open ones
    const isClosing = async () =>
      (await ln.listChannels(client)).channels.every((open) => open.channelPoint !== channelPoint) || undefined;
    try {
      // The closing counts as published when the stream says so or when `isClosing` no longer
      // finds the channel among the open ones.
      await runChange(session, publishClosing, isClosing);
      dispatch({ type: "LNWALLET_CLOSECHANNEL_CLOSEPENDING" });
      dispatch(refreshLater());
    } catch (error) {
      // Not thrown again, unlike in `openChannel`: this runs in the background, where no caller
      // waits for the result, so the notice is the report.
      dispatch({ type: "LNWALLET_CLOSECHANNEL_FAILED", error });
    }
  };

/**
 * Uses the action with which `openChannel` records a new channel; null takes that entry back.
 */
export const clearRecentlyOpenedChannelNodePubkey = (): Step => (dispatch) => {
  dispatch({ type: "LNWALLET_RECENTLY_OPENEDCHANNEL", channelPoint: null });
};

export const changeChannelFilter =
  (channelFilter: LnChannelFilter): Command =>
  async (dispatch) => {
    dispatch({ type: "LNWALLET_CHANGE_CHANNEL_FILTER", channelFilter });
  };

export const viewChannelDetails =
  (channelPoint: string): Step =>
  (dispatch) => {
    dispatch(push(`/ln/channel/${channelPoint}`));
  };

export const goToChannelsTab =
  (pubkey: string): Step =>
  (dispatch) => {
    // The key is encoded so that it stays a single query value whatever characters it contains.
    dispatch(push(`/ln/channels?pubKey=${encodeURIComponent(pubkey)}`));
  };
