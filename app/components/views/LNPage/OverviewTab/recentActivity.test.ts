/*
 * Checks how `recentActivity` merges, orders and cuts its lists, with one case that fills all four
 * of them.
 */
import { expect, it } from "vitest";
import type { LNAnyChannel, LNTransaction } from "#app/constants/lightning.ts";
import { testInvoice, testPayment } from "#test/page/lightningRecords.ts";
import { recentActivity } from "./recentActivity.ts";

/**
 * The casts let a test give just the fields that the merging reads.
 */
const transaction = (txHash: string, timeStamp: number) => ({ txHash, timeStamp, amount: 1 }) as LNTransaction;
const channel = (fields: Partial<LNAnyChannel> & { closingTxHash?: string }) => fields as LNAnyChannel;

const timesOf = (activities: ReturnType<typeof recentActivity>) =>
  activities.map(({ type, sortTs }) => `${type} ${sortTs}`);

it("takes the newest of all lists, a paid invoice by the time of its payment", () => {
  const activities = recentActivity({
    channels: [
      channel({ status: "active", channelPoint: "aa:0" }),
      channel({ status: "closed", channelPoint: "bb:1", closingTxHash: "cc" }),
    ],
    transactions: [transaction("cc", 90), transaction("foreign", 89), transaction("aa", 50), transaction("bb", 1)],
    invoices: [
      testInvoice({ creationDate: 60 }),
      testInvoice({ creationDate: 40, settleDate: 95, status: "settled" }),
      testInvoice({ creationDate: 30, status: "expired" }),
    ],
    payments: [testPayment({ creationDate: 70 })],
  });
  // Seven items qualify: channels at 90, 50 and 1, invoices at 95, 60 and 30, and a payment at 70.
  // The cut to five drops 30 and 1. The transaction at 89 belongs to no channel, so it takes no
  // place.
  expect(timesOf(activities)).toEqual(["invoice 95", "channel 90", "payment 70", "invoice 60", "channel 50"]);
});
