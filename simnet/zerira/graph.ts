/** The graph of the network's nodes and channels: the peers with theirs, and the wallets' nodes with open channels. */
import { UNIT_DIVISOR } from "#app/constants/tavrel.ts";
import type { Chain } from "#simnet/chain/chain.ts";
import { outpoint } from "#simnet/chain/transactions.ts";
import type { Channel, ChannelBalances } from "./channelBalances.ts";
import { idOf, inboundOf, isActive, outboundOf, stateOf } from "./channelState.ts";
import { findPeer, PEER_CHANNELS, PEERS } from "./peers.ts";
import type { HopRecord } from "./record.ts";

export type Edge = {
  id: string;
  point: string;
  /** Public keys of its two nodes. */
  nodes: readonly [string, string];
  capacity: number;
  /** Unix seconds. */
  since: number;
  /** Set for a wallet's channel, whose first node is the wallet's. */
  channel?: Channel;
};

/** The channels between peers were funded in the network's first blocks. */
const FIRST_FUNDING_BLOCK = 2;

const peerEdges = (chain: Chain): Edge[] =>
  PEER_CHANNELS.map(({ between: [a, b], capacity }, place) => {
    const block = chain.blocks[FIRST_FUNDING_BLOCK + place];
    return {
      id: String(BigInt(block.height) << 40n),
      point: outpoint(block.transactions[0].hash, 0),
      nodes: [PEERS[a].key, PEERS[b].key],
      capacity,
      since: block.timestamp,
    };
  });

export const edgesOf = (chain: Chain, channelBalances: ChannelBalances): Edge[] => {
  const open = channelBalances.channels().filter((channel) => stateOf(channel, chain) === "open");
  const walletEdges = open.map((channel): Edge => {
    const { point, node, peer, capacity, openedAt } = channel;
    return { id: idOf(channel, chain), point, nodes: [node, peer], capacity, since: openedAt, channel };
  });
  return [...peerEdges(chain), ...walletEdges];
};

/** A node without an alias is named by the first digits of its key. */
export const aliasOf = (key: string): string => findPeer(key)?.alias ?? key.slice(0, 20);

/** A node's fee for forwarding a payment. */
export const BASE_FEE = 1;
export const FEE_PER_MILLION = 100;
const feeFor = (atoms: number): number => BASE_FEE + Math.floor((atoms * FEE_PER_MILLION) / 1_000_000);

export type Hop = Pick<HopRecord, "to" | "atoms" | "fee"> & { edge: Edge };

export const recordOf = ({ edge, to, atoms, fee }: Hop): HopRecord => {
  return { chanId: edge.id, capacity: edge.capacity, to, atoms, fee };
};

/** Whether the channel can carry the amount when `from` sends it. */
const carries = ({ nodes, capacity, channel }: Edge, from: string, atoms: number, chain: Chain): boolean => {
  if (!channel) return atoms <= capacity;
  if (!isActive(channel, chain)) return false;
  return atoms <= (from === nodes[0] ? outboundOf(channel) : inboundOf(channel));
};

/**
 * The route with the fewest hops, or undefined when there is none. The search starts at the destination, where the
 * amount is known: every node on the way adds its fee.
 */
export const findRoute = (
  edges: readonly Edge[],
  chain: Chain,
  { from, to, atoms }: { from: string; to: string; atoms: number },
): Hop[] | undefined => {
  const onward = new Map<string, Hop | undefined>([[to, undefined]]);
  const queue = [{ node: to, atoms }];
  for (const { node, atoms } of queue) {
    for (const edge of edges) {
      const [first, second] = edge.nodes;
      if (node !== first && node !== second) continue;
      const previous = node === first ? second : first;
      if (onward.has(previous) || !carries(edge, previous, atoms, chain)) continue;
      const next = onward.get(node);
      onward.set(previous, { edge, to: node, atoms, fee: next ? atoms - next.atoms : 0 });
      if (previous === from) return follow(onward, from);
      // wallets don't forward payments of others
      if (findPeer(previous)) queue.push({ node: previous, atoms: atoms + feeFor(atoms) });
    }
  }
  return undefined;
};

const follow = (onward: ReadonlyMap<string, Hop | undefined>, from: string): Hop[] => {
  const hops: Hop[] = [];
  for (let hop = onward.get(from); hop; hop = onward.get(hop.to)) hops.push(hop);
  return hops;
};

/** An amount in whole coins, for display. */
export const inCoins = (atoms: number): string => `${atoms / UNIT_DIVISOR} TAV`;
