/** `Lightning`: peers, channels and their backups. */

import type { MessageInitShape } from "@bufbuild/protobuf";
import { status } from "@grpc/grpc-js";
import { rawToHex, strHashToRaw } from "#app/helpers/byteActions.ts";
import { required } from "#app/helpers/required.ts";
import {
  type ChannelCloseSummarySchema,
  type ChannelEventUpdateSchema,
  type ChannelSchema,
  ChannelCloseSummary_ClosureType as ClosureType,
  type Lightning,
  type PendingChannelsResponse_PendingChannelSchema,
  type PendingChannelsResponseSchema,
  ChannelEventUpdate_UpdateType as UpdateType,
} from "#proto/gen/lnrpc_pb.ts";
import type { Functions } from "#simnet/daemon/server.ts";
import { cancelled, Failure } from "#simnet/daemon/server.ts";
import { packBackup, unpackBackup } from "../backup.ts";
import type { Channel } from "../channelBalances.ts";
import {
  CSV_DELAY,
  idOf,
  inboundOf,
  isActive,
  outboundOf,
  placeOf,
  remoteOf,
  reserveOf,
  splitPoint,
  stateOf,
} from "../channelState.ts";
import { closeChannel, openChannel, restoreChannels } from "../channels.ts";
import type { Event, LightningNode } from "../node.ts";
import { findPeer } from "../peers.ts";
import type { Unlocked } from "../unlocking.ts";

/**
 * Answers the gRPC calls about peers, channels and backups by translating the node's channels into
 * protocol messages. What a channel is reported as depends on `stateOf`, which is worked out from
 * the chain at each call, not stored here. Lists are built from the node's channels on request,
 * while subscriptions and the streams for opening and closing listen to the node's events until
 * the caller cancels or the awaited state is reached. Amounts are numbers inside the program and
 * become `bigint` in the messages.
 */
type ChannelEvent = Extract<Event, { type: "channel" }>;

/**
 * This size and the fee rate below are reported alike for every channel; no amount here is
 * calculated from them.
 */
const COMMIT_SIZE = 300n;
const FEE_PER_KB = 10_000n;

/**
 * Joins the values in the order in which `placeOf` lists its properties, so reordering them there
 * would change the identifier.
 */
const shortId = (channel: Channel, { chain }: LightningNode): string =>
  Object.values(placeOf(channel, chain)).join(":");

const pointMessage = (point: string) => {
  const { hash, index } = splitPoint(point);
  return { fundingTxidBytes: strHashToRaw(hash), outputIndex: index };
};
/**
 * Holds the same two values as `pointMessage`, but this message type calls the hash `txid`.
 */
const pendingMessage = (point: string) => {
  const { hash, index } = splitPoint(point);
  return { txid: strHashToRaw(hash), outputIndex: index };
};

const openMessage = (channel: Channel, node: LightningNode): MessageInitShape<typeof ChannelSchema> => {
  const { point, peer, capacity, local, commitFee, sent, received, updates, openedAt, pushed } = channel;
  // One reserve is reported for both sides.
  const reserve = BigInt(reserveOf(channel));
  // Rounded down before the subtraction because `BigInt` throws on fractions. The age serves as
  // both lifetime and uptime, so times when the peer was offline aren't deducted.
  const age = BigInt(Math.floor(Date.now() / 1000) - openedAt);
  return {
    active: isActive(channel, node.chain),
    remotePubkey: peer,
    channelPoint: point,
    chanId: idOf(channel, node.chain),
    shortChanId: shortId(channel, node),
    capacity: BigInt(capacity),
    localBalance: BigInt(local),
    remoteBalance: BigInt(remoteOf(channel)),
    commitFee: BigInt(commitFee),
    commitSize: COMMIT_SIZE,
    feePerKb: FEE_PER_KB,
    totalAtomsSent: BigInt(sent),
    totalAtomsReceived: BigInt(received),
    numUpdates: BigInt(updates),
    csvDelay: CSV_DELAY,
    initiator: true,
    chanStatusFlags: "ChanStatusDefault",
    localChanReserveAtoms: reserve,
    remoteChanReserveAtoms: reserve,
    staticRemoteKey: true,
    lifetime: age,
    uptime: age,
    pushAmountAtoms: BigInt(pushed),
  };
};

/**
 * Seen from the wallet: a closing by "node" is local, one by "peer" is remote.
 */
