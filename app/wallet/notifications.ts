/** The notification streams of an open wallet, and message signing. */
import type { TransactionNotification } from "#app/constants/records.ts";
import { rawHashToHex, rawToHex } from "#app/helpers/byteActions.ts";
import { mappedRequest, simpleRequest } from "#app/middleware/grpcClient.ts";
import type { RawRecord } from "#app/middleware/plainRecord.ts";
import { formatTransaction, formatUnminedTransaction } from "#app/middleware/transactionRecords.ts";
import {
  MessageVerificationService,
  type TransactionNotificationsResponseSchema,
  WalletService,
} from "#proto/gen/walletrpc_pb.ts";
import type { CallLog } from "./callLog.ts";
import { streamedRequest } from "./streams.ts";
import type { NotificationCalls } from "./surface/notifications.ts";

/**
 * Used for the streams and for signing. Verification belongs to a service of its own, named in
 * full below.
 */
const { method } = WalletService;

/**
 * Converts one streamed message into the page's record; empty lists stay empty arrays. A mined
 * transaction is formatted with its whole raw block and its position in that block's list, so the
 * list must not be filtered or sorted before. Where a function is handed straight to map, it also
 * receives the index and the list, so a second parameter added to rawHashToHex or
 * formatUnminedTransaction would be filled with them unnoticed.
 */
const formatNotification = (
  message: RawRecord<typeof TransactionNotificationsResponseSchema>,
): TransactionNotification => ({
  attachedBlocks: message.attachedBlocksList.map((block) => ({
    hash: rawHashToHex(block.hash),
    height: block.height,
    timestamp: block.timestamp,
    approvesParent: block.approvesParent,
    prevBlock: rawHashToHex(block.prevBlock),
    transactions: block.transactionsList.map((details, index) => formatTransaction(block, details, index)),
  })),
  detachedBlocks: message.detachedBlocksList.map(rawHashToHex),
  detachedBlockHeaders: message.detachedBlockHeadersList.map(({ hash, height, timestamp, prevBlock }) => ({
    hash: rawHashToHex(hash),
    height,
    timestamp,
    prevBlock: rawHashToHex(prevBlock),
  })),
  unminedTransactions: message.unminedTransactionsList.map(formatUnminedTransaction),
  unminedTransactionHashes: message.unminedTransactionHashesList.map(rawHashToHex),
});

/**
 * Signatures leave as hex but verifyMessage reads base64, so a caller has to convert between the
 * two. Buffer.from doesn't throw on malformed base64. In signMessages each reply has its own error
 * next to its signature, so a fulfilled call doesn't mean that every message was signed; and only
 * the address and the message of each entry are copied into the request.
 */
export const notificationCalls = ({ withLog, withLogNoData }: CallLog): NotificationCalls => ({
  transactionNotifications: withLog(
    async (key) => streamedRequest(key, method.transactionNotifications, {}, formatNotification),
    "Get Transaction Notifications",
  ),
  accountNotifications: withLog(
    async (key) => streamedRequest(key, method.accountNotifications, {}),
    "Get Account Notifications",
  ),
  signMessage: withLogNoData(
    async (key, address, message) =>
      mappedRequest(key, method.signMessage, { address, message }, ({ signature }) => ({
        signature: rawToHex(signature),
      })),
    "Sign Message",
  ),
  signMessages: withLogNoData(
    async (key, messages) =>
      mappedRequest(
        key,
        method.signMessages,
        { messages: messages.map(({ address, message }) => ({ address, message })) },
        ({ repliesList }) => ({
          replies: repliesList.map(({ signature, error }) => ({ signature: rawToHex(signature), error })),
        }),
      ),
    "Sign Messages",
  ),
  verifyMessage: withLogNoData(
    async (key, address, message, signature) =>
      simpleRequest(key, MessageVerificationService.method.verifyMessage, {
        address,
        message,
        signature: new Uint8Array(Buffer.from(signature, "base64")),
      }),
    "Verify Message",
  ),
});
