/**
 * Updates listed transactions that change without a new transaction.
 *
 * After blocks were removed from the chain, their transactions may be in another block, unconfirmed or gone, and a
 * ticket whose vote is gone counts as live again. A new block invalidates unconfirmed transactions that spend the same
 * coins. And a ticket becomes live after a number of blocks.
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
import { getStakeInfoAttempt } from "../staking/stakeInfo.ts";
import { blockHashOf, divideTransactions, normalizeBatchTx } from "./transactionNormalizing.ts";
import { withFeeStatus } from "./transactionPaging.ts";

/** Compares the loaded transactions from this height on, and the unconfirmed ones, with the daemon's. */
export const reviseTransactions =
  (fromHeight: number): Command =>
  (dispatch, _getState, session) =>
    enqueue(session, "transactions", () => dispatch(revise(Math.max(1, fromHeight))));

const revise =
  (fromHeight: number): Command =>
  async (dispatch, getState) => {
    const service = requireWalletService(getState());
    // unconfirmed transactions are read first, so that one that is mined meanwhile is not missed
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
    // the coins that they had spent are spendable again
    if (gone.length > 0) runInBackground(dispatch(getAccountsAttempt(true)));
    const isChanged = new Set([...gone, ...moved.map(({ txHash }) => txHash)]);
    if (isChanged.size === 0) return;
    const isGone = new Set(gone);
    const tickets = [...stakeTransactions].filter(
      ({ txHash, spenderHash }) => isGone.has(spenderHash ?? "") && !isChanged.has(txHash),
    );
    await dispatch(replace([...moved, ...tickets.map(purchaseOf)], gone));
  };

/** Reloads the immature tickets that have matured. */
export const reviseMaturedTickets = (): Command => (dispatch, getState, session) =>
  enqueue(session, "transactions", async () => {
    const state = getState();
    const newest = currentBlockHeight(state) - chainParams(state).TicketMaturity;
    const matured = unspentTickets(state).filter(({ status, height }) => status === IMMATURE && height <= newest);
    if (matured.length > 0) await dispatch(replace(matured.map(purchaseOf)));
  });

/** Reloads the tickets that a VSP has accepted since they were loaded: only then do their records name the VSP. */
export const reviseTicketsTakenOver = (): Command => (dispatch, getState, session) =>
  enqueue(session, "transactions", async () => {
    const takenOver = unspentTickets(getState()).filter(
      ({ feeStatus, ticketTx }) => feeStatus !== undefined && !ticketTx.vspHost,
    );
    if (takenOver.length > 0) await dispatch(replace(takenOver.map(purchaseOf)));
  });

/** The ticket's purchase in the daemon's format. */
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
