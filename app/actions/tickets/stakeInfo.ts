/*
 * Asks the wallet for one value per command, through a request named for it. The service is looked
 * up inside the request's function, so a missing one fails that request, whose promise then goes
 * to logFailure; neither command returns the value.
 */
import { wallet } from "#app/bridge.ts";
import { requireWalletService } from "#app/selectors/index.ts";
import { type Command, runRequest } from "#app/store/index.ts";
import { logFailure } from "../core/backgroundWork.ts";

/** Counts the wallet's tickets by their state. */
export const getStakeInfoAttempt = (): Command => async (dispatch, getState) => {
  const asking = runRequest(dispatch, "GETSTAKEINFO", async () => ({
    getStakeInfoResponse: await wallet.getStakeInfo(requireWalletService(getState())),
  }));
  await logFailure(asking);
};

/** Reads the current ticket price. */
export const getTicketPriceAttempt = (): Command => async (dispatch, getState) => {
  const asking = runRequest(dispatch, "GETTICKETPRICE", async () => ({
    getTicketPriceResponse: await wallet.getTicketPrice(requireWalletService(getState())),
  }));
  await logFailure(asking);
};
