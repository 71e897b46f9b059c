import { getServiceClient } from "#app/middleware/lightningDaemon.ts";
import type { LnBridge } from "./surface/ln.ts";

export const lnCalls = (): LnBridge => ({
  getLightningClient: getServiceClient("lnrpc.Lightning"),
  getWalletUnlockerClient: getServiceClient("lnrpc.WalletUnlocker"),
  getWatchtowerClient: getServiceClient("wtclientrpc.WatchtowerClient"),
  getLNInvoiceClient: getServiceClient("invoicesrpc.Invoices"),
  getLNAutopilotClient: getServiceClient("autopilotrpc.Autopilot"),
});
