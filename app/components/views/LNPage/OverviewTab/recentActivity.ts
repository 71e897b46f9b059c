/*
 * Merges channel transactions, invoices and payments into one short list, newest first.
 * Transactions are matched to channels by hash, and those without a channel are left out. Each
 * source gives at most `SHOWN` items, which are then sorted together by `sortTs` and cut to the
 * same number.
 */
import type { LNAnyChannel, LNInvoice, LNPayment, LNTransaction } from "#app/constants/lightning.ts";
import { INVOICE_STATUS_SETTLED } from "#app/constants/quelmont.ts";
import type { PaymentListEntry } from "#app/selectors/ln.ts";

export type ChannelActivity = { type: "channel"; sortTs: number; channel: LNAnyChannel; tx: LNTransaction };
type Activity =
  | ChannelActivity
  | { type: "invoice"; sortTs: number; invoice: LNInvoice }
  | { type: "payment"; sortTs: number; payment: PaymentListEntry };

/** The number of items. */
const SHOWN = 5;

/** The channel that a transaction has funded or closed. */
const channelsByTransaction = (channels: readonly LNAnyChannel[]) => {
  const found = new Map<string, LNAnyChannel>();
  for (const channel of channels) {
    const [fundingHash = ""] = channel.channelPoint.split(":");
    // A closed channel is entered under both its funding and its closing hash. For any other
    // channel the funding hash comes twice, and the second pass changes nothing.
    for (const hash of [fundingHash, channel.status === "closed" ? channel.closingTxHash : fundingHash]) {
      // The first channel with a hash wins, so the order of the list decides when one transaction
      // concerns two channels.
      if (!found.has(hash)) found.set(hash, channel);
    }
  }
  return found;
};

const channelActivities = (channels: readonly LNAnyChannel[], transactions: readonly LNTransaction[]) => {
  const byTransaction = channelsByTransaction(channels);
  const activities: ChannelActivity[] = [];
  for (const tx of transactions) {
    const channel = byTransaction.get(tx.txHash);
    if (channel) activities.push({ type: "channel", sortTs: tx.timeStamp, channel, tx });
    // Stopping here loses nothing: transactions come newest first, so a later match could not
    // displace these five.
    if (activities.length === SHOWN) break;
  }
  return activities;
};

type Sources = {
  /** Pending channels first, then open, then closed ones. */
  channels: readonly LNAnyChannel[];
  transactions: readonly LNTransaction[];
  invoices: readonly LNInvoice[];
  payments: readonly LNPayment[];
};

/** The most recent items of all lists. All lists except the channels are sorted newest first. */
export const recentActivity = ({ channels, transactions, invoices, payments }: Sources): Activity[] =>
  [
    ...channelActivities(channels, transactions),
    ...invoices.slice(0, SHOWN).map((invoice) => {
      // An invoice created at 40 and paid at 95 sorts as 95; an unpaid or expired one keeps its
      // creation time.
      const isSettled = invoice.status === INVOICE_STATUS_SETTLED;
      return { type: "invoice", sortTs: isSettled ? invoice.settleDate : invoice.creationDate, invoice } as const;
    }),
    ...payments.slice(0, SHOWN).map((payment) => ({ type: "payment", sortTs: payment.creationDate, payment }) as const),
  ]
    .sort((a, b) => b.sortTs - a.sortTs)
    .slice(0, SHOWN);
