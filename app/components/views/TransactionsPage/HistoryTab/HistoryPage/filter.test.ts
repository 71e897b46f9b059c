/*
 * Checks the two halves of the filter without drawing anything. The first table runs
 * `filteredTransactions` over four sample transactions; the second replays clicks on the type menu
 * through `withTxType` and reads back which entries are marked.
 */
import { expect, it } from "vitest";
import { TransactionIndex } from "#app/reducers/core/TransactionIndex.ts";
import type { NormalizedRegularTransaction } from "#app/reducers/grpc/normalizedTransactions.ts";
import type { TransactionsFilter } from "#app/reducers/grpc/transactions.ts";
import { sampleTransaction } from "#test/gallery/sampleHistory.ts";
import { testState } from "#test/page/testState.ts";
import { filteredTransactions } from "./filteredTransactions.ts";
import { getTxTypes, selectedTxTypesFromFilter, withTxType } from "./filterOptions.tsx";

/**
 * The filter of the initial test state, which lets every sample through; each case overrides only
 * the fields it names.
 */
const everything = testState().grpc.transactionsFilter;

/**
 * The samples differ in hash, direction, amount and addresses, and only the fourth is mixed, so a
 * case can tell which condition dropped a row.
 */
const transactions = TransactionIndex.empty<NormalizedRegularTransaction>().with([
  sampleTransaction(1, { txHash: "ab1", txDirection: "sent", txAmount: 5, creditAddresses: ["TsChange"] }),
  sampleTransaction(2, { txHash: "ab2", txDirection: "received", txAmount: 7, creditAddresses: ["TsMine", "T"] }),
  sampleTransaction(3, { txHash: "cd3", txDirection: "ticketfee", txAmount: 1 }),
  sampleTransaction(4, { txHash: "cd4", txDirection: "sent", txAmount: 9, mixedTx: true }),
]);

// "sent" finds ab1 but not cd4, which is sent too but mixed. The limits 5 and 7 are inclusive, and
// limits of 0 count as no limit.
it.each<{ filter: Partial<TransactionsFilter>; found: string }>([
  { filter: {}, found: "ab1 ab2 cd3 cd4" },
  { filter: { search: "AB" }, found: "ab1 ab2" },
  { filter: { search: "mine" }, found: "ab2" },
  { filter: { search: "t" }, found: "ab1 ab2" },
  { filter: { directions: ["sent"] }, found: "ab1" },
  { filter: { directions: ["sent", "received"] }, found: "ab1 ab2" },
  { filter: { types: ["mixed"] }, found: "cd4" },
  { filter: { types: ["mixed"], directions: ["received"] }, found: "" },
  { filter: { minAmount: 5, maxAmount: 7 }, found: "ab1 ab2" },
  { filter: { minAmount: 0, maxAmount: 0 }, found: "ab1 ab2 cd3 cd4" },
])("$filter finds $found", ({ filter, found }) => {
  const rows = filteredTransactions(transactions, { ...everything, ...filter });
  expect(rows.map(({ txHash }) => txHash).join(" ")).toBe(found);
});

it.each([
  { chosen: ["sent", "mixed"], marked: ["sent", "mixed"] },
  { chosen: ["sent", "receiv", "sent"], marked: ["receiv"] },
  { chosen: ["sent", "sent"], marked: ["all"] },
  { chosen: ["ticketf", "mixed", "all"], marked: ["all"] },
])("choosing $chosen marks $marked", ({ chosen, marked }) => {
  const types = new Map(getTxTypes().map(({ key, value }) => [key, value]));
  // Each choice acts on the filter left by the one before: "sent", "receiv", "sent" switches
  // "sent" on and off again, so only "receiv" stays marked.
  const filter = chosen.reduce((before, key) => withTxType(before, types.get(key)!), everything);
  expect(selectedTxTypesFromFilter(filter)).toEqual(marked);
});
