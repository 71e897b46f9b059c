/**
 * Corrects the lists after blocks were taken back: transactions may stand in another block, in none, or be gone. A ticket
 * whose vote is gone has not voted.
 */
import { wallet } from "#app/bridge.ts";
import { strHashToRaw } from "#app/helpers/byteActions.ts";
import { walletService } from "#app/selectors/index.ts";
import type { Command } from "#app/store/index.ts";
import { inTurn } from "./inTurn.ts";
import { divideTransactions, normalizeBatchTx } from "./transactionNormalizing.ts";
import { withFeeStatus } from "./transactionPaging.ts";

/** Compares what is loaded from this height on, and what waits for a block, with what the daemon holds. */
export const reviseTransactions =
  (fromHeight: number): Command =>
  (dispatch, _getState, session) =>
    inTurn(session, "transactions", () => dispatch(revise(Math.max(1, fromHeight))));

const revise =
  (fromHeight: number): Command =>
  async (dispatch, getState) => {
    const service = walletService(getState())!;
    // in this order, none is missed that gets into a block meanwhile
    const { unmined } = await wallet.getTransactions(service, -1, -1, 0);
    const { height } = await wallet.bestBlock(service);
    const { mined } = await wallet.getTransactions(service, fromHeight, Math.max(fromHeight, height), 0);
    const held = new Map([...unmined, ...mined].map((record) => [record.txHash, record]));

    const { regularTransactions, stakeTransactions } = getState().grpc;
    const doubtful = [...regularTransactions, ...stakeTransactions].filter(
      (record) => record.isPending || record.height >= fromHeight,
    );
    const gone = doubtful.filter(({ txHash }) => !held.has(txHash)).map(({ txHash }) => txHash);
    const moved = doubtful.flatMap((record) => {
      const now = held.get(record.txHash);
      return now && now.height !== record.height ? [now] : [];
    });
    const isChanged = new Set([...gone, ...moved.map(({ txHash }) => txHash)]);
    if (isChanged.size === 0) return;
    const isGone = new Set(gone);
    const tickets = [...stakeTransactions].flatMap(({ txHash, blockHash, ticketTx, spenderHash }) =>
      isGone.has(spenderHash ?? "") && !isChanged.has(txHash)
        ? [{ ...ticketTx, blockHash: blockHash ? strHashToRaw(blockHash) : null }]
        : [],
    );
    const records = await dispatch(normalizeBatchTx([...moved, ...tickets]));
    dispatch({
      type: "TRANSACTIONS_REVISED",
      gone,
      ...divideTransactions(records.map(withFeeStatus(getState()))),
    });
  };
