/** `Lightning` and `Invoices`: the node's invoices and payments. */

import type { MessageInitShape } from "@bufbuild/protobuf";
import { status } from "@grpc/grpc-js";
import { hexToBytes, rawToHex } from "#app/helpers/byteActions.ts";
import { required } from "#app/helpers/required.ts";
import type { Invoices } from "#proto/gen/invoicesrpc_pb.ts";
import {
  type InvoiceSchema,
  Invoice_InvoiceState as InvoiceState,
  type Lightning,
  type PaymentSchema,
  Payment_PaymentStatus as PaymentStatus,
} from "#proto/gen/lnrpc_pb.ts";
import type { Functions } from "#simnet/daemon/server.ts";
import { cancelled, Failure } from "#simnet/daemon/server.ts";
import { addInvoice, cancelInvoice } from "../invoices.ts";
import type { LightningNode } from "../node.ts";
import { decodeRequest, type PaymentRequest } from "../paymentRequest.ts";
import type { OwnInvoice, OwnPayment } from "../record.ts";
import { sendPayment } from "../sending.ts";
import type { Unlocked } from "../unlocking.ts";
import { routeOf } from "./routes.ts";

/**
 * Turns requests into operations on the node's invoices and payments, and its records into
 * messages. What was asked for comes from the node's record, while the state of an invoice and its
 * payment are looked up in the channel balances. Indexes in messages are places in the record's
 * lists plus one, so they stay valid only while entries keep their order. Incoming payment
 * requests pass through one decoder, which makes malformed text an error of the caller.
 */
const CLTV_EXPIRY = 80n;

const INVOICE_STATES = {
  open: InvoiceState.OPEN,
  settled: InvoiceState.SETTLED,
  canceled: InvoiceState.CANCELED,
} as const;

/**
 * `place` is the invoice's position in the record. An invoice paid at height 500 gets one HTLC
 * with expiry height 500 + 80 = 580, and the payment's time serves as settle date, settle index,
 * accept time and resolve time alike.
 */
const invoiceMessage = (
  own: OwnInvoice,
  place: number,
  { channelBalances }: LightningNode,
): MessageInitShape<typeof InvoiceSchema> => {
  const { paymentHash, atoms } = own;
  // An invoice that the balances do not know is shown as cancelled and unpaid.
  const { state = "canceled", preimage = "", payment } = channelBalances.find("invoice", paymentHash) ?? {};
  // Stays in whole atoms. The fields in thousandths multiply it: 2500 atoms become 2500000.
  // `amtPaid` is in thousandths too, despite its plain name.
  const paid = BigInt(payment?.atoms ?? 0);
  return {
    memo: own.description,
    rPreimage: hexToBytes(preimage),
    rHash: hexToBytes(paymentHash),
    value: BigInt(atoms),
    valueMAtoms: BigInt(atoms) * 1000n,
    settled: state === "settled",
    creationDate: BigInt(own.timestamp),
    settleDate: BigInt(payment?.time ?? 0),
    paymentRequest: own.text,
    expiry: BigInt(own.expiry),
    cltvExpiry: CLTV_EXPIRY,
    addIndex: BigInt(place + 1),
    settleIndex: payment ? BigInt(payment.time) : 0n,
    amtPaid: paid * 1000n,
    amtPaidAtoms: paid,
    amtPaidMAtoms: paid * 1000n,
    state: INVOICE_STATES[state],
    paymentAddr: hexToBytes(own.paymentAddress),
    htlcs: payment && [
      {
        chanId: payment.chanId,
        htlcIndex: BigInt(payment.index),
        amtMAtoms: paid * 1000n,
        acceptHeight: payment.height,
        acceptTime: BigInt(payment.time),
        resolveTime: BigInt(payment.time),
        expiryHeight: payment.height + Number(CLTV_EXPIRY),
        state: 1,
      },
    ],
  };
};

const PAYMENT_STATES = {
  "in flight": PaymentStatus.IN_FLIGHT,
  succeeded: PaymentStatus.SUCCEEDED,
  failed: PaymentStatus.FAILED,
} as const;

const paymentMessage = (
  { paymentHash, atoms, begunAt, text, state, preimage, hops }: OwnPayment,
  place: number,
  { chain }: LightningNode,
): MessageInitShape<typeof PaymentSchema> => {
  const value = BigInt(atoms);
  // The first hop carries the amount plus all fees, so the difference is the fee: 1003 - 1000 = 3.
  // Without hops the amount is subtracted from itself and the fee is 0.
  const fee = BigInt((hops?.[0]?.atoms ?? atoms) - atoms);
  // `begunAt` is in milliseconds. It becomes a BigInt before the multiplication, because
  // nanoseconds of present dates exceed the integers a number holds exactly. The date in seconds
  // is rounded down: 1700000000123 gives 1700000000.
  const begunAtNs = BigInt(begunAt) * 1_000_000n;
  return {
    paymentHash,
    value,
    valueAtoms: value,
    valueMAtoms: value * 1000n,
    creationDate: BigInt(Math.floor(begunAt / 1000)),
    creationTimeNs: begunAtNs,
    fee,
    feeAtoms: fee,
    feeMAtoms: fee * 1000n,
    paymentPreimage: preimage,
    paymentRequest: text,
    status: PAYMENT_STATES[state],
    paymentIndex: BigInt(place + 1),
    failureReason: state === "failed" ? 1 : 0,
    htlcs: hops && [
      { status: 1, route: routeOf(hops, chain.tip.height), attemptTimeNs: begunAtNs, resolveTimeNs: begunAtNs },
    ],
  };
};

