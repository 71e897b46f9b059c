/** The heights at which balances change without a new transaction, because coins or tickets mature. */
import type { TransactionRecord } from "#app/constants/records.ts";
import type { ChainParams } from "#app/constants/tavrel.ts";
import type { MaturingBlockHeights } from "#app/reducers/grpc/accounts.ts";

type Movement = Pick<TransactionRecord, "credits" | "debits">;
/** Regular transactions have no type in their display records; none of their coins have to mature. */
type Maturing = Movement & { type?: number; height: number };

const TICKET_PURCHASE = 1;
const VOTE = 2;
const REVOCATION = 3;

/** Every account that the transactions credit or debit, without duplicates. */
export const checkAccountsToUpdate = (records: readonly Movement[]): number[] => [
  ...new Set(
    records.flatMap(({ credits, debits }) => [
      ...credits.map(({ account }) => account),
      ...debits.map(({ previousAccount }) => previousAccount),
    ]),
  ),
];

export const mergedHeights = (...all: readonly MaturingBlockHeights[]): MaturingBlockHeights => {
  const merged: Record<number, readonly number[]> = {};
  for (const heights of all) {
    for (const [height, accounts] of Object.entries(heights)) {
      merged[Number(height)] = [...new Set([...(merged[Number(height)] ?? []), ...accounts])];
    }
  }
  return merged;
};

export const transactionsMaturingHeights = (
  records: readonly Maturing[],
  { TicketExpiry, TicketMaturity, SStxChangeMaturity, CoinbaseMaturity }: ChainParams,
): MaturingBlockHeights => {
  const pausesOf = (type?: number): number[] => {
    if (type === TICKET_PURCHASE) return [TicketExpiry, SStxChangeMaturity, TicketMaturity];
    return type === VOTE || type === REVOCATION ? [CoinbaseMaturity] : [];
  };
  return mergedHeights(
    ...records.map((record) => {
      const accounts = checkAccountsToUpdate([record]);
      return Object.fromEntries(pausesOf(record.type).map((pause) => [record.height + pause, accounts]));
    }),
  );
};
