/** `Lightning`: the node itself, and the account's coins that are in no channel. */
import { status } from "@grpc/grpc-js";
import { rawHashToHex, rawToHex } from "#app/helpers/byteActions.ts";
import { AddressType, type Lightning } from "#proto/gen/lnrpc_pb.ts";
import type { Functions } from "#simnet/daemon/server.ts";
import { Failure } from "#simnet/daemon/server.ts";
import { isActive, stateOf } from "../channelState.ts";
import { aliasOf } from "../graph.ts";
import type { LightningNode } from "../node.ts";
import { PEERS, requestOf } from "../peers.ts";
import type { Unlocked } from "../unlocking.ts";

/** The number of status requests until a started node is ready, while it loads its graph. */
const STARTING_POLLS = 2;
/**
 * The scale for the reported lag behind the tip, not a number of blocks really processed. The
 * first report already has a third of it done.
 */
const PRUNED_BLOCKS = 150;

const COFFEE_ATOMS = 350_000;

/** Instructions in the log for a person who tries the node. */
const printHints = ({ print, network }: LightningNode): void => {
  // Each peer is printed as key@address, the usual form for connecting to a Lightning node.
  for (const { alias, key, address } of PEERS) print("INF", `Peer ${alias}: ${key}@${address}`);
  // Takes the second entry of `PEERS`, so the list must keep at least two.
  const invoice = requestOf(PEERS[1], network.name, { atoms: COFFEE_ATOMS, description: "A cup of coffee" });
  print("INF", `An invoice to pay, over a channel with any peer: ${invoice}`);
};

export const nodeFunctions = ({ node }: Unlocked) => {
  // Counts requests per node object, so a newly built node starts from zero. The weak keys do not
  // keep a discarded node in memory.
  const polls = new WeakMap<object, number>();

  /** A node that has just started reports its progress. */
  const progress = () => {
    const { chain, print } = node();
    const count = polls.get(node()) ?? 0;
    polls.set(node(), count + 1);
    const target = chain.tip.height;
    // With 2 polls the share still missing is 2/3, then 1/3, then 0 for good. Against 150 blocks,
    // the reported height is 100 below the tip, then 50 below, then the tip itself. `serverActive`
    // therefore turns true at the third request.
    const missing = Math.max(0, STARTING_POLLS - count) / (STARTING_POLLS + 1);
    const height = target - Math.ceil(PRUNED_BLOCKS * missing);
    // The count equals `STARTING_POLLS` exactly once for a node, at the first request that finds
    // it ready, so the hints are not printed again.
    if (missing > 0) print("INF", `Pruning the channel graph: block ${height} of ${target}`);
    else if (count === STARTING_POLLS) printHints(node());
    return {
      serverActive: missing === 0,
      routerPruneTarget: BigInt(target),
      routerPruneHeight: BigInt(height),
    };
  };

  return {
    // Asking has a side effect: the answer includes `progress()`, so every call counts as one poll
    // and moves a starting node closer to ready.
    getInfo: () => {
      const { chain, key, network, connections } = node();
      const channels = node().channels();
      const states = channels.map((channel) => stateOf(channel, chain));
      // The inactive channels below are the open ones minus these: 5 open with 3 active leaves 2.
      // That holds only as long as `isActive` is true for no channel whose state is other than
      // "open".
      const numActiveChannels = channels.filter((channel) => isActive(channel, chain)).length;
      // The colour is taken from the key after its two-digit prefix: 02a1b2c3... gives #a1b2c3.
      return {
        version: "0.9.0",
        commitHash: "",
        identityPubkey: key,
        alias: aliasOf(key),
        color: `#${key.slice(2, 8)}`,
        numPendingChannels: states.filter((state) => ["opening", "closing", "locked"].includes(state)).length,
        numActiveChannels,
        numInactiveChannels: states.filter((state) => state === "open").length - numActiveChannels,
        numPeers: connections.size,
        blockHeight: chain.tip.height,
        blockHash: chain.tip.hash,
        bestHeaderTimestamp: BigInt(chain.tip.timestamp),
        syncedToChain: true,
        syncedToGraph: true,
        testnet: network.name === "testnet",
        ...progress(),
      };
    },
    walletBalance: async () => {
      // The total is the plain sum of both parts, so no coin may be counted in both.
      const { spendable, unconfirmed } = await node().wallet.balance(1);
      return { confirmedBalance: spendable, unconfirmedBalance: unconfirmed, totalBalance: spendable + unconfirmed };
    },
    getTransactions: async ({ startHeight, endHeight }) => {
      const { wallet, chain } = node();
      const found = await wallet.transactions(startHeight, endHeight);
      // The block that holds a transaction counts as its first confirmation: at tip 100, block 100
      // gives 1 and block 98 gives 3. Without a block the count is 0, and the block's hash and
      // height stay unset.
      return {
        transactions: found.map(({ details, block }) => ({
          txHash: rawHashToHex(details.hash),
          amount: wallet.amountOf(details),
          numConfirmations: block ? chain.tip.height - block.height + 1 : 0,
          blockHash: block?.hash,
          blockHeight: block?.height,
          timeStamp: details.timestamp,
          totalFees: details.fee,
          destAddresses: details.credits.map(({ address }) => address),
          rawTxHex: rawToHex(details.transaction),
        })),
      };
    },
    newAddress: async ({ type }) => {
      // Other address types are refused, not answered with an address of a different kind than
      // requested.
      if (type !== AddressType.PUBKEY_HASH) throw new Failure("unknown address type", status.INVALID_ARGUMENT);
      return { address: await node().wallet.newAddress() };
    },
    sendCoins: async ({ addr, amount }) => {
      if (amount <= 0n) throw new Failure("the amount must be positive", status.INVALID_ARGUMENT);
      // The payment is passed as a function, so it begins when `spendInTurn` calls it and not
      // while the arguments are evaluated.
      const txid = await node().spendInTurn(() => node().wallet.pay({ address: addr, atoms: Number(amount) }));
      return { txid };
    },
  } satisfies Partial<Functions<typeof Lightning>>;
};
