/** Adds new transactions to every list, and reloads what they change: balances, tickets and the displayed address. */
import { wallet } from "#app/bridge.ts";
import {
  VSP_FEE_PROCESS_CONFIRMED,
  VSP_FEE_PROCESS_ERRORED,
  VSP_FEE_PROCESS_PAID,
  VSP_FEE_PROCESS_STARTED,
} from "#app/constants/quelmont.ts";
import type { TransactionRecord } from "#app/constants/records.ts";
import { newestFirst } from "#app/reducers/core/TransactionIndex.ts";
import type {
  NormalizedStakeTransaction,
  NormalizedWalletTransaction,
} from "#app/reducers/grpc/normalizedTransactions.ts";
import { chainParams, getChangeAccount, requireWalletService } from "#app/selectors/index.ts";
import type { Command, Step } from "#app/store/index.ts";
import { getNewAccountAddresses } from "../accounts/addresses.ts";
import { getAccountNumbersBalances, getMixerAcctsSpendableBalances } from "../accounts/balances.ts";
import { logFailure, runInBackground } from "../core/backgroundWork.ts";
import { enqueue } from "../core/enqueue.ts";
import { checkUnmixedAccountBalance } from "../privacy/accountMixer.ts";
import { getVSPTicketsByFeeStatus } from "../staking/feeStatuses.ts";
import { getStakeInfoAttempt } from "../staking/stakeInfo.ts";
import { getStartupStats } from "../statistics/dailyBalances.ts";
import { checkAccountsToUpdate, mergedHeights, transactionsMaturingHeights } from "../transactions/maturingHeights.ts";
import { recognizeSent } from "../transactions/sending.ts";
import { divideTransactions, normalizeBatchTx } from "../transactions/transactionNormalizing.ts";
import { withFeeStatus } from "../transactions/transactionPaging.ts";

export const checkForStakeTransactions = (records: readonly { isStake?: boolean }[]): boolean =>
  records.some(({ isStake }) => isStake);

export const newTransactionsReceived =
  (newlyMined: readonly TransactionRecord[], newlyUnmined: readonly TransactionRecord[]): Command =>
  async (dispatch, _getState, session) => {
    const all = [...newlyUnmined, ...newlyMined];
    if (all.length === 0) return;
    dispatch(recognizeSent(all));
    const balancesRead = dispatch(getAccountNumbersBalances(checkAccountsToUpdate(all)));
    dispatch(refreshAfter(all));
    await enqueue(session, "transactions", () => dispatch(merge(newlyMined, newlyUnmined)));
    // the statistics are calculated backwards from the current balances
    await balancesRead;
    if (newlyMined.length > 0) dispatch(refreshStatistics());
    await dispatch(refreshFeeStatuses());
  };

/** Lists the transactions that the wallet has just created, without waiting for the daemon's notifications to pause. */
export const listUnminedTransactions = (): Command => async (dispatch, getState) => {
  const { unmined } = await wallet.getTransactions(requireWalletService(getState()), -1, -1, 0);
  await dispatch(newTransactionsReceived([], unmined));
};

/** Starts the requests that need not wait until the transactions are in the lists. */
const refreshAfter =
  (records: readonly TransactionRecord[]): Step =>
  (dispatch, getState) => {
    dispatch(getNewAccountAddresses(records));
    const unmixed = getChangeAccount(getState());
    if (unmixed) runInBackground(dispatch(checkUnmixedAccountBalance(unmixed)));
    runInBackground(dispatch(getMixerAcctsSpendableBalances()));
    if (checkForStakeTransactions(records)) runInBackground(dispatch(getStakeInfoAttempt()));
  };

/** Recalculates the statistics. The slower the last calculation was, the longer the pause before the next one. */
const refreshStatistics = (): Step => (dispatch, getState) => {
  const { startupStatsCalcSeconds, startupStatsEndCalcTime } = getState().statistics;
  // the clock may have been set back
  const age = Math.abs(Date.now() - startupStatsEndCalcTime.getTime()) / 1000;
  if (startupStatsCalcSeconds !== undefined && age > 5 * startupStatsCalcSeconds) {
    runInBackground(dispatch(getStartupStats()));
  }
};

