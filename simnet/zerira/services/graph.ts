/** `Lightning`: the graph of the network. */
import { status } from "@grpc/grpc-js";
import type { Lightning } from "#proto/gen/lnrpc_pb.ts";
import type { Functions } from "#simnet/daemon/server.ts";
import { Failure } from "#simnet/daemon/server.ts";
import { edgesOf, findRoute, inCoins, recordOf } from "../graph.ts";
import type { Unlocked } from "../unlocking.ts";
import { edgeMessage, nodeMessage, routeOf } from "./routes.ts";

/**
 * Answers questions about the network's channels and finds routes through them. Nothing is cached:
 * the edges are derived anew from the chain and the channel balances for every request. Nodes have
 * no list of their own and are known only as ends of an edge, so one without channels does not
 * appear. A route is searched over the same edges, starting at the own node, and is reported with
 * this fixed probability.
 */
const SUCCESS_PROBABILITY = 0.95;

const sumOf = (numbers: readonly number[]): number => numbers.reduce((sum, number) => sum + number, 0);

export const graphFunctions = ({ node }: Unlocked) => {
  // `node()` is called per request and not once above, because these functions are made before the
  // wallet is unlocked.
  const edges = () => edgesOf(node().chain, node().channelBalances);
  // The set drops repeated keys: the edges A-B and B-C give A, B and C.
  const keysIn = (list: ReturnType<typeof edges>) => [...new Set(list.flatMap(({ nodes }) => nodes))];

  return {
    describeGraph: () => {
      const known = edges();
      return { nodes: keysIn(known).map((key) => nodeMessage(key, node().chain)), edges: known.map(edgeMessage) };
    },
    getNetworkInfo: () => {
      const known = edges();
      const keys = keysIn(known);
      // `map` has made a new array, so sorting leaves the edges alone. The ascending order is what
      // the smallest, largest and median sizes below rely on. With an even count the median is the
      // upper middle: 10, 20, 30, 40 gives index 4 >> 1 = 2, so 30.
      const capacities = known.map(({ capacity }) => capacity).sort((a, b) => a - b);
      const total = sumOf(capacities);
      // A channel counts at both of its ends: A-B and B-C give the degrees 1, 2 and 1, on average
      // 4 / 3.
      const degrees = keys.map((key) => known.filter(({ nodes }) => nodes.includes(key)).length);
      return {
        graphDiameter: 0,
        avgOutDegree: sumOf(degrees) / keys.length,
        maxOutDegree: Math.max(...degrees),
        numNodes: keys.length,
        numChannels: known.length,
        totalNetworkCapacity: BigInt(total),
        avgChannelSize: total / known.length,
        minChannelSize: BigInt(capacities[0]),
        maxChannelSize: BigInt(capacities.at(-1) ?? 0),
        medianChannelSizeSat: BigInt(capacities[capacities.length >> 1]),
      };
    },
    getNodeInfo: ({ pubKey, includeChannels }) => {
      const own = edges().filter(({ nodes }) => nodes.includes(pubKey));
      if (own.length === 0) throw new Failure("unable to find node", status.NOT_FOUND);
      return {
        node: nodeMessage(pubKey, node().chain),
        numChannels: own.length,
        totalCapacity: BigInt(sumOf(own.map(({ capacity }) => capacity))),
        channels: includeChannels ? own.map(edgeMessage) : [],
      };
    },
    queryRoutes: ({ pubKey, amt }) => {
      const { chain, key } = node();
      const atoms = Number(amt);
      // The form of a compressed key: 02 or 03 and 64 hex digits, in capitals or not. `findRoute`
      // gets it in lower case below. Whether such a node exists shows only in the search.
      if (!/^0[23][0-9a-f]{64}$/i.test(pubKey)) throw new Failure("invalid public key", status.INVALID_ARGUMENT);
      if (atoms <= 0) throw new Failure("the amount must be positive", status.INVALID_ARGUMENT);
      const route = findRoute(edges(), chain, { from: key, to: pubKey.toLowerCase(), atoms });
      if (!route) throw new Failure(`unable to find a path to the destination that carries ${inCoins(atoms)}`);
      return { routes: [routeOf(route.map(recordOf), chain.tip.height)], successProb: SUCCESS_PROBABILITY };
    },
  } satisfies Partial<Functions<typeof Lightning>>;
};
