/** What the chain says of a channel: whether it is open, and how far its closing has come. */
import type { Chain, ChainTransaction } from "#simnet/chain/chain.ts";
import type { Channel } from "./ledger.ts";
import { findPeer } from "./peers.ts";

/** Blocks until a channel can be used, and until a part closed by force comes free. */
export const OPENING_CONFIRMATIONS = 2;
export const CSV_DELAY = 4;

export type ChannelState =
  | "opening"
  | "open"
  /** The closing transaction waits for a block. */
  | "closing"
  /** Closed by force: the wallet's part is still time-locked. */
  | "locked"
  | "closed"
  /** Its funding transaction was given up. */
  | "canceled";

/** Funding output and others by transaction and index. */
export const splitPoint = (point: string): { hash: string; index: number } => {
  const [hash, index] = point.split(":");
  return { hash, index: Number(index) };
};

export const fundingOf = ({ point }: Channel, chain: Chain): ChainTransaction | undefined =>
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

/** A part of less than this isn't paid out: spending it would cost more. */
export const DUST = 6000;

/** Whether payments can go through an open channel now. */
export const isActive = (channel: Channel, chain: Chain): boolean =>
  stateOf(channel, chain) === "open" &&
  !(findPeer(channel.peer)?.leavesEarly && confirmationsOf(fundingOf(channel, chain), chain) > OPENING_CONFIRMATIONS);

/** Where the funding output lies in the chain. */
export const placeOf = (channel: Channel, chain: Chain): { height: number; index: number; output: number } => {
  const { height = 0, index = 0 } = fundingOf(channel, chain) ?? {};
  return { height: Math.max(0, height), index, output: splitPoint(channel.point).index };
};

/** The place as one number, in decimal. */
export const idOf = (channel: Channel, chain: Chain): string => {
  const { height, index, output } = placeOf(channel, chain);
  return String((BigInt(height) << 40n) | (BigInt(index) << 16n) | BigInt(output));
};

/** What each side always keeps in the channel. */
export const reserveOf = ({ capacity }: Pick<Channel, "capacity">): number => Math.floor(capacity / 100);

export const remoteOf = ({ capacity, commitFee, local }: Channel): number => capacity - commitFee - local;

/** How much can go out to the peer, and come in. */
export const outboundOf = (channel: Channel): number => Math.max(0, channel.local - reserveOf(channel));
export const inboundOf = (channel: Channel): number => Math.max(0, remoteOf(channel) - reserveOf(channel));
