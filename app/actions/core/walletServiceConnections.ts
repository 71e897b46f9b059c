/** Opens the services of the open wallet's daemon. A failure is announced, and leaves the connection that there was. */
import { wallet } from "#app/bridge.ts";
import { announced, type Command, type Dispatch } from "#app/store/index.ts";
import { reported } from "./reported.ts";
import { connectionOf } from "./walletConnection.ts";

type Connection = ReturnType<typeof connectionOf>;

const connecting =
  (open: (dispatch: Dispatch, connection: Connection) => Promise<unknown>) =>
  (): Command =>
  async (dispatch, getState) => {
    await reported(open(dispatch, connectionOf(getState())));
  };

export const getWalletServiceAttempt = connecting((dispatch, connection) =>
  announced(dispatch, "GETWALLETSERVICE", async () => ({
    walletService: await wallet.getWalletService(...connection),
  })),
);

export const getTicketBuyerServiceAttempt = connecting((dispatch, connection) =>
  announced(dispatch, "GETTICKETBUYERSERVICE", async () => ({
    ticketBuyerService: await wallet.getTicketBuyerService(...connection),
  })),
);

export const getVotingServiceAttempt = connecting((dispatch, connection) =>
  announced(dispatch, "GETVOTINGSERVICE", async () => ({
    votingService: await wallet.getVotingService(...connection),
  })),
);

export const openAgendaService = connecting((dispatch, connection) =>
  announced(dispatch, "GETAGENDASERVICE", async () => ({
    agendaService: await wallet.getAgendaService(...connection),
  })),
);

export const getDecodeMessageServiceAttempt = connecting((dispatch, connection) =>
  announced(dispatch, "GETDECODEMSGSERVICE", async () => ({
    decodeMessageService: await wallet.getDecodeMessageService(...connection),
  })),
);

export const getMessageVerificationServiceAttempt = connecting((dispatch, connection) =>
  announced(dispatch, "GETMESSAGEVERIFICATIONSERVICE", async () => ({
    messageVerificationService: await wallet.getMessageVerificationService(...connection),
  })),
);

export const getAccountMixerServiceAttempt = connecting((dispatch, connection) =>
  announced(dispatch, "GETACCOUNTMIXERSERVICE", async () => ({
    accountMixerService: await wallet.getAccountMixerService(...connection),
  })),
);
