/** Connects to the services of the open wallet's daemon. A failure is dispatched, and the previous connection stays. */
import { wallet } from "#app/bridge.ts";
import { type Command, type Dispatch, runRequest } from "#app/store/index.ts";
import { logFailure } from "./backgroundWork.ts";
import { connectionOf } from "./walletConnection.ts";

/**
 * Derived from the tuple that `connectionOf` returns, so the compiler checks the spread arguments
 * below by number, order and type.
 */
type Connection = ReturnType<typeof connectionOf>;

/**
 * Takes the part that differs between services and returns a function that makes the command.
 * Nothing is opened until such a command is dispatched.
 */
const connecting =
  (open: (dispatch: Dispatch, connection: Connection) => Promise<unknown>) =>
  (): Command =>
  async (dispatch, getState) => {
    // The connection is read from the state at each dispatch, so a repeated command uses the
    // current address, port and wallet name. The result of `logFailure` is dropped: a caller can't
    // tell from the resolved promise whether the service was opened.
    await logFailure(open(dispatch, connectionOf(getState())));
  };

/**
 * The call is awaited inside the request, so its failure is reported under this request's name.
 */
export const getWalletServiceAttempt = connecting((dispatch, connection) =>
  runRequest(dispatch, "GETWALLETSERVICE", async () => ({
    walletService: await wallet.getWalletService(...connection),
  })),
);

export const getTicketBuyerServiceAttempt = connecting((dispatch, connection) =>
  runRequest(dispatch, "GETTICKETBUYERSERVICE", async () => ({
    ticketBuyerService: await wallet.getTicketBuyerService(...connection),
  })),
);

export const getVotingServiceAttempt = connecting((dispatch, connection) =>
  runRequest(dispatch, "GETVOTINGSERVICE", async () => ({
    votingService: await wallet.getVotingService(...connection),
  })),
);

export const openAgendaService = connecting((dispatch, connection) =>
  runRequest(dispatch, "GETAGENDASERVICE", async () => ({
    agendaService: await wallet.getAgendaService(...connection),
  })),
);

export const getDecodeMessageServiceAttempt = connecting((dispatch, connection) =>
  runRequest(dispatch, "GETDECODEMSGSERVICE", async () => ({
    decodeMessageService: await wallet.getDecodeMessageService(...connection),
  })),
);

export const getMessageVerificationServiceAttempt = connecting((dispatch, connection) =>
  runRequest(dispatch, "GETMESSAGEVERIFICATIONSERVICE", async () => ({
    messageVerificationService: await wallet.getMessageVerificationService(...connection),
  })),
);

/**
 * A further service needs its own request name, result key and bridge call, as these three differ
 * in each command here.
 */
export const getAccountMixerServiceAttempt = connecting((dispatch, connection) =>
  runRequest(dispatch, "GETACCOUNTMIXERSERVICE", async () => ({
    accountMixerService: await wallet.getAccountMixerService(...connection),
  })),
);
