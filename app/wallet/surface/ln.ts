import type { ClientKey } from "#app/constants/records.ts";

/** Opens one service of the Lightning daemon; waits up to 30 seconds for each of the files and for the connection. */
type LightningConnector = (
  address: string,
  port: string | number,
  certPath: string,
  macaroonPath?: string | null,
) => Promise<ClientKey>;

export type LnBridge = {
  getLightningClient: LightningConnector;
  getWalletUnlockerClient: LightningConnector;
  getWatchtowerClient: LightningConnector;
  getLNInvoiceClient: LightningConnector;
  getLNAutopilotClient: LightningConnector;
};
