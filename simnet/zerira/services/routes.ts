/** Converts routes and channels of the graph to messages of the schema. */
import type { MessageInitShape } from "@bufbuild/protobuf";
import type { ChannelEdgeSchema, LightningNodeSchema, RouteSchema, RoutingPolicySchema } from "#proto/gen/lnrpc_pb.ts";
import type { Chain } from "#simnet/chain/chain.ts";
import { aliasOf, BASE_FEE, type Edge, FEE_PER_MILLION } from "../graph.ts";
import { findPeer } from "../peers.ts";
import type { HopRecord } from "../record.ts";

/** The number of blocks that each hop adds to a payment's time lock. */
const TIME_LOCK_DELTA = 80;

/**
 * BigInt throws a RangeError for a fraction, so the amounts have to be whole atoms before they get
 * here.
 */
const inMAtoms = (atoms: number): bigint => BigInt(atoms) * 1000n;

/**
 * A hop's `atoms` still include its own fee, so what it forwards is `atoms - fee`. With atoms of
 * 1003, 1001 and 1000 and fees of 2, 1 and 0, the hops forward 1001, 1000 and 1000, and the total
 * fee is 1003 - 1000 = 3. Both sums agree only while the last hop's fee is 0.
 */
export const routeOf = (hops: readonly HopRecord[], height: number): MessageInitShape<typeof RouteSchema> => {
  // An empty route gives zero amounts, and its time lock is the height itself.
  const totalAmt = hops[0]?.atoms ?? 0;
  const totalFees = totalAmt - (hops.at(-1)?.atoms ?? 0);
  // The lock shrinks by one delta with each hop. For three hops at height 500 the total is 740,
  // and the expiries are 660, 580 and 500.
  const lockAt = (place: number) => height + TIME_LOCK_DELTA * (hops.length - place);
  return {
    totalTimeLock: lockAt(0),
    totalFees: BigInt(totalFees),
    totalAmt: BigInt(totalAmt),
    totalFeesMAtoms: inMAtoms(totalFees),
    totalAmtMAtoms: inMAtoms(totalAmt),
    hops: hops.map(({ chanId, capacity, to, atoms, fee }, place) => ({
      chanId,
      chanCapacity: BigInt(capacity),
      amtToForward: BigInt(atoms - fee),
      amtToForwardMAtoms: inMAtoms(atoms - fee),
      fee: BigInt(fee),
      feeMAtoms: inMAtoms(fee),
      expiry: lockAt(place + 1),
      pubKey: to,
    })),
  };
};

/**
 * Built from the channel alone, without a direction, so both ends announce the same fees and
 * limits.
 */
const policyOf = ({ capacity, since }: Edge): MessageInitShape<typeof RoutingPolicySchema> => ({
  timeLockDelta: TIME_LOCK_DELTA,
  minHtlc: 1000n,
  feeBaseMAtoms: BigInt(BASE_FEE * 1000),
  feeRateMilliMAtoms: BigInt(FEE_PER_MILLION),
  maxHtlcMAtoms: inMAtoms(capacity),
  lastUpdate: since,
});

export const edgeMessage = (edge: Edge): MessageInitShape<typeof ChannelEdgeSchema> => ({
  channelId: edge.id,
  chanPoint: edge.point,
  lastUpdate: edge.since,
  node1Pub: edge.nodes[0],
  node2Pub: edge.nodes[1],
  capacity: BigInt(edge.capacity),
  node1Policy: policyOf(edge),
  node2Policy: policyOf(edge),
});

/**
 * The colour skips the key's first two characters: a key that starts with 02a1b2c3 gets #a1b2c3. A
 * key without a known peer has an empty address list.
 */
export const nodeMessage = (key: string, { tip }: Chain): MessageInitShape<typeof LightningNodeSchema> => {
  const address = findPeer(key)?.address;
  return {
    lastUpdate: tip.timestamp,
    pubKey: key,
    alias: aliasOf(key),
    addresses: address ? [{ network: "tcp", addr: address }] : [],
    color: `#${key.slice(2, 8)}`,
  };
};
