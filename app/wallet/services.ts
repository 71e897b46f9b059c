/** Connects to the wallet daemon's services, and reads the daemon's version. */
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
import type { ServiceCalls } from "./surface/services.ts";

export const serviceCalls = ({ withLog, withLogNoData }: CallLog): ServiceCalls => {
  const openLoader = getServiceClient(WalletLoaderService);
  return {
    getWalletService: getServiceClient(WalletService),
    getSeedService: getServiceClient(SeedService),
    getVersionService: withLogNoData(getServiceClient(VersionService), "Get Version Service"),
    getVotingService: getServiceClient(VotingService),
    getAgendaService: getServiceClient(AgendaService),
    getTicketBuyerService: getServiceClient(TicketBuyerService),
    getAccountMixerService: getServiceClient(AccountMixerService),
    getDecodeMessageService: getServiceClient(DecodeMessageService),
    getMessageVerificationService: getServiceClient(MessageVerificationService),
    getLoader: withLogNoData(
      ({ isTestNet, walletName, address, port, cert, key }) =>
        openLoader(isTestNet, walletName, address, port, key, cert),
      "Get Loader",
    ),
    getVersionResponse: withLog((key) => simpleRequest(key, VersionService.method.version, {}), "Get Version Response"),
  };
};
