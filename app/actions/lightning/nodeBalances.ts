/** The node's own information, and its balances: in the wallet account and in its channels. */
import { ln } from "#app/bridge.ts";
import type { Command, Step } from "#app/store/index.ts";
import { newestAnswer } from "../core/answerOrder.ts";
import { runInBackground } from "../core/backgroundWork.ts";

export const updateLNWalletInfo = (): Command => async (dispatch, getState) => {
  const { client } = getState().ln;
  if (client) dispatch({ ...(await ln.getInfo(client)), type: "LNWALLET_INFO_UPDATED" });
};

export const updateLNWalletBalances = (): Command => async (dispatch, getState, session) => {
  const { client } = getState().ln;
  if (!client) return;
  const balances = await newestAnswer(session, "balances of the node's account", () => ln.getWalletBalance(client));
  if (balances) dispatch({ type: "LNWALLET_BALANCE_UPDATED", balances });
};

export const updateLNChannelBalances = (): Command => async (dispatch, getState, session) => {
  const { client } = getState().ln;
  if (!client) return;
  const channelBalances = await newestAnswer(session, "balances of the channels", () => ln.getChannelBalance(client));
  if (channelBalances) dispatch({ type: "LNWALLET_CHANNELBALANCE_UPDATED", channelBalances });
};

/** The delay until the daemon knows a transaction that the account has sent. */
const FUNDS_DELAY = 3000;

export const updateFundsLater = (): Step => (dispatch, _getState, session) => {
  session.after(FUNDS_DELAY, () => runInBackground(dispatch(updateLNWalletBalances())));
};
