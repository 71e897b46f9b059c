/** Lists and fetches the wallet's transactions, gives and checks addresses, and decodes raw transactions by itself. */
import type { ClientKey, DecodedTransactionRecord, OutputScript, TransactionRecord } from "#app/constants/records.ts";
import { type ChainParams, MAX_TAV_AMOUNT } from "#app/constants/tavrel.ts";
import { hexToBytes, rawHashToHex, strHashToRaw } from "#app/helpers/byteActions.ts";
import { decodeRawTransaction as decode } from "#app/helpers/msgTx.ts";
import { extractPkScriptAddrs } from "#app/helpers/scripts.ts";
import { addrFromSStxPkScrCommitment } from "#app/helpers/tickets.ts";
import { mappedRequest, simpleRequest } from "#app/middleware/grpcClient.ts";
import { eachMessage } from "#app/middleware/streams.ts";
import { NextAddressRequest_GapPolicy, WalletService } from "#proto/gen/walletrpc_pb.ts";
import type { CallLog } from "./callLog.ts";
import type { TransactionCalls } from "./surface.ts";
import { formatTransaction, formatUnminedTransaction, TRANSACTION_TYPES } from "./transactionRecords.ts";

const { method } = WalletService;

const eachTransactionList = (
  key: ClientKey,
  startingBlockHeight: number,
  endingBlockHeight: number,
  targetTransactionCount: number | undefined,
  take: (mined: TransactionRecord[], unmined: TransactionRecord[]) => unknown,
) =>
  eachMessage(
    key,
    method.getTransactions,
    { startingBlockHeight, endingBlockHeight, targetTransactionCount },
    ({ minedTransactions: block, unminedTransactionsList }) => {
      const mined = block?.transactionsList.map((details, index) => formatTransaction(block, details, index));
      take(mined ?? [], unminedTransactionsList.map(formatUnminedTransaction));
    },
  );

/** Non-standard scripts at odd places may be ticket commitments, which name the address a ticket returns to. */
const outputScript = (script: Uint8Array, position: number, chainParams: ChainParams): OutputScript => {
  const classified = extractPkScriptAddrs(0, script, chainParams);
  if (classified.scriptClass !== 0 || position % 2 === 0) return classified;
  const { address, error } = addrFromSStxPkScrCommitment(script, chainParams);
  return address && !error ? { address, scriptClass: 0, requiredSig: 0 } : classified;
};

export const decodeRawTransaction = (transaction: Uint8Array, chainParams: ChainParams): DecodedTransactionRecord => {
  if (!(transaction instanceof Uint8Array)) throw new Error("rawtx requested for decoding is not an acceptable object");
  if (!chainParams) throw new Error("chainParams can not be undefined");
  const decoded = decode(transaction);
  return {
    ...decoded,
    outputs: decoded.outputs.map((output, position) => ({
      ...output,
      decodedScript: outputScript(output.script, position, chainParams),
    })),
  };
};

export const transactionCalls = ({ withLog, withLogNoResponseData, withLogNoData }: CallLog): TransactionCalls => {
  const streamGetTransactions = withLogNoData(eachTransactionList, "Get Transactions");
  return {
    streamGetTransactions,
    getTransactions: async (key, startHeight, endHeight, targetCount) => {
      const mined: TransactionRecord[] = [];
      const unmined: TransactionRecord[] = [];
      await streamGetTransactions(key, startHeight, endHeight, targetCount, (newlyMined, newlyUnmined) => {
        for (const record of newlyMined) mined.push(record);
        for (const record of newlyUnmined) unmined.push(record);
      });
      return { mined, unmined };
    },
    // the answer does not tell the block's height, so the record has none
    getTransaction: async (key, txHash) =>
      mappedRequest(
        key,
        method.getTransaction,
        { transactionHash: strHashToRaw(txHash) },
        ({ transaction, blockHash }) =>
          formatTransaction({ height: -1, hash: blockHash.length ? blockHash : null }, transaction!, -1),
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
            onOutput({ amount, txHash: rawHashToHex(transactionHash), outpointIndex: outputIndex });
          },
        ),
      "Get Unspent Outputs",
    ),
    decodeRawTransaction,
    // raises at once what keeps it from decoding
    decodeTransactionLocal: (transaction, chainParams) =>
      Promise.resolve(
        decodeRawTransaction(typeof transaction === "string" ? hexToBytes(transaction) : transaction, chainParams),
      ),
    formatTransaction,
    formatUnminedTransaction,
    TRANSACTION_TYPES,
  };
};