const CLOSURE_TYPES = {
  both: ClosureType.COOPERATIVE_CLOSE,
  node: ClosureType.LOCAL_FORCE_CLOSE,
  peer: ClosureType.REMOTE_FORCE_CLOSE,
};

/**
 * Also used for channels that aren't closed yet, because `updatesOf` builds this summary for every
 * channel event. It must therefore work without a `closing`.
 */
const closedMessage = (channel: Channel, node: LightningNode): MessageInitShape<typeof ChannelCloseSummarySchema> => {
  const { point, peer, capacity, local, closing } = channel;
  const { chain } = node;
  // The state is asked before `closing` is looked at: a channel whose funding was canceled is
  // reported as such, without a closing transaction, even if it has a `closing`.
  const isCanceled = stateOf(channel, chain) === "canceled";
  return {
    channelPoint: point,
    shortChanId: shortId(channel, node),
    chanId: idOf(channel, chain),
    chainHash: chain.blocks[0].hash,
    remotePubkey: peer,
    capacity: BigInt(capacity),
    ...(isCanceled || !closing
      ? { closeType: ClosureType.FUNDING_CANCELED }
      : {
          closingTxHash: closing.hash,
          closeHeight: chain.transactions.get(closing.hash)?.height,
          settledBalance: BigInt(local),
          timeLockedBalance: closing.by === "node" ? BigInt(local) : 0n,
          closeType: CLOSURE_TYPES[closing.by],
        }),
  };
};

/**
 * Throws when the channel has no closing, so call it only for channels that are being closed or
 * have been closed.
 */
const closingHash = ({ closing }: Channel): string => required(closing, "closing of the channel").hash;

const pendingChannel = (
  channel: Channel,
  node: LightningNode,
): MessageInitShape<typeof PendingChannelsResponse_PendingChannelSchema> => ({
  remoteNodePub: channel.peer,
  channelPoint: channel.point,
  shortChanId: shortId(channel, node),
  capacity: BigInt(channel.capacity),
  localBalance: BigInt(channel.local),
  remoteBalance: BigInt(remoteOf(channel)),
  localChanReserveAtoms: BigInt(reserveOf(channel)),
  remoteChanReserveAtoms: BigInt(reserveOf(channel)),
});

/**
 * Sorts the unfinished channels into the four lists of the answer. "closing" channels are split by
 * who closes: both sides together, or one side by force. "locked" ones have their closing
 * transaction in the chain and wait for the delay to pass. The limbo total covers both states:
 * with 300 atoms in a closing channel and 500 in a locked one, it is 800.
 */
const pendingChannels = (node: LightningNode): MessageInitShape<typeof PendingChannelsResponseSchema> => {
  const { chain } = node;
  // Keeps the order of the node's record, which is that of opening.
  const inState = (state: ReturnType<typeof stateOf>) =>
    node.channels().filter((channel) => stateOf(channel, chain) === state);
  const closing = inState("closing");
  const locked = inState("locked");
  return {
    totalLimboBalance: BigInt([...closing, ...locked].reduce((sum, { local }) => sum + local, 0)),
    pendingOpenChannels: inState("opening").map((channel) => ({
      channel: pendingChannel(channel, node),
      confirmationHeight: placeOf(channel, chain).height || 0,
      commitFee: BigInt(channel.commitFee),
      commitSize: COMMIT_SIZE,
      feePerKb: FEE_PER_KB,
    })),
    pendingClosingChannels: closing
      .filter(({ closing }) => closing?.by === "both")
      .map((channel) => ({ channel: pendingChannel(channel, node), closingTxid: closingHash(channel) })),
    waitingCloseChannels: closing
      .filter(({ closing }) => closing?.by !== "both")
      .map((channel) => ({
        channel: pendingChannel(channel, node),
        limboBalance: BigInt(channel.local),
        closingTxid: closingHash(channel),
      })),
    pendingForceClosingChannels: locked.map((channel) => {
      // The delay counts from the block of the closing transaction. With the closing at height 200
      // and the tip at 203, `CSV_DELAY` minus 3 blocks remain. A locked channel whose transaction
      // the chain doesn't have makes the whole call fail.
      const maturityHeight =
        required(chain.transactions.get(closingHash(channel)), "closing transaction").height + CSV_DELAY;
      return {
        channel: pendingChannel(channel, node),
        closingTxid: closingHash(channel),
        limboBalance: BigInt(channel.local),
        maturityHeight,
        blocksTilMaturity: maturityHeight - chain.tip.height,
      };
    }),
  };
};

