/** The connections to the open wallet's daemon. */
import type { ClientKey } from "#app/constants/records.ts";
import { none, type Requests, type Rules, request, type StateOf, slice } from "#app/reducers/core/slice.ts";

/**
 * Stores where the wallet's daemon listens and one key for each service client obtained from it. A
 * successful request for a service puts its key into the field of the same name, and `WALLETREADY`
 * replaces the initial port. The flag `startWalletServiceAttempt` is driven separately, through
 * `request`.
 */
const fields = {
  application: {
    /** address and port of the wallet daemon */
    address: "127.0.0.1",
  },
  wallet: {
    port: "9121",
    walletService: none<ClientKey>(),
    ticketBuyerService: none<ClientKey>(),
    votingService: none<ClientKey>(),
    agendaService: none<ClientKey>(),
    decodeMessageService: none<ClientKey>(),
    messageVerificationService: none<ClientKey>(),
    accountMixerService: none<ClientKey>(),
    /** true while the steps after the wallet's synchronisation run */
    startWalletServiceAttempt: false,
  },
};

/**
 * The second part of the intersection adds the key that a service's success brings.
 * `STARTWALLETSERVICE` has no entry there, because its rules handle a flag and no data.
 */
export type ServicesPayloads = Requests<
  | "STARTWALLETSERVICE"
  | "GETACCOUNTMIXERSERVICE"
  | "GETAGENDASERVICE"
  | "GETDECODEMSGSERVICE"
  | "GETMESSAGEVERIFICATIONSERVICE"
  | "GETTICKETBUYERSERVICE"
  | "GETVOTINGSERVICE"
  | "GETWALLETSERVICE"
> & {
  GETWALLETSERVICE_SUCCESS: { walletService: ClientKey };
  GETTICKETBUYERSERVICE_SUCCESS: { ticketBuyerService: ClientKey };
  GETVOTINGSERVICE_SUCCESS: { votingService: ClientKey };
  GETAGENDASERVICE_SUCCESS: { agendaService: ClientKey };
  GETDECODEMSGSERVICE_SUCCESS: { decodeMessageService: ClientKey };
  GETMESSAGEVERIFICATIONSERVICE_SUCCESS: { messageVerificationService: ClientKey };
  GETACCOUNTMIXERSERVICE_SUCCESS: { accountMixerService: ClientKey };
  WALLETREADY: { port: string };
};

/**
 * Payload and field share their name in these rules, so the destructured value can be returned
 * directly as the change. If one of the two is renamed, the rule has to map the names explicitly.
 */
export const services = slice(fields, {
  GETWALLETSERVICE_SUCCESS: ({ walletService }) => ({ walletService }),
  GETTICKETBUYERSERVICE_SUCCESS: ({ ticketBuyerService }) => ({ ticketBuyerService }),
  GETVOTINGSERVICE_SUCCESS: ({ votingService }) => ({ votingService }),
  GETAGENDASERVICE_SUCCESS: ({ agendaService }) => ({ agendaService }),
  GETDECODEMSGSERVICE_SUCCESS: ({ decodeMessageService }) => ({ decodeMessageService }),
  GETMESSAGEVERIFICATIONSERVICE_SUCCESS: ({ messageVerificationService }) => ({ messageVerificationService }),
  GETACCOUNTMIXERSERVICE_SUCCESS: ({ accountMixerService }) => ({ accountMixerService }),
  ...request("STARTWALLETSERVICE", "startWalletServiceAttempt"),
  // The port is a string, as in the initial state; a numeric port has to be converted before this
  // action.
  WALLETREADY: ({ port }) => ({ port }),
} satisfies Rules<StateOf<typeof fields>, ServicesPayloads>);
