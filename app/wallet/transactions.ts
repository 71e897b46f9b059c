/**
 * Lists and fetches the wallet's transactions, returns and validates addresses, and decodes raw transactions locally.
 */

import type { TransactionRecord } from "#app/constants/records.ts";
import { MAX_TAV_AMOUNT } from "#app/constants/tavrel.ts";
import { hexToBytes, rawHashToHex, strHashToRaw } from "#app/helpers/byteActions.ts";
import { decodeRawTransaction } from "#app/helpers/decodedTransaction.ts";
import { required } from "#app/helpers/required.ts";
import { mappedRequest, simpleRequest } from "#app/middleware/grpcClient.ts";
import { joinMessages } from "#app/middleware/transactionMessages.ts";
import {
  formatTransaction,
  formatTransactionLists,
  formatUnminedTransaction,
  TRANSACTION_TYPES,
} from "#app/middleware/transactionRecords.ts";
import { NextAddressRequest_GapPolicy, WalletService } from "#proto/gen/walletrpc_pb.ts";
import type { CallLog } from "./callLog.ts";
import { eachMessage } from "./streams.ts";
import type { TransactionCalls } from "./surface/transactions.ts";

const { method } = WalletService;

type HistoryCalls = Pick<TransactionCalls, "streamGetTransactions" | "streamTransactionMessages">;

/**
 * Shared by both streams, so that the formatted and the unconverted history ask for the same range
 * in the same way.
 */
const historyRequest = (startingBlockHeight: number, endingBlockHeight: number, targetTransactionCount: number) => ({
  startingBlockHeight,
  endingBlockHeight,
  targetTransactionCount,
});

/**
 * Formats each message as it arrives, so no more than one message's records are held here at a
 * time.
 */
const eachTransactionList: HistoryCalls["streamGetTransactions"] = (key, start, end, targetCount, take) =>
  eachMessage(key, method.getTransactions, historyRequest(start, end, targetCount), (message) => {
    const { mined, unmined } = formatTransactionLists(message);
    // The result is returned, not dropped, so that a promise from `take` reaches `eachMessage`.
    return take(mined, unmined);
  });

/** Large enough to keep the number of messages to the page low, small enough to show the first records soon. */
const BATCH_BYTES = 256 * 1024;

/**
 * Joins encoded messages until they reach `BATCH_BYTES`. With three messages of 100 KiB, the first
 * two only add up to 200 KiB; the third makes 300 KiB, which is over the 256 KiB limit, and all
 * three go out together. A batch can thus exceed the limit by part of its last message.
 */
const eachMessageBatch: HistoryCalls["streamTransactionMessages"] = async (key, start, end, targetCount, take) => {
  let batch: Uint8Array[] = [];
  let size = 0;
  const send = () => {
    const messages = joinMessages(batch);
    // Reset before `take` is called: a message that arrives while `take` is still pending starts a
    // new batch, and nothing is sent twice.
    batch = [];
    size = 0;
    return take(messages);
  };
  const collect = (message: Uint8Array) => {
    batch.push(message);
    size += message.length;
    // `undefined` while the batch is still filling; otherwise the result of `take`, so that
    // `eachMessage` receives its promise.
    return size < BATCH_BYTES ? undefined : send();
  };
  // Takes the place of decoding: the schema is ignored and the bytes stay as received.
  const asSent = (_schema: unknown, bytes: Buffer) => bytes;
  await eachMessage(key, method.getTransactions, historyRequest(start, end, targetCount), collect, asSent);
  // Sends what is left below the limit, which would otherwise be lost. An empty history leaves the
  // size at 0, so `take` is not called at all. If the stream fails, the line above throws and the
  // remainder is dropped.
  if (size > 0) await send();
};

/**
 * Calls to the daemon and purely local functions share the returned object: decoding and
 * formatting need no `ClientKey`.
 */
export const transactionCalls = ({ withLog, withLogNoResponseData, withLogNoData }: CallLog): TransactionCalls => {
  // Kept in a constant because `getTransactions` is built on it and thereby passes through the
  // same log wrapper.
  const streamGetTransactions = withLogNoData(eachTransactionList, "Get Transactions");
  return {
    streamGetTransactions,
    streamTransactionMessages: withLogNoData(eachMessageBatch, "Get Transactions"),
    // Gathers the whole stream before it resolves. If the stream fails, the call rejects and the
    // records gathered so far are discarded.
    getTransactions: async (key, startHeight, endHeight, targetCount = 0) => {
      const mined: TransactionRecord[] = [];
      const unmined: TransactionRecord[] = [];
      await streamGetTransactions(key, startHeight, endHeight, targetCount, (newlyMined, newlyUnmined) => {
        // Pushed one by one, since spreading a very long list into the arguments of `push` can
        // overflow the stack.
        for (const record of newlyMined) mined.push(record);
        for (const record of newlyUnmined) unmined.push(record);
      });
      return { mined, unmined };
    },
    // the answer does not contain the block's height, so the record has none
    getTransaction: async (key, txHash) =>
      mappedRequest(
        key,
        method.getTransaction,
        { transactionHash: strHashToRaw(txHash) },
        ({ transaction, blockHash }) =>
          formatTransaction(
            { height: -1, hash: blockHash.length ? blockHash : null },
            required(transaction, "transaction in the answer"),
            -1,
          ),
      ),
    publishUnminedTransactions: withLog(
      (key) => mappedRequest(key, method.publishUnminedTransactions, {}, () => undefined),
      "Publish Unmined Transactions",
    ),
    committedTickets: withLogNoData(
      (key, tickets) =>
        mappedRequest(key, method.committedTickets, { tickets }, ({ ticketaddressesList }) => ({
          ticketAddresses: ticketaddressesList.map(({ ticket, address }) => ({
            ticket: rawHashToHex(ticket),
            address,
          })),
        })),
      "Committed Tickets",
    ),
    getNextAddress: withLogNoResponseData(
      (key, account, kind = 0) =>
        simpleRequest(key, method.nextAddress, {
          account,
          kind,
          gapPolicy: NextAddressRequest_GapPolicy.WRAP,
        }),
      "Get Next Address",
    ),
    validateAddress: withLogNoData(
      (key, address) => simpleRequest(key, method.validateAddress, { address }),
      "Validate Address",
    ),
    listUnspentOutputs: withLogNoData(
      (key, account, onOutput) =>
        eachMessage(
          key,
          method.unspentOutputs,
          { account, targetAmount: BigInt(MAX_TAV_AMOUNT), requiredConfirmations: 1 },
          ({ amount, transactionHash, outputIndex }) => {
            // The braces discard the result, so a promise returned by `onOutput` is not waited
            // for.
            onOutput({ amount, txHash: rawHashToHex(transactionHash), outpointIndex: outputIndex });
          },
        ),
      "Get Unspent Outputs",
    ),
    decodeRawTransaction,
    // a decoding error is thrown synchronously, not as a rejection
    decodeTransactionLocal: (transaction, chainParams) =>
      Promise.resolve(
        decodeRawTransaction(typeof transaction === "string" ? hexToBytes(transaction) : transaction, chainParams),
      ),
    formatTransaction,
    formatUnminedTransaction,
    TRANSACTION_TYPES,
  };
};
