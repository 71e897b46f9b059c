/*
 * Holds both recognisers of mixing transactions to hand-built cases at the edges of their rules.
 * The tables pair a transaction with the expected result, and the builders reduce a transaction to
 * what the recognisers read: how many inputs there are and the value of each output. The rejected
 * cases mostly miss a single condition, so that a loosened threshold makes a specific row fail.
 */
import { expect, it } from "vitest";
import { isMixedSplitTx, isMixTx } from "./transactions.ts";

/**
 * The inputs are one empty object repeated, which suffices because only their number is read.
 */
const tx = (inputs: number, ...values: number[]) => ({
  inputs: Array(inputs).fill({}),
  outputs: values.map((value) => ({ value })),
});
const times = (count: number, value: number): number[] => Array(count).fill(value);

// The second row sits on the limit: 3 of 6 outputs pay 2 ** 20, and 2 × 3 >= 6 still counts as
// half.
it.each([
  ["most outputs", tx(3, ...times(3, 2 ** 30), 5), { isMix: true, mixDenom: 2 ** 30, mixCount: 3 }],
  ["half of the outputs", tx(3, ...times(3, 2 ** 20), 1, 2, 3), { isMix: true, mixDenom: 2 ** 20, mixCount: 3 }],
  ["amounts above 32 bits", tx(3, ...times(3, 2 ** 36)), { isMix: true, mixDenom: 2 ** 36, mixCount: 3 }],
  [
    "a smaller and rarer one too",
    tx(4, ...times(4, 2 ** 32), 2 ** 18),
    { isMix: true, mixDenom: 2 ** 32, mixCount: 4 },
  ],
])("a mix pays the same denomination to %s", (_, mix, info) => {
  expect(isMixTx(mix)).toEqual(info);
});

// In the first row 3 of 8 outputs pay 2 ** 30, and 2 × 3 < 8. The five outputs of 2 ** 18 would be
// enough, but a smaller denomination is not tried once a larger one is paid three times.
it.each([
  ["a larger denomination is paid three times, but seldom", tx(3, ...times(3, 2 ** 30), ...times(5, 2 ** 18))],
  ["there are two inputs", tx(2, ...times(9, 2 ** 30))],
  ["there are two outputs", tx(3, ...times(2, 2 ** 30))],
  ["every amount is one atom off", tx(3, ...times(3, 2 ** 30 + 1))],
  ["amounts equal a denomination in their low 32 bits only", tx(3, ...times(3, 2 ** 32 + 2 ** 30))],
  ["there is no prefix", {}],
])("is no mix when %s", (_, other) => {
  expect(isMixTx(other)).toEqual({ isMix: false });
});

const none = { isMix: false, ticketOutAmt: 0, numTickets: 0 };

// The fee is the rate × 298 / 1000, so 10,000 gives 2,980 atoms on top of the price of 10,000,000.
// The last three rows each miss one minimum of three: other outputs, ticket outputs, inputs.
it.each([
  [10_000, tx(3, ...times(3, 10_002_980), 1, 2, 3), { isMix: true, ticketOutAmt: 10_002_980, numTickets: 3 }],
  [20_000, tx(3, ...times(4, 10_005_960), 1, 2, 3), { isMix: true, ticketOutAmt: 10_005_960, numTickets: 4 }],
  // 12,345 × 298 / 1000 is 3,678.81 atoms
  [12_345, tx(3, ...times(3, 10_003_678), 1, 2, 3), { isMix: true, ticketOutAmt: 10_003_678, numTickets: 3 }],
  // less than one atom: returns the rate itself
  [1, tx(3, ...times(3, 10_000_001), 1, 2, 3), { isMix: true, ticketOutAmt: 10_000_001, numTickets: 3 }],
  [0, tx(3, ...times(3, 10_000_000), 1, 2, 3), { isMix: true, ticketOutAmt: 10_000_000, numTickets: 3 }],
  [10_000, tx(3, ...times(3, 10_002_980), 1, 2), none],
  [10_000, tx(3, ...times(2, 10_002_980), 1, 2, 3, 4), none],
  [10_000, tx(2, ...times(3, 10_002_980), 1, 2, 3), none],
])("at %i atoms per kB finds the outputs that each pay for a ticket of 0.1 coins (case %#)", (fee, split, info) => {
  expect(isMixedSplitTx(split, fee, 10_000_000)).toEqual(info);
});
