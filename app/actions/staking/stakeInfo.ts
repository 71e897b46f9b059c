import { wallet } from "#app/bridge.ts";
import { requireWalletService } from "#app/selectors/index.ts";
import { type Command, runRequest } from "#app/store/index.ts";
import { retryInBackground } from "../core/retryInWallet.ts";

/** Counts the wallet's tickets by their state. */
export const getStakeInfoAttempt = (): Command => (dispatch, getState, session) =>
  retryInBackground(session, "stake info", () =>
    runRequest(dispatch, "GETSTAKEINFO", async () => ({
      getStakeInfoResponse: await wallet.getStakeInfo(requireWalletService(getState())),
    })),
  );

/** Reads the current ticket price. No ticket can be bought until it is known. */
export const getTicketPriceAttempt = (): Command => (dispatch, getState, session) =>
  retryInBackground(session, "ticket price", () =>
    runRequest(dispatch, "GETTICKETPRICE", async () => ({
      getTicketPriceResponse: await wallet.getTicketPrice(requireWalletService(getState())),
    })),
  );
