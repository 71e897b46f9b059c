/**
 * A wallet's history for the page, fast: the bridge hands the daemon's messages on as they came, many at a time, and the
 * records are built here. As records they would take several times as long to cross.
 */
import type { ClientKey, StreamTransactionMessages, TransactionRecord } from "#app/constants/records.ts";

/**
 * As `wallet.streamGetTransactions`, with the records of many blocks in each call of `onTransactions`. Resolves after
 * the last of them; nothing is kept of those that were handed on.
 */
export const streamHistory = async (
  wallet: { streamTransactionMessages: StreamTransactionMessages },
  walletService: ClientKey,
  startHeight: number,
  endHeight: number,
  targetCount: number,
  onTransactions: (mined: TransactionRecord[], unmined: TransactionRecord[]) => unknown,
): Promise<void> => {
  // the page starts without the schemas
  const { readTransactionMessages } = await import("./transactionMessages.ts");
  await wallet.streamTransactionMessages(walletService, startHeight, endHeight, targetCount, async (messages) => {
    const { mined, unmined } = readTransactionMessages(messages);
    await onTransactions(mined, unmined);
  });
};
