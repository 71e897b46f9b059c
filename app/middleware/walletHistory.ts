/**
 * Loads a wallet's history quickly: the bridge passes the daemon's messages on unchanged, many at a time, and the
 * records are created here in the page. Passing records instead would take several times as long.
 */
import type { ClientKey, StreamTransactionMessages, TransactionRecord } from "#app/constants/records.ts";

/**
 * Like `wallet.streamGetTransactions`, but with the records of many blocks in each call of `onTransactions`. Resolves
 * after the last call; the records are not kept here.
 */
export const streamHistory = async (
  wallet: { streamTransactionMessages: StreamTransactionMessages },
  walletService: ClientKey,
  startHeight: number,
  endHeight: number,
  targetCount: number,
  onTransactions: (mined: TransactionRecord[], unmined: TransactionRecord[]) => unknown,
): Promise<void> => {
  // loaded lazily, so that the page starts without the schemas
  const { readTransactionMessages } = await import("./transactionMessages.ts");
  await wallet.streamTransactionMessages(walletService, startHeight, endHeight, targetCount, async (messages) => {
    const { mined, unmined } = readTransactionMessages(messages);
    await onTransactions(mined, unmined);
  });
};
