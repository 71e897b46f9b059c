/**
 * How each of the wallet's transactions changes its balances, and when the coins returned by tickets become spendable.
 * All amounts are in atoms.
 */

import { wallet } from "#app/bridge.ts";
import { COINBASE, REGULAR, REVOCATION, TICKET, VOTE } from "#app/constants/quelmont.ts";
import type { TransactionRecord } from "#app/constants/records.ts";
import type { ChainParams } from "#app/constants/tavrel.ts";
import { hasReason } from "#app/helpers/errors.ts";
import { required } from "#app/helpers/required.ts";
import type { BalanceSeries } from "#app/reducers/statistics.ts";
import { requireWalletService } from "#app/selectors/index.ts";
import type { Command } from "#app/store/index.ts";
import { spentTicketOf } from "../transactions/transactionNormalizing.ts";

/** Written out field by field for speed: a long history creates hundreds of thousands of these records. */
const noChange = (timestamp: number, tx: TransactionRecord) => ({
  spendable: 0,
  /** block rewards, and the returns of votes and revocations, that are not spendable yet */
  immature: 0,
  /** the same for tickets whose voting right belongs to somebody else */
  immatureNonWallet: 0,
  locked: 0,
  lockedNonWallet: 0,
  stakeRewards: 0,
  stakeFees: 0,
  totalStake: 0,
  // the amounts that the event moved
  ticket: 0,
  voted: 0,
  revoked: 0,
  sent: 0,
  received: 0,
  timestamp,
  tx,
});

/** The change of each balance by one event. */
export type BalanceDelta = ReturnType<typeof noChange>;
export type BalanceState = BalanceSeries & { delta: BalanceDelta };

export const ZERO_BALANCES: BalanceSeries = {
  spendable: 0,
  immature: 0,
  locked: 0,
  immatureNonWallet: 0,
  lockedNonWallet: 0,
  total: 0,
  stakeRewards: 0,
  stakeFees: 0,
  totalStake: 0,
};

export type LiveTicket = { commitAmount: number; isWallet: boolean };
type MaturingReturn = { tx: TransactionRecord; amount: number; isWallet: boolean };

/** The state of one calculation. */
export type SeenStakes = {
  /** keyed by the ticket's hash */
  liveTickets: Map<string, LiveTicket>;
  /** keyed by the height at which the coins become spendable */
  maturingTxs: Map<number, MaturingReturn[]>;
};

export const noStakes = (): SeenStakes => ({ liveTickets: new Map(), maturingTxs: new Map() });

/** A ticket's fees are its inputs minus its price: the network fee, and a stake pool's fee that was paid in advance. */
export const ticketInfo = ({ credits, debits, fee }: TransactionRecord) => {
  let spentAmount = 0;
  for (const { previousAmount } of debits) spentAmount += previousAmount;
  for (const { index, amount } of credits) if (index > 0 && index % 2 === 0) spentAmount -= amount;
  const poolFee = debits.length > 1 && debits[0]?.index === 0 ? debits[0].previousAmount : 0;
  const purchaseFees = fee + poolFee;
  const commitAmount = spentAmount - purchaseFees;
  return { isWallet: credits[0]?.index === 0, commitAmount, spentAmount, purchaseFees, poolFee };
};

export const recordTicket = ({ liveTickets }: SeenStakes, tx: TransactionRecord): void => {
  const { commitAmount, isWallet } = ticketInfo(tx);
  liveTickets.set(required(tx.txHash, "ticket hash"), { commitAmount, isWallet });
};

const recordMaturing = (
  { maturingTxs }: SeenStakes,
  maturing: MaturingReturn,
  { CoinbaseMaturity }: ChainParams,
): void => {
  const height = maturing.tx.height + CoinbaseMaturity;
  const others = maturingTxs.get(height);
  if (others) others.push(maturing);
  else maturingTxs.set(height, [maturing]);
};

const STRANGE_TICKET: LiveTicket = { commitAmount: 0, isWallet: false };

/** A ticket that was bought before the first transaction of the calculation. */
const fetchTicket =
  (ticketHash: string): Command<LiveTicket> =>
  async (_dispatch, getState) => {
    const service = requireWalletService(getState());
    try {
      return ticketInfo(await wallet.getTransaction(service, ticketHash));
    } catch (error) {
      if (hasReason(error, "NOT_FOUND")) return STRANGE_TICKET;
      throw error;
    }
  };

const spentTicketHash = (tx: TransactionRecord): string => {
  const hash = spentTicketOf(tx);
  if (!hash) throw new Error(`Previous live ticket not found: ${tx.txHash}`);
  return hash;
};

/**
 * Returns the balance changes of the transactions, in their order. The transactions may come in several batches that
 * share one `seen`; a ticket that is in no batch so far is requested.
 */
export const txBalancesDeltas =
  (records: readonly TransactionRecord[], seen: SeenStakes, chainParams: ChainParams): Command<BalanceDelta[]> =>
  async (dispatch) => {
    const { liveTickets } = seen;
    const spentTickets = new Map<TransactionRecord, string>();
    for (const tx of records) {
      if (tx.txType === TICKET) recordTicket(seen, tx);
      else if (tx.txType === VOTE || tx.txType === REVOCATION) spentTickets.set(tx, spentTicketHash(tx));
    }
    const unknown = new Set([...spentTickets.values()].filter((hash) => !liveTickets.has(hash)));
    await Promise.all([...unknown].map(async (hash) => liveTickets.set(hash, await dispatch(fetchTicket(hash)))));
    return records.map((tx) => {
      const ticket = liveTickets.get(spentTickets.get(tx) ?? "");
      return ticket ? returnDelta(tx, ticket, seen, chainParams) : paymentDelta(tx, seen, chainParams);
    });
  };

