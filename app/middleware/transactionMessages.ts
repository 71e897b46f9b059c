import { BinaryReader } from "@bufbuild/protobuf/wire";
import type { TransactionLists } from "#app/constants/records.ts";
import { GetTransactionsResponseSchema } from "#proto/gen/walletrpc_pb.ts";
import { readRaw } from "./plainRecord.ts";
import { formatTransactionLists } from "./transactionRecords.ts";

/** Decodes several messages of the daemon's transaction stream, each preceded by its length. */
export const readTransactionMessages = (messages: Uint8Array): TransactionLists => {
  const lists: TransactionLists = { mined: [], unmined: [] };
  for (const reader = new BinaryReader(messages); reader.pos < reader.len; ) {
    const { mined, unmined } = formatTransactionLists(readRaw(GetTransactionsResponseSchema, reader.bytes()));
    for (const record of mined) lists.mined.push(record);
    for (const record of unmined) lists.unmined.push(record);
  }
  return lists;
};