/** Reloads the VSP fees, since a ticket's fee is a transaction too. A list that cannot be read stays as it was. */
const refreshFeeStatuses = (): Command => async (dispatch) => {
  for (const status of [
    VSP_FEE_PROCESS_STARTED,
    VSP_FEE_PROCESS_PAID,
    VSP_FEE_PROCESS_ERRORED,
    VSP_FEE_PROCESS_CONFIRMED,
  ] as const) {
    await logFailure(dispatch(getVSPTicketsByFeeStatus(status)));
  }
};

const hashesOf = (records: readonly NormalizedWalletTransaction[]) => new Set(records.map(({ txHash }) => txHash));

/** Updates a loaded ticket when its vote or revocation arrives, so that both show the same data. */
const endedBy = (
  ticket: NormalizedStakeTransaction,
  spender: NormalizedStakeTransaction,
): NormalizedStakeTransaction => {
  const { txHash, height, txType, type, rawTx, credits, debits, blockHash, txUrl, txBlockUrl } = ticket;
  const { isPending, txInputs, txOutputs, feeStatus, ticketTx } = ticket;
  const own = { txHash, height, txType, type, rawTx, credits, debits, blockHash, txUrl, txBlockUrl };
  return { ...spender, ...own, isPending, txInputs, txOutputs, feeStatus, ticketTx };
};

const merge =
  (mined: readonly TransactionRecord[], unmined: readonly TransactionRecord[]): Command =>
  async (dispatch, getState) => {
    const newlyMined = await dispatch(normalizeBatchTx(mined));
    const normalized = await dispatch(normalizeBatchTx(unmined));

    const state = getState();
    const { grpc } = state;
    const loaded = (hash: string) => grpc.regularTransactions.get(hash) ?? grpc.stakeTransactions.get(hash);
    const minedHashes = hashesOf(newlyMined);
    const unminedHashes = hashesOf(grpc.unminedTransactions);
    // several batches may contain the same transaction, and one that is already in a block is not new
    const isNew = ({ txHash }: NormalizedWalletTransaction) =>
      !minedHashes.has(txHash) && !unminedHashes.has(txHash) && loaded(txHash)?.isPending !== false;
    const newlyUnmined = normalized.filter(isNew);
    const unminedTransactions = newestFirst([
      ...grpc.unminedTransactions.filter(({ txHash }) => !minedHashes.has(txHash)),
      ...newlyUnmined,
    ]);

    const { regularTransactions, stakeTransactions } = divideTransactions([...newlyUnmined, ...newlyMined]);
    const news = stakeTransactions.map(withFeeStatus(state));
    const spent = new Map(
      news.flatMap((record) => (record.txHash === record.ticketHash ? [] : [[record.ticketHash, record]])),
    );
    const endedTickets = [...spent].flatMap(([ticketHash, spender]) => {
      const ticket = grpc.stakeTransactions.get(ticketHash) ?? grpc.olderTickets.get(ticketHash);
      return ticket ? [endedBy(ticket, spender)] : [];
    });

    dispatch({
      type: "MATURINGHEIGHTS_CHANGED",
      maturingBlockHeights: mergedHeights(
        grpc.maturingBlockHeights,
        transactionsMaturingHeights(newlyMined, chainParams(state)),
      ),
    });
    dispatch({
      type: "NEW_TRANSACTIONS_RECEIVED",
      newlyMinedTransactions: newlyMined,
      newlyUnminedTransactions: newlyUnmined,
      unminedTransactions,
      recentRegularTransactions: newestFirst([...grpc.recentRegularTransactions, ...regularTransactions]),
      // the overview shows either a ticket or the transaction that spent it
      recentStakeTransactions: newestFirst([...grpc.recentStakeTransactions, ...news]).filter(
        ({ txHash }) => !spent.has(txHash),
      ),
      regularTransactions,
      stakeTransactions: [...endedTickets, ...news],
    });
  };
