/** Test helper: records of a Lightning node, of which a test gives only the fields that matter to it. */
import type { LNInvoice, LNPayment, LNPaymentRequest } from "#app/constants/lightning.ts";
import { readPlain } from "#app/middleware/plainRecord.ts";
import { InvoiceSchema, PaymentSchema, PayReqSchema } from "#proto/gen/lnrpc_pb.ts";

const nothing = new Uint8Array();
const NOW = Math.floor(Date.now() / 1000);

export const testInvoice = (changes: Partial<LNInvoice> = {}): LNInvoice => ({
  ...readPlain(InvoiceSchema, nothing),
  creationDate: NOW,
  expiry: 3600,
  status: "open",
  rHashHex: "",
  ...changes,
});
export const testPayment = (changes: Partial<LNPayment> = {}): LNPayment => ({
  ...readPlain(PaymentSchema, nothing),
  ...changes,
});
export const testRequest = (changes: Partial<LNPaymentRequest> = {}): LNPaymentRequest => ({
  ...readPlain(PayReqSchema, nothing),
  timestamp: NOW,
  expiry: 3600,
  ...changes,
});