/** Converts a channel's change of state to the subscribers' events. */
const updatesOf = (
  { channel, state, isActive, wasActive }: ChannelEvent,
  node: LightningNode,
): MessageInitShape<typeof ChannelEventUpdateSchema>[] => {
  const point = pointMessage(channel.point);
  // An inactive channel is announced only if it was active before; one that stays inactive gives
  // no event.
  const activity = isActive
    ? [{ type: UpdateType.ACTIVE_CHANNEL, activeChannel: point }]
    : wasActive
      ? [{ type: UpdateType.INACTIVE_CHANNEL, inactiveChannel: point }]
      : [];
  // Built before the state is known to need it, so everything that it calls has to cope with
  // channels in any state.
  const closed = { type: UpdateType.CLOSED_CHANNEL, closedChannel: closedMessage(channel, node) };
  const resolved = { type: UpdateType.FULLY_RESOLVED_CHANNEL, fullyResolvedChannel: point };
  switch (state) {
    case "opening":
      return [{ type: UpdateType.PENDING_OPEN_CHANNEL, pendingOpenChannel: pendingMessage(channel.point) }];
    // A channel that was active counts as announced, so subscribers hear only about its activity.
    // Otherwise the opening comes first and the activity after it, so that nobody is told of an
    // active channel they don't know.
    case "open":
      // when a peer goes offline, the channel stays open but is inactive
      return wasActive
        ? activity
        : [{ type: UpdateType.OPEN_CHANNEL, openChannel: openMessage(channel, node) }, ...activity];
    // The closing isn't final yet: subscribers only learn that the channel can't be used, and the
    // summary follows in a later state.
    case "closing":
      return activity;
    case "locked":
      return [closed];
    // Reached by "closed" and "canceled", among others, where no funds wait for a delay, so the
    // channel is also reported as resolved.
    default:
      return [closed, resolved];
  }
};

/** Waits until the channel is in one of the states; returns false when the caller cancels first. */
const reaches = (
  node: LightningNode,
  point: string,
  states: readonly string[],
  signal: AbortSignal,
): Promise<boolean> =>
  new Promise((resolve) => {
    // May run more than once, for example when the caller cancels after the state was reached.
    // That does no harm: removing a listener twice has no effect, and a promise keeps its first
    // result.
    const settle = (isReached: boolean): void => {
      stop();
      resolve(isReached);
    };
    // `settle` uses `stop`, which is assigned only when `on` returns. This works because `on` just
    // stores the listener and doesn't call it.
    const stop = node.on((event) => {
      if (event.type === "channel" && event.channel.point === point && states.includes(event.state)) settle(true);
    });
    void cancelled(signal).then(() => settle(false));
    // The state may have been reached before the listener was added, and no event would tell of it
    // again. Looking after the subscription, without an `await` between, leaves no gap.
    const channel = node.channelBalances.find("channel", point);
    if (channel && states.includes(stateOf(channel, node.chain))) settle(true);
  });

/**
 * Creating the functions doesn't call `node`; each asks for it when it runs.
 */
