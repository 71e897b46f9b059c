/** The Lightning page of a wallet whose node is in the hands of a test. */
import type { Bridge } from "#app/bridge.ts";
import { LNPage } from "#app/components/views/LNPage/index.ts";
import type { LNInvoice, LNPayment, LNPaymentRequest } from "#app/constants/lightning.ts";
import { readPlain } from "#app/middleware/plainRecord.ts";
import type { State } from "#app/store/index.ts";
import { InvoiceSchema, PaymentSchema, PayReqSchema } from "#proto/gen/lnrpc_pb.ts";
import { putBridge } from "./bridge.ts";
import { drawPage } from "./draw.tsx";
import { openFakeWallet, testAccount } from "./fakeWallet.ts";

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

export const openLightning = (
  path: string,
  { ln = {}, answers = {} }: { ln?: Partial<State["ln"]>; answers?: Partial<Bridge["ln"]> } = {},
) => {
  const page = openFakeWallet(
    { getWalletPath: () => "/wallet", getVavaRpcCredentials: () => undefined as never },
    {
      ln: { active: true, client: "node", ...ln },
      grpc: { balances: [testAccount(0, "default"), testAccount(1, "other")] },
    },
  );
  putBridge({ wallet: page.answers, ln: answers });
  page.history.push(path);
  return drawPage(<LNPage />, page);
};
