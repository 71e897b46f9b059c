/** Opens the node's channels, closes them, and tracks them in the chain. */

import { randomBytes } from "node:crypto";
import { status } from "@grpc/grpc-js";
import { rawToHex } from "#app/helpers/byteActions.ts";
import { required } from "#app/helpers/required.ts";
import { outpoint } from "#simnet/chain/transactions.ts";
import { Failure } from "#simnet/daemon/server.ts";
import { writeBackup } from "./backup.ts";
import type { Channel, Closing } from "./channelBalances.ts";
import { type ChannelState, CSV_DELAY, confirmationsOf, isActive, stateOf } from "./channelState.ts";
import { COMMIT_FEE, closeTransaction, fundingScript, sweepTransaction } from "./closing.ts";
import { inCoins } from "./graph.ts";
import type { LightningNode } from "./node.ts";
import { findPeer, type Peer } from "./peers.ts";

/**
 * In atoms, and inclusive: a channel of exactly this capacity is accepted. The commitment fee is
 * still part of that amount.
 */
const SMALLEST_CHANNEL = 20_000;

/** Connects to a peer, if it isn't connected yet, and returns it. Throws if it isn't online. */
const reach = (node: LightningNode, key: string): Peer => {
  const peer = findPeer(key);
  if (!peer) throw new Failure(`peer ${key} is not online`, status.UNAVAILABLE);
  node.connections.add(key);
  return peer;
};

/** Returns the new channel once its funding transaction is published. */
export const openChannel = (
  node: LightningNode,
  { peer: key, atoms, pushed }: { peer: string; atoms: number; pushed: number },
): Promise<Channel> => {
  // The peer counts as connected from here on, even if a check below refuses the channel.
  const peer = reach(node, key);
  const refuse = (reason: string) => new Failure(reason, status.INVALID_ARGUMENT);
  if (!peer.isOpen) throw new Failure(`${peer.alias} refused the channel: it takes no new ones`);
  if (atoms < SMALLEST_CHANNEL) throw refuse(`a channel must have at least ${inCoins(SMALLEST_CHANNEL)}`);
  // Keeps `local` from becoming negative. Pushing exactly `atoms - COMMIT_FEE` passes and leaves
  // the node with a balance of 0.
  if (pushed < 0 || pushed > atoms - COMMIT_FEE) {
    throw refuse("the amount to push must be below the amount to commit, less the transaction fee");
  }
  // Each channel gets a random name, and so a funding key of its own. The name is stored with the
  // channel because closing it derives the same key again.
  const keyName = `funding ${rawToHex(randomBytes(8))}`;
  return node.spendInTurn(async () => {
    const { spendable } = await node.wallet.balance(1);
    if (spendable < BigInt(atoms)) {
      throw refuse(`the account has ${inCoins(Number(spendable))} confirmed, the channel needs ${inCoins(atoms)}`);
    }
    // Set as soon as the funding output is known. If paying fails before that, it stays undefined
    // and there is no record to remove.
    let channel: Channel | undefined;
    try {
      await node.wallet.pay({ script: fundingScript(node, keyName), atoms }, async ({ hash, index }) => {
        channel = {
          point: outpoint(hash, index),
          node: node.key,
          peer: key,
          capacity: atoms,
          commitFee: COMMIT_FEE,
          local: atoms - COMMIT_FEE - pushed,
          pushed,
          keyName,
          openedAt: Math.floor(Date.now() / 1000),
          sent: 0,
          received: 0,
          updates: 0,
        };
        const { point } = channel;
        // stored before the funding is published, so that the coins can't be lost if the node is killed
        await node.channelBalances.change(() => [["channel", point, channel]]);
        // Follows the shared record, so that the node's own list doesn't name a channel whose
        // record could not be written.
        node.record.channels.push(point);
        node.save();
      });
    } catch (error) {
      if (channel) await forget(node, channel);
      throw error;
    }
    const opened = required(channel, "channel that was paid for");
    node.print("INF", `Opening channel ${opened.point} with ${peer.alias}`);
    return opened;
  });
};

/** Removes a channel whose funding transaction was rejected. */
const forget = async (node: LightningNode, { point }: Channel): Promise<void> => {
  // The reverse of the order when opening: the point leaves the node's list before its shared
  // record disappears.
  node.record.channels = node.record.channels.filter((known) => known !== point);
  node.save();
  await node.channelBalances.change(() => [["channel", point, undefined]]);
};

/** The closing is stored in `ChannelBalances` before it is published, so that no payment happens in between. */
const beginClosing = async (node: LightningNode, point: string, by: Closing["by"]): Promise<Channel> => {
  // Requested up front because the function passed to `change` is synchronous and may run several
  // times. A force-close leaves this address unused, since its balance goes to the time-locked
  // script.
  const payout = { address: await node.wallet.newAddress(), params: node.network.params };
  await node.channelBalances.change(() => {
    // Read anew in every attempt: a payment may have changed `local` meanwhile, and the closing
    // transaction must pay out the balance that is stored with it.
    const channel = required(node.channelBalances.find("channel", point), "channel");
    // The first closing wins. The record is written back unchanged, and the transaction published
    // below is the stored one, whatever `by` says.
    if (channel.closing) return [["channel", point, channel]];
    return [["channel", point, { ...channel, closing: { by, ...closeTransaction(node, channel, by, payout) } }]];
  });
  const channel = required(node.channelBalances.find("channel", point), "channel");
  await publish(node, required(channel.closing, "closing of the channel"));
  return channel;
};

