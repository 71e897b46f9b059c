/** Looks for a transaction that no list on the page holds. */
import { normalizeTx } from "#app/actions/transactionNormalizing.ts";
import { wallet } from "#app/bridge.ts";
import type { ClientKey, TransactionRecord } from "#app/constants/records.ts";
import { streamHistory } from "#app/middleware/walletHistory.ts";
import type { NormalizedWalletTransaction } from "#app/reducers/grpc.ts";
import { currentBlockHeight, walletService } from "#app/selectors/index.ts";
import { type Command, WalletClosed } from "#app/store/index.ts";

/** What the wallet says of a transaction that is not its own. */
const STRANGER = /item does not exist|NOT_FOUND/;

const ask = async (service: ClientKey, txHash: string): Promise<TransactionRecord | undefined> => {
  try {
    return await wallet.getTransaction(service, txHash);
  } catch (error) {
    if (STRANGER.test(String(error))) return undefined;
    throw error;
  }
};

/**
 * The wallet's answer to one hash leaves the block's height out; the history has it. Reading that can take a moment, so
 * it ends as soon as the transaction has come, or when nobody waits any more.
 */
const searchHistory = async (
  service: ClientKey,
  txHash: string,
  tip: number,
  signal: AbortSignal,
): Promise<TransactionRecord | undefined> => {
  let found: TransactionRecord | undefined;
  const look = (mined: TransactionRecord[]) => {
    signal.throwIfAborted();
    found = mined.find((record) => record.txHash === txHash);
    if (found) throw new Error("the transaction was found");
  };
  try {
    await streamHistory(wallet, service, tip, 1, 0, look);
  } catch (error) {
    if (error instanceof WalletClosed) throw error;
    // what the wallet said of the transaction is shown all the same
  }
  return found;
};

/** Nothing for a transaction that the wallet does not know. */
export const findTransaction =
  (txHash: string, signal: AbortSignal): Command<NormalizedWalletTransaction | undefined> =>
  async (dispatch, getState) => {
    const service = walletService(getState())!;
    const known = await ask(service, txHash);
    if (!known) return undefined;
    const isMined = known.blockHash !== null;
    const listed = isMined
      ? await searchHistory(service, txHash, currentBlockHeight(getState()) ?? 0, signal)
      : undefined;
    const record = await dispatch(normalizeTx(listed ?? known));
    return { ...record, isPending: !isMined };
  };
