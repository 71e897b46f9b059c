/*
 * Checks how two Lightning selectors merge several lists of the store into one without duplicates.
 * Each test builds a state in which the same key occurs in more than one list, runs the selector
 * on it and compares the whole result, so the order of the entries is part of what is checked.
 */
import { expect, it } from "vitest";
import { testPayment, testRequest } from "#test/page/lightningRecords.ts";
import { testState } from "#test/page/testState.ts";
import { lnPaymentEntries, lnRecentNodes, paymentStatus } from "./ln.ts";

/**
 * The selector reads only `decoded` of an outstanding payment, so the two callbacks can do
 * nothing.
 */
const requested = (paymentHash: string) => ({
  decoded: testRequest({ paymentHash }),
  resolve: () => {},
  reject: () => {},
});

// "done" is also outstanding and "waits" has also failed, so each must appear once with the
// stronger status. "lost" failed twice: the first record wins, and its "no route" is shown as "No
// route".
it("lists each payment once: as done rather than pending, as pending rather than failed", () => {
  const state = testState({
    ln: {
      payments: [testPayment({ paymentHash: "done" })],
      outstandingPayments: { done: requested("done"), waits: requested("waits") },
      failedPayments: [
        { ...requested("waits"), paymentError: "no route" },
        { ...requested("lost"), paymentError: "no route" },
        { ...requested("lost"), paymentError: "another reason" },
      ],
    },
  });
  // The status is compared through `paymentStatus`, because a succeeded payment is the daemon's
  // own record with a number as status.
  const entries = lnPaymentEntries(state).map((entry) => [entry.paymentHash, paymentStatus(entry), entry.paymentError]);
  expect(entries).toEqual([
    ["done", "confirmed", undefined],
    ["waits", "pending", ""],
    ["lost", "failed", "No route"],
  ]);
});

// Pending channels come first, then open and closed ones, and a repeated key keeps its first
// place: b, a, c. The graph lacks "b" and has an empty alias for "c", so both fall back to their
// keys.
it("names the other ends of the channels once, by their keys where the graph has no name", () => {
  const channel = (remotePubkey: string) => ({ remotePubkey }) as never;
  const state = testState({
    ln: {
      pendingChannels: [channel("b")],
      channels: [channel("a"), channel("b")],
      closedChannels: [channel("a"), channel("c")],
      describeGraph: {
        nodeList: [
          { pubKey: "a", alias: "Ann" },
          { pubKey: "c", alias: "" },
        ] as never,
      },
    },
  });
  expect(lnRecentNodes(state)).toEqual([
    { pubKey: "b", alias: "b" },
    { pubKey: "a", alias: "Ann" },
    { pubKey: "c", alias: "c" },
  ]);
});
