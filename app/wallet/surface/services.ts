/*
 * Types of the calls that connect to the wallet daemon's services. Each connector resolves to the
 * `ClientKey` that the calls of its service take as first argument: `getVersionResponse` needs the
 * one from `getVersionService`.
 */
import type { ClientKey, VersionResponse } from "#app/constants/records.ts";
import type { Passphrase } from "./common.ts";

/**
 * Connects to one service of the wallet daemon. Rejects with the connection's error, after 30 seconds at the latest.
 */
type Connector = (
  testnet: boolean,
  walletName: string,
  address: string,
  port: string | number,
  clientKey: Passphrase,
  clientCert: Passphrase,
) => Promise<ClientKey>;

export type ServiceCalls = {
  getWalletService: Connector;
  getSeedService: Connector;
  getVersionService: Connector;
  getVotingService: Connector;
  getAgendaService: Connector;
  getTicketBuyerService: Connector;
  getAccountMixerService: Connector;
  getDecodeMessageService: Connector;
  getMessageVerificationService: Connector;
  /**
   * Takes the values of a `Connector` as named fields, so key and certificate, which have the same
   * type, cannot be swapped by position.
   */
  getLoader: (params: {
    isTestNet: boolean;
    walletName: string;
    address: string;
    port: string | number;
    cert: Passphrase;
    key: Passphrase;
  }) => Promise<ClientKey>;
  getVersionResponse: (versionService: ClientKey) => Promise<VersionResponse>;
};
