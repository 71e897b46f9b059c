/**
 * Corrects what the lists show where no new transaction does.
 *
 * After blocks were taken back, transactions may stand in another block, in none, or be gone, and a ticket whose vote is
 * gone has not voted. A new block rules out what spends the same coins. And a ticket becomes live by the mere number of
 * blocks.
 */
import { wallet } from "#app/bridge.ts";
import { IMMATURE } from "#app/constants/quelmont.ts";
import type { TransactionRecord } from "#app/constants/records.ts";
import { strHashToRaw } from "#app/helpers/byteActions.ts";
import type { NormalizedStakeTransaction } from "#app/reducers/grpc/normalizedTransactions.ts";
import { chainParams, currentBlockHeight, requireWalletService, unspentTickets } from "#app/selectors/index.ts";
import type { Command } from "#app/store/index.ts";
import { getAccountsAttempt } from "../accounts/balances.ts";
import { runInBackground } from "../core/backgroundWork.ts";
import { enqueue } from "../core/enqueue.ts";
import { getStakeInfoAttempt } from "../tickets/stakeInfo.ts";
import { blockHashOf, divideTransactions, normalizeBatchTx } from "./transactionNormalizing.ts";
import { withFeeStatus } from "./transactionPaging.ts";

/** Compares what is loaded from this height on, and what waits for a block, with what the daemon holds. */
export const reviseTransactions =
  (fromHeight: number): Command =>
  (dispatch, _getState, session) =>
    enqueue(session, "transactions", () => dispatch(revise(Math.max(1, fromHeight))));

const revise =
  (fromHeight: number): Command =>
  async (dispatch, getState) => {
    const service = requireWalletService(getState());
    // in this order, none is missed that gets into a block meanwhile
    const { unmined } = await wallet.getTransactions(service, -1, -1, 0);
    const { height } = await wallet.bestBlock(service);
    const { mined } = await wallet.getTransactions(service, fromHeight, Math.max(fromHeight, height), 0);
    const held = new Map([...unmined, ...mined].map((record) => [record.txHash, record]));

    const { regularTransactions, stakeTransactions, olderTickets } = getState().grpc;
    const doubtful = [...regularTransactions, ...stakeTransactions, ...olderTickets].filter(
      (record) => record.isPending || record.height >= fromHeight,
    );
    const gone = doubtful.filter(({ txHash }) => !held.has(txHash)).map(({ txHash }) => txHash);
    const moved = doubtful.flatMap((record) => {
      const now = held.get(record.txHash);
      return now && (now.height !== record.height || blockHashOf(now) !== record.blockHash) ? [now] : [];
    });
    // what they had spent is there again
    if (gone.length > 0) runInBackground(dispatch(getAccountsAttempt(true)));
    const isChanged = new Set([...gone, ...moved.map(({ txHash }) => txHash)]);
    if (isChanged.size === 0) return;
    const isGone = new Set(gone);
    const tickets = [...stakeTransactions].filter(
      ({ txHash, spenderHash }) => isGone.has(spenderHash ?? "") && !isChanged.has(txHash),
    );
    await dispatch(replace([...moved, ...tickets.map(purchaseOf)], gone));
  };

/** Looks the tickets up again that were immature until now. */
export const reviseMaturedTickets = (): Command => (dispatch, getState, session) =>
  enqueue(session, "transactions", async () => {
    const state = getState();
    const newest = currentBlockHeight(state) - chainParams(state).TicketMaturity;
    const matured = unspentTickets(state).filter(({ status, height }) => status === IMMATURE && height <= newest);
    if (matured.length > 0) await dispatch(replace(matured.map(purchaseOf)));
  });

/** Looks the tickets up again that a VSP has taken over since they were read: only then do they name it. */
export const reviseTicketsTakenOver = (): Command => (dispatch, getState, session) =>
  enqueue(session, "transactions", async () => {
    const takenOver = unspentTickets(getState()).filter(
      ({ feeStatus, ticketTx }) => feeStatus !== undefined && !ticketTx.vspHost,
    );
    if (takenOver.length > 0) await dispatch(replace(takenOver.map(purchaseOf)));
  });

/** The purchase as the daemon told of it. */
const purchaseOf = ({ ticketTx, blockHash }: NormalizedStakeTransaction): TransactionRecord => ({
  ...ticketTx,
  blockHash: blockHash ? strHashToRaw(blockHash) : null,
});

const replace =
  (changed: readonly TransactionRecord[], gone: string[] = []): Command =>
  async (dispatch, getState) => {
    const { stakeTransactions } = getState().grpc;
    const isStake = [...changed.map(({ txHash }) => txHash ?? ""), ...gone].some((hash) => stakeTransactions.has(hash));
    const records = await dispatch(normalizeBatchTx(changed));
    const shown = divideTransactions(records.map(withFeeStatus(getState())));
    dispatch({ type: "TRANSACTIONS_REVISED", gone, ...shown });
    if (isStake) runInBackground(dispatch(getStakeInfoAttempt()));
  };