const publish = async (node: LightningNode, { hash, raw }: { hash: string; raw: string }): Promise<void> => {
  // Transactions that the chain already knows are skipped, so callers can repeat this with each
  // block.
  if (!node.chain.transactions.has(hash)) await node.network.ask("publish", raw);
};

export const closeChannel = async (node: LightningNode, point: string, isForced: boolean): Promise<Channel> => {
  const channel = node.channels().find((known) => known.point === point);
  const state = channel && stateOf(channel, node.chain);
  if (!channel || state === "closed" || state === "canceled") {
    throw new Failure(`unable to find channel ${point}`, status.NOT_FOUND);
  }
  if (channel.closing) throw new Failure(`channel ${point} is closing already`, status.FAILED_PRECONDITION);
  // A forced closing skips this test, so it also works while the channel is still opening or its
  // peer has left.
  if (!isForced && !isActive(channel, node.chain)) {
    throw new Failure("the other node is offline or the channel is not open yet: it can only be closed by force");
  }
  return beginClosing(node, point, isForced ? "node" : "both");
};

/** Restores the channels of a lost node from a backup: their peers close them, and pay out its balance. */
export const restoreChannels = async (node: LightningNode, points: readonly Channel["point"][]): Promise<void> => {
  // Points that the node already lists, or that have no shared record, are ignored. Restoring the
  // same backup again therefore closes nothing twice.
  const lost = points.filter(
    (point) => !node.record.channels.includes(point) && node.channelBalances.find("channel", point),
  );
  node.record.channels.push(...lost);
  node.save();
  // With "peer" the balance goes straight to the account's address, so these channels need no time
  // lock and no sweep.
  for (const point of lost) await beginClosing(node, point, "peer");
};

// ---- In the chain

/** Publishes missing closing transactions, including those that a killed daemon could not publish. */
const goOnClosing = async (node: LightningNode, channel: Channel): Promise<void> => {
  const { closing, point } = channel;
  if (!closing) return;
  const state = stateOf(channel, node.chain);
  if (state === "closing") await publish(node, closing);
  if (state !== "locked") return;
  // The state is still "locked", so the stored sweep is unmined: it is published again rather than
  // built anew.
  if (closing.sweep) return publish(node, closing.sweep);
  // With the closing mined at height 100, a tip of 102 gives 3 confirmations and waits; a tip of
  // 103 gives 4 and continues.
  if (confirmationsOf(node.chain.transactions.get(closing.hash), node.chain) < CSV_DELAY) return;
  const payout = { address: await node.wallet.newAddress(), params: node.network.params };
  // Spends output 0 of the closing transaction. That is the node's balance, because a channel is
  // only "locked" if `local` reaches `DUST`, and then its output comes first.
  const sweep = sweepTransaction(node, { ...channel, closing }, payout);
  await node.channelBalances.change(() => [["channel", point, { ...channel, closing: { ...closing, sweep } }]]);
  await publish(node, sweep);
};

/** Tracks the node's channels and reports every change. Returns a function that stops it. */
export const followChannels = (node: LightningNode): (() => void) => {
  type Seen = { state: ChannelState; isActive: boolean };
  const seen = new Map<string, Seen>();
  const look = (channel: Channel): Seen => ({
    state: stateOf(channel, node.chain),
    isActive: isActive(channel, node.chain),
  });
  // The states at the start are noted without being reported. A channel that is opened later is
  // missing here, so its first look counts as a change.
  for (const channel of node.channels()) seen.set(channel.point, look(channel));

  let isBusy = false;
  const goOn = async (): Promise<void> => {
    // A run that is still waiting isn't started twice. What it misses is picked up with a later
    // block.
    if (isBusy) return;
    isBusy = true;
    for (const channel of node.channels()) {
      // Caught for each channel, so that one failure neither stops the others nor leaves `isBusy`
      // set.
      await goOnClosing(node, channel).catch((error: Error) =>
        node.print("ERR", `Channel ${channel.point} could not be closed yet: ${error.message}`),
      );
    }
    isBusy = false;
  };

  const update = (): void => {
    let hasChanged = false;
    for (const channel of node.channels()) {
      const before = seen.get(channel.point);
      const now = look(channel);
      // Both values count, since a channel can become inactive while it stays "open". If its peer
      // leaves early and the funding was mined at height 100, it is active at 101 and inactive at
      // 102.
      if (before?.state === now.state && before.isActive === now.isActive) continue;
      seen.set(channel.point, now);
      hasChanged = true;
      node.tell({ type: "channel", channel, ...now, wasActive: before?.isActive ?? false });
    }
    if (hasChanged) writeBackup(node);
  };

  // Continues closings left from an earlier run without waiting for a block.
  void goOn();
  return node.network.follow((change) => {
    if (change.type === "other" || change.type === "order") return;
    update();
    // Only a new block adds confirmations, so only then can a time lock end.
    if (change.type === "attached") void goOn();
  });
};
