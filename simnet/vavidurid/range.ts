/** The blocks of a transaction list, and their order. */
import { status } from "@grpc/grpc-js";
import { rawHashToHex } from "#app/helpers/byteActions.ts";
import type { GetTicketsRequest, GetTransactionsRequest } from "#proto/gen/walletrpc_pb.ts";
import type { Chain } from "#simnet/chain/chain.ts";
import { Failure } from "#simnet/daemon/server.ts";

type Bounds = Pick<
  GetTransactionsRequest | GetTicketsRequest,
  "startingBlockHash" | "startingBlockHeight" | "endingBlockHash" | "endingBlockHeight"
>;

/** The height of unmined transactions. */
const UNMINED = -1;

/**
 * The heights from start to end, in descending order if the start is above the end. Unmined transactions count as newer
 * than all blocks. Without any bounds, everything is listed.
 */
export const heights = (
  chain: Chain,
  tip: number,
  bounds: Bounds,
): { blocks: number[]; unmined?: "first" | "last" } => {
  const bound = (hash: Uint8Array, height: number): number => {
    if (hash.length === 0) return height;
    const block = chain.blockByHash(rawHashToHex(hash));
    if (!block) throw new Failure("block is not in the main chain", status.NOT_FOUND);
    return block.height;
  };
  const start = bound(bounds.startingBlockHash, bounds.startingBlockHeight);
  const end = bound(bounds.endingBlockHash, bounds.endingBlockHeight) || (start === 0 ? UNMINED : 0);
  if (start === UNMINED && end === UNMINED) return { blocks: [], unmined: "first" };
  // a request that continues after the newest block must not return that block again
  if (start > tip && end >= tip) return { blocks: [] };
  const [from, to] = [start, end].map((height) => (height < 0 ? tip : Math.min(height, tip)));
  const blocks = Array.from({ length: Math.abs(to - from) + 1 }, (_, i) => (from <= to ? from + i : from - i));
  return { blocks, unmined: start === UNMINED ? "first" : end === UNMINED ? "last" : undefined };
};