const paymentDelta = (tx: TransactionRecord, seen: SeenStakes, chainParams: ChainParams): BalanceDelta => {
  const { txType, amount } = tx;
  const delta = noChange(tx.timestamp, tx);
  if (txType === COINBASE) {
    recordMaturing(seen, { tx, amount, isWallet: true }, chainParams);
    delta.immature = amount;
    delta.received = amount;
    return delta;
  }
  if (txType === REGULAR) {
    delta.spendable = amount;
    delta[amount < 0 ? "sent" : "received"] = amount;
    return delta;
  }
  if (txType !== TICKET) throw new Error(`Unknown tx type: ${txType}`);
  const { isWallet, commitAmount, spentAmount, purchaseFees } = ticketInfo(tx);
  delta.spendable = -spentAmount;
  delta[isWallet ? "locked" : "lockedNonWallet"] = commitAmount;
  delta.ticket = commitAmount;
  delta.stakeFees = purchaseFees;
  delta.totalStake = spentAmount;
  return delta;
};

const returnDelta = (
  tx: TransactionRecord,
  { commitAmount, isWallet }: LiveTicket,
  seen: SeenStakes,
  chainParams: ChainParams,
): BalanceDelta => {
  const amount = tx.credits.reduce((sum, credit) => sum + credit.amount, 0);
  recordMaturing(seen, { tx, amount, isWallet }, chainParams);
  const delta = noChange(tx.timestamp, tx);
  delta[isWallet ? "locked" : "lockedNonWallet"] = -commitAmount;
  delta[isWallet ? "immature" : "immatureNonWallet"] = amount;
  if (tx.txType === VOTE) {
    delta.voted = amount;
    delta.stakeRewards = amount - commitAmount;
  } else {
    delta.revoked = amount;
    delta.stakeFees = commitAmount - amount;
  }
  return delta;
};

/**
 * Estimates a block's time from the two blocks around it: in proportion, or, if a long gap took longer than usual, at
 * the usual interval from the first one.
 */
export const findTimestampByBlockHeight = (
  startHeight: number,
  endHeight: number,
  startTime: number,
  endTime: number,
  offset: number,
  { TicketMaturity, TargetTimePerBlock }: ChainParams,
): number => {
  const gap = endHeight - startHeight;
  const span = endTime - startTime;
  if (gap === 0) return endTime;
  if (gap > TicketMaturity && span > gap * TargetTimePerBlock) return startTime + offset * TargetTimePerBlock;
  return startTime + (offset * span) / gap;
};

/**
 * Returns the balance changes by coins that become spendable between two heights, both included. With `backwards`, they
 * are in reverse order and undo the changes.
 */
export const findMaturingDeltas = (
  { maturingTxs }: Pick<SeenStakes, "maturingTxs">,
  fromHeight: number,
  toHeight: number,
  fromTime: number,
  toTime: number,
  chainParams: ChainParams,
  backwards = false,
): BalanceDelta[] => {
  const sign = backwards ? -1 : 1;
  const deltas: BalanceDelta[] = [];
  for (let height = backwards ? toHeight : fromHeight; height >= fromHeight && height <= toHeight; height += sign) {
    const returns = maturingTxs.get(height);
    const last = returns?.at(-1);
    if (!returns || !last) continue;
    const offset = height - fromHeight;
    const timestamp = findTimestampByBlockHeight(fromHeight, toHeight, fromTime, toTime, offset, chainParams);
    const delta = noChange(timestamp, last.tx);
    for (const { amount, isWallet } of returns) {
      delta.spendable += amount * sign;
      delta[isWallet ? "immature" : "immatureNonWallet"] -= amount * sign;
    }
    deltas.push(delta);
  }
  return deltas;
};

/** Applies a change to the balances. To undo one, apply its `reversed` change. */
export const addDelta = (state: BalanceSeries, delta: BalanceDelta): BalanceState => {
  const spendable = state.spendable + delta.spendable;
  const immature = state.immature + delta.immature;
  const locked = state.locked + delta.locked + delta.lockedNonWallet;
  return {
    spendable,
    immature,
    locked,
    immatureNonWallet: state.immatureNonWallet + delta.immatureNonWallet,
    lockedNonWallet: 0,
    total: spendable + locked + immature,
    stakeRewards: state.stakeRewards + delta.stakeRewards,
    stakeFees: state.stakeFees + delta.stakeFees,
    totalStake: state.totalStake + delta.totalStake,
    delta,
  };
};

/** Reverses a transaction's change of the balances. The amounts that it moved keep their sign. */
export const reversed = (delta: BalanceDelta): BalanceDelta => ({
  ...delta,
  spendable: -delta.spendable,
  immature: -delta.immature,
  immatureNonWallet: -delta.immatureNonWallet,
  locked: -delta.locked,
  lockedNonWallet: -delta.lockedNonWallet,
  stakeRewards: -delta.stakeRewards,
  stakeFees: -delta.stakeFees,
  totalStake: -delta.totalStake,
});
