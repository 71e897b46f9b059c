/** Converts the wallet's transactions and blocks to gRPC messages. */
import type { MessageInitShape } from "@bufbuild/protobuf";
import { strHashToRaw } from "#app/helpers/byteActions.ts";
import type { BlockDetailsSchema, TransactionDetailsSchema } from "#proto/gen/walletrpc_pb.ts";
import { TransactionDetails_TransactionType as Type } from "#proto/gen/walletrpc_pb.ts";
import type { TransactionKind } from "#simnet/chain/transactions.ts";
import type { WalletTransaction } from "./history.ts";
import type { Wallet } from "./wallet.ts";

/**
 * The record type requires an entry for each kind, so a new transaction kind fails to compile
 * until it is mapped here. encode.ts reads the same table, which keeps both encoders in agreement.
 */
export const TYPES: Record<TransactionKind, Type> = {
  regular: Type.REGULAR,
  ticket: Type.TICKET_PURCHASE,
  vote: Type.VOTE,
  revocation: Type.REVOCATION,
  coinbase: Type.COINBASE,
};

/**
 * A field changed here must change in `writeTransaction` too, which writes the same message by
 * hand. Amounts are plain numbers in the history and become 64-bit fields through `BigInt`, which
 * throws on a fraction. Debits and credits cover the wallet's own inputs and outputs only, so
 * their indexes can have gaps: a lone credit may carry index 2.
 */
export const transactionDetails = ({
  chain,
  debits,
  credits,
  fee,
}: WalletTransaction): MessageInitShape<typeof TransactionDetailsSchema> => ({
  hash: strHashToRaw(chain.hash),
  transaction: chain.raw,
  debits: debits.map(({ index, account, amount }) => ({
    index,
    previousAccount: account,
    previousAmount: BigInt(amount),
  })),
  credits: credits.map(({ index, value, script, owner }) => ({
    index,
    account: owner.account,
    internal: owner.branch === 1,
    amount: BigInt(value),
    address: owner.address,
    outputScript: script,
  })),
  fee: BigInt(fee),
  timestamp: BigInt(chain.timestamp),
  transactionType: TYPES[chain.kind],
});

/** A block with the wallet's transactions in it. */
export const blockDetails = (
  { network, history }: Wallet,
  height: number,
): MessageInitShape<typeof BlockDetailsSchema> => {
  // The height must belong to an existing block, or this destructuring throws. A block without
  // wallet transactions still gives a message, with an empty list.
  const { hash, previousHash, timestamp } = network.chain.blocks[height];
  return {
    hash: strHashToRaw(hash),
    height,
    timestamp: BigInt(timestamp),
    transactions: history.at(height).map(transactionDetails),
    approvesParent: true,
    prevBlock: strHashToRaw(previousHash),
  };
};