export const paymentFunctions = ({ node }: Unlocked) => {
  // Keeps the decoder's message but gives the failure the status for invalid arguments. The node's
  // network name is passed along for decoding.
  const decode = (text: string): PaymentRequest => {
    try {
      return decodeRequest(text, node().network.name);
    } catch (error) {
      throw new Failure((error as Error).message, status.INVALID_ARGUMENT);
    }
  };

  return {
    addInvoice: async ({ memo, value, expiry }) => {
      // An expiry of 0, which is what an unset field holds, becomes `undefined`, so that
      // `addInvoice` does not take it as a duration.
      const own = await addInvoice(node(), {
        description: memo,
        atoms: Number(value),
        expiry: Number(expiry) || undefined,
      });
      // `indexOf` compares by identity, so this needs `addInvoice` to return the very object it
      // put into the record; for a copy the index would come out as 0.
      return {
        rHash: hexToBytes(own.paymentHash),
        paymentRequest: own.text,
        addIndex: BigInt(node().record.invoices.indexOf(own) + 1),
        paymentAddr: hexToBytes(own.paymentAddress),
      };
    },
    listInvoices: () => {
      const invoices = node().record.invoices.map((own, place) => invoiceMessage(own, place, node()));
      // Three invoices give the offsets 1 and 3, an empty list gives 0 and 0.
      return { invoices, firstIndexOffset: invoices.length > 0 ? 1n : 0n, lastIndexOffset: BigInt(invoices.length) };
    },
    subscribeInvoices: async (_request, { send, signal }) => {
      // The listener gets all of the node's events and picks those about invoices. The invoice is
      // looked up anew for each event, so the message shows its state at that moment.
      const stop = node().on((event) => {
        if (event.type !== "invoice") return;
        const { invoices } = node().record;
        const place = invoices.findIndex(({ paymentHash }) => paymentHash === event.paymentHash);
        if (place >= 0) void send(invoiceMessage(invoices[place], place, node()));
      });
      // Keeps the stream open until the client cancels. `finally` removes the listener however the
      // wait ends, so that nothing is sent to a closed stream.
      await cancelled(signal).finally(stop);
    },
    decodePayReq: ({ payReq }) => {
      const request = decode(payReq);
      return {
        destination: request.destination,
        paymentHash: request.paymentHash,
        numAtoms: BigInt(request.atoms),
        numMAtoms: BigInt(request.atoms) * 1000n,
        timestamp: BigInt(request.timestamp),
        expiry: BigInt(request.expiry),
        description: request.description,
        cltvExpiry: CLTV_EXPIRY,
        paymentAddr: hexToBytes(request.paymentAddress),
      };
    },
    sendPayment: async (requests, { send }) => {
      // Payments of one stream run strictly in turn: the next request is taken only after the
      // previous answer was sent.
      for await (const { paymentRequest, amt } of requests) {
        // The result is dropped on purpose, as `sendPayment` takes the text. A malformed request
        // throws here and fails the whole call, while a payment that fails is answered with
        // `paymentError` and the loop goes on.
        decode(paymentRequest);
        const { payment, error } = await sendPayment(node(), paymentRequest, Number(amt));
        const { paymentHash, preimage, hops } = payment;
        // The preimage and route are added only without an error. `required` insists on both then,
        // as a successful payment must have them; spreading `false` adds no fields.
        await send({
          paymentError: error,
          paymentHash: hexToBytes(paymentHash),
          ...(!error && {
            paymentPreimage: hexToBytes(required(preimage, "preimage")),
            paymentRoute: routeOf(required(hops, "route"), node().chain.tip.height),
          }),
        });
      }
    },
    // The messages are made before the filter, so `paymentIndex` keeps the place in the full
    // record: if the first payment failed and the second succeeded, the one listed has index 2.
    listPayments: ({ includeIncomplete }) => ({
      payments: node()
        .record.payments.map((payment, place) => paymentMessage(payment, place, node()))
        .filter(({ status }) => includeIncomplete || status === PaymentStatus.SUCCEEDED),
    }),
  } satisfies Partial<Functions<typeof Lightning>>;
};

/**
 * The hash arrives as bytes and is converted, because the node's invoices are identified by hash
 * in hex.
 */
export const invoiceFunctions = ({ node }: Unlocked): Functions<typeof Invoices> => ({
  cancelInvoice: ({ paymentHash }) => cancelInvoice(node(), rawToHex(paymentHash)),
});
