/** The node's own payments, from the request to their stored result. */
import { OrderedRefusal } from "#simnet/chain/orderHandler.ts";
import { recordOf } from "./graph.ts";
import type { LightningNode } from "./node.ts";
import { decodeRequest } from "./paymentRequest.ts";
import { amountOf, PaymentRefused, pay } from "./payments.ts";
import type { OwnPayment } from "./record.ts";

export type Outcome = { payment: OwnPayment; error?: string };

/**
 * Pays a request. A test can order the call "Payment" to be refused, with the reason, or delayed: a delayed payment is
 * in flight, and one with an endless delay is never answered.
 */
export const sendPayment = async (node: LightningNode, text: string, chosen: number): Promise<Outcome> => {
  const { record, channelBalances, key } = node;
  const request = decodeRequest(text, node.network.name);
  const { paymentHash } = request;
  const payment: OwnPayment = {
    text,
    paymentHash,
    atoms: request.atoms || chosen,
    begunAt: Date.now(),
    state: "failed",
  };
  try {
    const earlier = record.payments.find((known) => known.paymentHash === paymentHash && known.state !== "failed");
    if (earlier)
      throw new PaymentRefused(`the invoice is already ${earlier.state === "succeeded" ? "paid" : "being paid"}`);
    payment.atoms = amountOf(request, chosen);
    payment.state = "in flight";
    record.payments.push(payment);
    node.save();
    await node.orderHandler.applyOrders("Payment", () => ({ paymentHash }));
    const { preimage, route } = await pay(node.network, channelBalances, { from: key, request, atoms: chosen });
    Object.assign(payment, { state: "succeeded", preimage, hops: route.map(recordOf) });
    node.save();
    return { payment };
  } catch (error) {
    if (!(error instanceof PaymentRefused || error instanceof OrderedRefusal)) throw error;
    payment.state = "failed";
    node.save();
    return { payment, error: error.message };
  }
};

/** After a restart, the results of unfinished payments are read from `ChannelBalances`. */
export const settleOldPayments = (node: LightningNode): void => {
  for (const payment of node.record.payments) {
    if (payment.state !== "in flight") continue;
    const settled = node.channelBalances.find("payment", payment.paymentHash);
    if (settled?.node === node.key) Object.assign(payment, { state: "succeeded", preimage: settled.preimage });
    else payment.state = "failed";
  }
  node.save();
};
