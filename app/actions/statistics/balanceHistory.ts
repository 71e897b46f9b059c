/**
 * How the wallet's balances moved over time. The daemon only knows them as they are now, so they are calculated from
 * the transactions: from the first one on, or backwards from the current balances, which needs only the newest ones.
 */

import type { TransactionRecord } from "#app/constants/records.ts";
import type { BalanceSeries } from "#app/reducers/statistics.ts";
import { balances, chainParams, currentBlockHeight, tsDate } from "#app/selectors/index.ts";
import type { Command, State } from "#app/store/index.ts";
import { eachMinedSince, eachMinedTransaction, unminedAsNewest } from "../transactions/minedTransactions.ts";
import {
  addDelta,
  type BalanceDelta,
  type BalanceState,
  findMaturingDeltas,
  noStakes,
  reversed,
  txBalancesDeltas,
  ZERO_BALANCES,
} from "./balanceDeltas.ts";
import { amounts, calculation } from "./statCalculation.ts";

/** `endDate`: how far back to go at least, when calculating backwards. */
export type HistoryOptions = { backwards?: boolean; endDate?: Date };

/** Called with the balances after each event, forwards or backwards. */
type Report = (time: Date, state: BalanceState) => void;

export const BALANCE_SERIES = amounts(
  "spendable",
  "immature",
  "locked",
  "immatureNonWallet",
  "lockedNonWallet",
  "total",
  "stakeRewards",
  "stakeFees",
  "totalStake",
);

const now = () => Math.trunc(Date.now() / 1000);

const walkForward =
  (report: Report): Command =>
  async (dispatch, getState) => {
    const params = chainParams(getState());
    const toDate = tsDate(getState());
    const seen = noStakes();
    let state = ZERO_BALANCES;
    let height = 0;
    let time = params.GenesisTimestamp;
    const add = (delta: BalanceDelta) => {
      const next = addDelta(state, delta);
      state = next;
      report(toDate(delta.timestamp), next);
    };
    const matureUpTo = (nextHeight: number, nextTime: number) => {
      for (const delta of findMaturingDeltas(seen, height + 1, nextHeight, time, nextTime, params)) add(delta);
      height = nextHeight;
      time = nextTime;
    };
    await dispatch(
      eachMinedTransaction(async (mined) => {
        for (const delta of await dispatch(txBalancesDeltas(mined, seen, params))) {
          matureUpTo(delta.tx.height, delta.timestamp);
          add(delta);
        }
      }),
    );
    matureUpTo(currentBlockHeight(getState()), getState().grpc.recentBlockTimestamp ?? now());
  };

/** The accounts' current balances. A history counts the change outputs of tickets as spendable at once. */
const currentBalances = (state: State): BalanceSeries => {
  let [spendable, immature, locked] = [0, 0, 0];
  for (const account of balances(state)) {
    spendable += account.spendable + account.unconfirmed;
    immature += account.immatureStakeGeneration + account.immatureReward;
    locked += account.lockedByTickets;
  }
  return { ...ZERO_BALANCES, spendable, immature, locked, total: spendable + immature + locked };
};

/** Blocks arrive newest first, but the transactions within a block in their own order. */
const newestFirst = (records: readonly TransactionRecord[]): TransactionRecord[] =>
  records.toSorted((a, b) => b.height - a.height || (b.index ?? 0) - (a.index ?? 0));

const walkBackwards =
  (report: Report, endDate?: Date): Command =>
  async (dispatch, getState) => {
    const params = chainParams(getState());
    const toDate = tsDate(getState());
    const seen = noStakes();
    let height = currentBlockHeight(getState());
    let time = now();
    // unconfirmed transactions are read first, so that one that is mined meanwhile is not missed
    const unmined = await dispatch(unminedAsNewest());
    const mined: TransactionRecord[] = [];
    await dispatch(
      eachMinedSince(endDate, (some) => {
        for (const record of some) mined.push(record);
      }),
    );
    const minedHashes = new Set(mined.map(({ txHash }) => txHash));
    const waiting = unmined.filter(({ txHash }) => !minedHashes.has(txHash));
    const deltas = await dispatch(txBalancesDeltas([...waiting, ...newestFirst(mined)], seen, params));
    // by now, the loaded balances include the newest transactions
    let state = currentBalances(getState());
    const undo = (delta: BalanceDelta) => {
      report(toDate(delta.timestamp), { ...state, delta });
      state = addDelta(state, delta);
    };
    for (const delta of deltas) {
      const { height: atHeight } = delta.tx;
      const matured = findMaturingDeltas(seen, atHeight + 1, height, delta.timestamp, time, params, true);
      for (const maturing of matured) undo(maturing);
      undo(reversed(delta));
      height = atHeight;
      time = delta.timestamp;
    }
  };

export const balanceHistory = ({ backwards, endDate }: HistoryOptions, report: Report): Command =>
  backwards ? walkBackwards(report, endDate) : walkForward(report);

export const balancesStats = calculation<HistoryOptions, BalanceState>(
  ({ startFunction, progressFunction, ...options }) =>
    async (dispatch) => {
      startFunction({ series: BALANCE_SERIES });
      await dispatch(balanceHistory(options, progressFunction));
    },
);
