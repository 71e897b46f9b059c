/** The node's own information, and its balances: in the wallet account and in its channels. */
import { ln } from "#app/bridge.ts";
import type { Step } from "#app/store/index.ts";
import { runInBackground } from "../core/backgroundWork.ts";
import { loading } from "./nodeData.ts";

export const updateLNWalletInfo = loading(
  "information",
  (client) => ln.getInfo(client),
  (info) => ({ ...info, type: "LNWALLET_INFO_UPDATED" }),
);

export const updateLNWalletBalances = loading(
  "balances",
  (client) => ln.getWalletBalance(client),
  (balances) => ({ type: "LNWALLET_BALANCE_UPDATED", balances }),
);

export const updateLNChannelBalances = loading(
  "channel balances",
  (client) => ln.getChannelBalance(client),
  (channelBalances) => ({ type: "LNWALLET_CHANNELBALANCE_UPDATED", channelBalances }),
);

/** The delay until the daemon knows a transaction that the account has sent. */
const FUNDS_DELAY = 3000;

export const updateFundsLater = (): Step => (dispatch, _getState, session) => {
  session.after(FUNDS_DELAY, () => runInBackground(dispatch(updateLNWalletBalances())));
};
