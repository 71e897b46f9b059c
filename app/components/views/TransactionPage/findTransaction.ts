/** Finds a transaction that is in none of the page's lists. */
import { logError } from "#app/actions/core/errorLog.ts";
import { normalizeTx } from "#app/actions/transactions/transactionNormalizing.ts";
import { wallet } from "#app/bridge.ts";
import type { ClientKey, TransactionRecord } from "#app/constants/records.ts";
import { hasReason } from "#app/helpers/errors.ts";
import { streamHistory } from "#app/middleware/walletHistory.ts";
import type { NormalizedWalletTransaction } from "#app/reducers/grpc/normalizedTransactions.ts";
import { currentBlockHeight, requireWalletService } from "#app/selectors/index.ts";
import { type Command, WalletClosed } from "#app/store/index.ts";

const ask = async (service: ClientKey, txHash: string): Promise<TransactionRecord | undefined> => {
  try {
    return await wallet.getTransaction(service, txHash);
  } catch (error) {
    if (hasReason(error, "NOT_FOUND")) return undefined;
    throw error;
  }
};

/** Returns undefined for a transaction that the wallet does not know. A mined one has no height. */
export const findTransaction =
  (txHash: string): Command<NormalizedWalletTransaction | undefined> =>
  async (dispatch, getState) => {
    const known = await ask(requireWalletService(getState()), txHash);
    return known && { ...(await dispatch(normalizeTx(known))), isPending: known.blockHash === null };
  };

/**
 * The same with the height of its block, which only the history contains. Reading that can take a while, so it stops
 * when the transaction is found or the page is closed. Returns undefined when the history can't be read.
 */
export const findInHistory =
  (txHash: string, signal: AbortSignal): Command<NormalizedWalletTransaction | undefined> =>
  async (dispatch, getState) => {
    let found: TransactionRecord | undefined;
    const look = (mined: TransactionRecord[]) => {
      signal.throwIfAborted();
      found = mined.find((record) => record.txHash === txHash);
      if (found) throw new Error("the transaction was found");
    };
    try {
      await streamHistory(wallet, requireWalletService(getState()), currentBlockHeight(getState()) ?? 0, 1, 0, look);
    } catch (error) {
      if (error instanceof WalletClosed) throw error;
      if (!found && !signal.aborted) logError("The wallet's history could not be searched", error);
    }
    return found && dispatch(normalizeTx(found));
  };
