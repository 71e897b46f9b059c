import { wallet } from "#app/bridge.ts";
import { walletService } from "#app/selectors/index.ts";
import { announced, type Command } from "#app/store/index.ts";
import { reported } from "../core/reported.ts";

/** Counts the wallet's tickets by their state. */
export const getStakeInfoAttempt = (): Command => async (dispatch, getState) => {
  const asking = announced(dispatch, "GETSTAKEINFO", async () => ({
    getStakeInfoResponse: await wallet.getStakeInfo(walletService(getState())!),
  }));
  await reported(asking);
};

/** Reads what a ticket costs now. */
export const getTicketPriceAttempt = (): Command => async (dispatch, getState) => {
  const asking = announced(dispatch, "GETTICKETPRICE", async () => ({
    getTicketPriceResponse: await wallet.getTicketPrice(walletService(getState())!),
  }));
  await reported(asking);
};
