/** The messages of the daemon's transaction stream on their way from the bridge to the page, many at a time. */
import type { TransactionLists } from "#app/constants/records.ts";
import { GetTransactionsResponseSchema } from "#proto/gen/walletrpc_pb.ts";
import { readRaw } from "./plainRecord.ts";
import { formatTransactionLists } from "./transactionRecords.ts";

/** Each message is preceded by its length, in as many bytes. */
const LENGTH_BYTES = 4;

export const joinMessages = (messages: readonly Uint8Array[]): Uint8Array => {
  const joined = new Uint8Array(messages.reduce((size, { length }) => size + LENGTH_BYTES + length, 0));
  const view = new DataView(joined.buffer);
  let at = 0;
  for (const message of messages) {
    view.setUint32(at, message.length);
    joined.set(message, at + LENGTH_BYTES);
    at += LENGTH_BYTES + message.length;
  }
  return joined;
};

export const readTransactionMessages = (joined: Uint8Array): TransactionLists => {
  const lists: TransactionLists = { mined: [], unmined: [] };
  const view = new DataView(joined.buffer, joined.byteOffset);
  for (let at = 0; at < joined.length; ) {
    const start = at + LENGTH_BYTES;
    const end = start + view.getUint32(at);
    const message = readRaw(GetTransactionsResponseSchema, joined.subarray(start, end));
    const { mined, unmined } = formatTransactionLists(message);
    for (const record of mined) lists.mined.push(record);
    for (const record of unmined) lists.unmined.push(record);
    at = end;
  }
  return lists;
};