export const channelFunctions = ({ node }: Unlocked) => {
  const open = () =>
    node()
      .channels()
      .filter((channel) => stateOf(channel, node().chain) === "open");

  // Missing bytes are unpacked as an empty backup, so `unpackBackup` decides about them too. Its
  // errors reach the caller as an invalid argument, with their message kept.
  const unpack = (bytes: Uint8Array | undefined) => {
    try {
      return unpackBackup(node(), bytes ?? new Uint8Array());
    } catch (error) {
      throw new Failure((error as Error).message, status.INVALID_ARGUMENT);
    }
  };

  return {
    connectPeer: ({ addr }) => {
      const { connections } = node();
      // In lower case, so that a key typed in capitals is found among the peers and in the set of
      // connections.
      const key = addr?.pubkey.toLowerCase() ?? "";
      if (connections.has(key)) throw new Failure(`already connected to peer: ${key}@${addr?.host}`);
      const peer = findPeer(key);
      // Only the hosts are compared, so any port is accepted. A key that belongs to no peer yields
      // undefined, which differs from any given host and is refused in the same way.
      if (peer?.address.split(":")[0] !== addr?.host.split(":")[0]) {
        throw new Failure(`unable to connect to ${key}@${addr?.host}: connection refused`, status.UNAVAILABLE);
      }
      connections.add(key);
    },
    channelBalance: () => {
      const sum = (channels: Channel[], part: (channel: Channel) => number) =>
        BigInt(channels.reduce((total, channel) => total + part(channel), 0));
      // The second unit is a thousandth of an atom: 5 atoms are 5000 `matoms`.
      const amount = (atoms: bigint) => ({ atoms, matoms: atoms * 1000n });
      const localOf = ({ local }: Channel) => local;
      const opening = node()
        .channels()
        .filter((channel) => stateOf(channel, node().chain) === "opening");
      // Balances count all open channels, but the largest amounts only those usable now. With 400
      // and 600 atoms in two open channels, the second inactive, the balance is 1000 while only
      // the first adds to the outbound maximum.
      const active = open().filter((channel) => isActive(channel, node().chain));
      const balance = sum(open(), localOf);
      const pendingOpenBalance = sum(opening, localOf);
      return {
        balance,
        pendingOpenBalance,
        localBalance: amount(balance),
        remoteBalance: amount(sum(open(), remoteOf)),
        unsettledLocalBalance: amount(0n),
        unsettledRemoteBalance: amount(0n),
        pendingOpenLocalBalance: amount(pendingOpenBalance),
        pendingOpenRemoteBalance: amount(sum(opening, remoteOf)),
        maxInboundAmount: sum(active, inboundOf),
        maxOutboundAmount: sum(active, outboundOf),
      };
    },
    listChannels: () => ({ channels: open().map((channel) => openMessage(channel, node())) }),
    pendingChannels: () => pendingChannels(node()),
    closedChannels: () => ({
      channels: node()
        .channels()
        .filter((channel) => ["closed", "canceled"].includes(stateOf(channel, node().chain)))
        .map((channel) => closedMessage(channel, node())),
    }),
    subscribeChannelEvents: async (_request, { send, signal }) => {
      const stop = node().on((event) => {
        // Listeners are called synchronously and can't wait, so the result of sending is dropped.
        if (event.type === "channel") for (const update of updatesOf(event, node())) void send(update);
      });
      // Keeps the call open until the caller cancels. The listener is then removed, also after an
      // error; otherwise it would go on sending to a finished call.
      await cancelled(signal).finally(stop);
    },
    openChannel: async ({ nodePubkey, localFundingAmount, pushAtoms }, { send, signal }) => {
      const [atoms, pushed] = [Number(localFundingAmount), Number(pushAtoms)];
      // If this fails, the caller gets the error before any message of the stream.
      const { point } = await openChannel(node(), { peer: rawToHex(nodePubkey), atoms, pushed });
      await send({ chanPending: pendingMessage(point) });
      // Cancelling ends only the waiting here; it doesn't undo the opening that has begun.
      const isOpen = await reaches(node(), point, ["open"], signal);
      if (isOpen) await send({ chanOpen: { channelPoint: pointMessage(point) } });
    },
    closeChannel: async ({ channelPoint, force }, { send, signal }) => {
      const { fundingTxidBytes = new Uint8Array(), outputIndex = 0 } = channelPoint ?? {};
      // The message holds the hash in the opposite byte order to the text in channel points. The
      // bytes are copied first because `reverse` works in place and would change the request.
      const hash = rawToHex(Uint8Array.from(fundingTxidBytes).reverse());
      const channel = await closeChannel(node(), `${hash}:${outputIndex}`, force);
      const txid = strHashToRaw(closingHash(channel));
      await send({ closePending: { txid } });
      // "locked" is enough: a closing by force is reported once its transaction is in the chain,
      // without waiting for the delay.
      const isClosed = await reaches(node(), channel.point, ["locked", "closed"], signal);
      if (isClosed) await send({ chanClose: { closingTxid: txid, success: true } });
    },

    exportAllChannelBackups: () => ({
      multiChanBackup: { multiChanBackup: packBackup(node()) },
    }),
    // The unpacked content is dropped: a backup that can be unpacked gets an empty answer, any
    // other the error from `unpack`.
    verifyChanBackup: ({ multiChanBackup }) => {
      unpack(multiChanBackup?.multiChanBackup);
    },
    // Unpacking comes first, so an unreadable backup is refused before `restoreChannels` starts.
    restoreChannelBackups: async ({ multiChanBackup }) => restoreChannels(node(), unpack(multiChanBackup)),
  } satisfies Partial<Functions<typeof Lightning>>;
};
