/** Connects to the wallet daemon's services, and reads the daemon's version. */
import type { DescService } from "@bufbuild/protobuf";
import { simpleRequest } from "#app/middleware/grpcClient.ts";
import { getServiceClient } from "#app/middleware/walletDaemon.ts";
import {
  AccountMixerService,
  AgendaService,
  DecodeMessageService,
  MessageVerificationService,
  SeedService,
  TicketBuyerService,
  VersionService,
  VotingService,
  WalletLoaderService,
  WalletService,
} from "#proto/gen/walletrpc_pb.ts";
import type { CallLog } from "./callLog.ts";
import type { Credentials } from "./credentials.ts";
import type { ServiceCalls } from "./surface/services.ts";

/**
 * Builds one connecting function per service from the same pattern. Three entries are logged: the
 * two that connect to the version service and the loader, and the one that reads the version.
 */
export const serviceCalls = (
  { withLog, withLogNoData }: CallLog,
  { identity }: Pick<Credentials, "identity">,
): ServiceCalls => {
  // `getServiceClient` runs once per service, when the bridge's calls are built; the function
  // returned here then uses its result for every connection.
  const connectorOf = (service: DescService): ServiceCalls["getWalletService"] => {
    const connect = getServiceClient(service);
    // The client's key and certificate pass through `identity.reveal` at each call, just before
    // they are used. Being async, the function rejects if `reveal` throws.
    return async (testnet, walletName, address, port, clientKey, clientCert) =>
      connect(testnet, walletName, address, port, identity.reveal(clientKey), identity.reveal(clientCert));
  };
  // Kept apart because `getLoader` takes a record with named fields, which it has to spread in
  // this function's order, the key before the certificate.
  const openLoader = connectorOf(WalletLoaderService);
  return {
    getWalletService: connectorOf(WalletService),
    getSeedService: connectorOf(SeedService),
    getVersionService: withLogNoData(connectorOf(VersionService), "Get Version Service"),
    getVotingService: connectorOf(VotingService),
    getAgendaService: connectorOf(AgendaService),
    getTicketBuyerService: connectorOf(TicketBuyerService),
    getAccountMixerService: connectorOf(AccountMixerService),
    getDecodeMessageService: connectorOf(DecodeMessageService),
    getMessageVerificationService: connectorOf(MessageVerificationService),
    getLoader: withLogNoData(
      ({ isTestNet, walletName, address, port, cert, key }) =>
        openLoader(isTestNet, walletName, address, port, key, cert),
      "Get Loader",
    ),
    getVersionResponse: withLog((key) => simpleRequest(key, VersionService.method.version, {}), "Get Version Response"),
  };
};
