/** Derives a channel's state from the chain: whether it is open, and the progress of its closing. */
import type { Chain, ChainTransaction } from "#simnet/chain/chain.ts";
import type { Channel } from "./channelBalances.ts";
import { findPeer } from "./peers.ts";

/** The number of blocks until a channel can be used, and until the coins of a force-closed channel are spendable. */
const OPENING_CONFIRMATIONS = 2;
export const CSV_DELAY = 4;

export type ChannelState =
  | "opening"
  | "open"
  /** The closing transaction is unmined. */
  | "closing"
  /** Force-closed: the wallet's coins are still time-locked. */
  | "locked"
  | "closed"
  /** The funding transaction was abandoned. */
  | "canceled";

/** Splits an outpoint into the transaction's hash and the output's index. */
export const splitPoint = (point: string): { hash: string; index: number } => {
  const [hash, index] = point.split(":");
  return { hash, index: Number(index) };
};

const fundingOf = ({ point }: Channel, chain: Chain): ChainTransaction | undefined =>
  chain.transactions.get(splitPoint(point).hash);

export const confirmationsOf = (transaction: ChainTransaction | undefined, chain: Chain): number =>
  !transaction || transaction.height < 0 ? 0 : chain.tip.height - transaction.height + 1;

export const stateOf = (channel: Channel, chain: Chain): ChannelState => {
  const funding = fundingOf(channel, chain);
  if (!funding) return "canceled";
  const { closing } = channel;
  if (!closing) return confirmationsOf(funding, chain) < OPENING_CONFIRMATIONS ? "opening" : "open";
  if (confirmationsOf(chain.transactions.get(closing.hash), chain) === 0) return "closing";
  if (closing.by !== "node" || channel.local < DUST) return "closed";
  const sweep = closing.sweep && chain.transactions.get(closing.sweep.hash);
  return confirmationsOf(sweep, chain) > 0 ? "closed" : "locked";
};

/** Smaller amounts aren't paid out, since spending them would cost more. */
export const DUST = 6000;

/** Whether an open channel can be used for payments now. */
export const isActive = (channel: Channel, chain: Chain): boolean =>
  stateOf(channel, chain) === "open" &&
  !(findPeer(channel.peer)?.leavesEarly && confirmationsOf(fundingOf(channel, chain), chain) > OPENING_CONFIRMATIONS);

/** The position of the funding output in the chain. */
export const placeOf = (channel: Channel, chain: Chain): { height: number; index: number; output: number } => {
  const { height = 0, index = 0 } = fundingOf(channel, chain) ?? {};
  return { height: Math.max(0, height), index, output: splitPoint(channel.point).index };
};

/** The same position as one number, in decimal. */
export const idOf = (channel: Channel, chain: Chain): string => {
  const { height, index, output } = placeOf(channel, chain);
  return String((BigInt(height) << 40n) | (BigInt(index) << 16n) | BigInt(output));
};

/** The reserve that each side always keeps in the channel. */
export const reserveOf = ({ capacity }: Pick<Channel, "capacity">): number => Math.floor(capacity / 100);

export const remoteOf = ({ capacity, commitFee, local }: Channel): number => capacity - commitFee - local;

/** The amounts that can be sent to the peer, and received. */
export const outboundOf = (channel: Channel): number => Math.max(0, channel.local - reserveOf(channel));
export const inboundOf = (channel: Channel): number => Math.max(0, remoteOf(channel) - reserveOf(channel));
