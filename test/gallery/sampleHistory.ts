/** Transactions and tickets of all kinds, in the format of the store. */
import type { TicketStatus } from "#app/constants/records.ts";
import type {
  NormalizedRegularTransaction,
  NormalizedStakeTransaction,
} from "#app/reducers/grpc/normalizedTransactions.ts";

const coins = 100_000_000;
const day = 86_400;
const start = 1_796_100_000;

/**
 * The number becomes a hash of 64 hexadecimal digits: 26 gives 62 zeros and "1a". The same number
 * gives the same hash, also between a transaction and a ticket, so records in one list need
 * different numbers.
 */
const shared = (at: number) => ({
  txHash: at.toString(16).padStart(64, "0"),
  height: 800_000 - at,
  rawTx: "",
  credits: [],
  debits: [],
  blockHash: null,
  txUrl: "",
  txBlockUrl: "",
  isPending: false,
  txInputs: [],
  txOutputs: [],
});

/**
 * Everything follows from the number, so a sample looks the same on each run. Number 1 lies two
 * hours before the start, is "sent" and has the amount 2919 × 1,234,567 = 3,603,701,073; number 3
 * is "received", like every multiple of 3. The changes come last and override any field, but
 * nothing else is worked out again from them.
 */
export const sampleTransaction = (
  at: number,
  changes: Partial<NormalizedRegularTransaction> = {},
): NormalizedRegularTransaction => ({
  ...shared(at),
  txType: "regular",
  timestamp: start - at * 7200,
  creditAddresses: [],
  txFee: 2530,
  txNumericType: 0,
  outputs: [{ address: "DsTxPUVFxXeNgu5fzozr4mTR4tqqMaKcvpY", value: coins, isChange: false }],
  mixedTx: false,
  selfTx: false,
  txDirection: at % 3 === 0 ? "received" : "sent",
  txAmount: ((at * 7919) % 5000) * 1_234_567,
  txAccountName: "default",
  ...changes,
});

export const sampleTicket = (
  at: number,
  status: TicketStatus,
  changes: Partial<NormalizedStakeTransaction> = {},
): NormalizedStakeTransaction => {
  // Only these two statuses get a spender and a time of leaving, 28 days after entering. A voted
  // ticket 30 thus enters 30 days before the start and leaves 2 days before it. The reward is
  // narrower still: a revoked ticket has none.
  const isSpent = status === "voted" || status === "revoked";
  return {
    ...shared(at),
    isStake: true,
    txType: "ticket",
    type: 1,
    status,
    ticketHash: "",
    ticketTx: {} as NormalizedStakeTransaction["ticketTx"],
    spenderTx: null,
    spenderHash: isSpent ? `spender of ${at}` : null,
    ticketPrice: 214.5 * coins,
    ticketChange: 0,
    ticketInvestment: 214.5 * coins,
    ticketTxFee: 2980,
    accountName: "default",
    enterTimestamp: start - at * day,
    leaveTimestamp: isSpent ? start - at * day + 28 * day : null,
    ticketReward: status === "voted" ? 1.12 * coins : undefined,
    spenderTxFee: 0,
    ...changes,
  };
};
