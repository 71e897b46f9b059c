/** The ticket auto-buyer: the wallet daemon buys tickets for as long as its stream is open and the account holds enough. */

import { wallet } from "#app/bridge.ts";
import type { StreamedResponse } from "#app/constants/records.ts";
import { errorText, hasReason } from "#app/helpers/errors.ts";
import { required } from "#app/helpers/required.ts";
import { getMixedAccount, requireTicketBuyerService } from "#app/selectors/index.ts";
import type { Command } from "#app/store/index.ts";
import { relockAccounts, unlockAcctAndExecFn } from "../accounts/accountLocks.ts";
import { logFailure, runInBackground } from "../core/backgroundWork.ts";
import { setNeedsBallotdProcessTickets } from "./ticketProcessing.ts";
import { type BuyingAccount, type BuyingVSP, mixingAccounts } from "./ticketPurchase.ts";
import { updateUsedVSPs } from "./usedVSPs.ts";

type BuyerStream = StreamedResponse<unknown>;

/**
 * Starts the auto-buyer and leaves the accounts that it spends from unlocked until it stops. `balanceToMaintain` is in
 * atoms. Returns the running auto-buyer's stream, or nothing after a failure. Never throws.
 */
export const startTicketBuyerAttempt =
  (
    passphrase: string,
    account: BuyingAccount,
    balanceToMaintain: number,
    vsp: BuyingVSP,
  ): Command<BuyerStream | undefined> =>
  (dispatch, getState, session) =>
    // a second auto-buyer would buy the same number of tickets again
    session.once("ticket buyer", async () => {
      const { ticketAutoBuyerRunning, ticketBuyerCall } = getState().vsp;
      if (ticketAutoBuyerRunning) return ticketBuyerCall;
      return dispatch(start(passphrase, account, balanceToMaintain, vsp));
    });

const start =
  (
    passphrase: string,
    account: BuyingAccount,
    balanceToMaintain: number,
    vsp: BuyingVSP,
  ): Command<BuyerStream | undefined> =>
  async (dispatch, getState, session) => {
    const mixing = mixingAccounts(getState());
    const accountNum = account.encrypted ? account.value : undefined;
    const accounts = (getMixedAccount(getState()) ? [accountNum, mixing.changeAccount] : [accountNum]) as number[];
    const relock = () => logFailure(dispatch(relockAccounts(accounts)));

    const open = async () => {
      dispatch(setNeedsBallotdProcessTickets(true));
      const { host, pubkey } = vsp;
      const request = {
        ...mixing,
        balanceToMaintain,
        accountNum: required(accountNum, "account with a passphrase"),
        pubkey,
        host,
      };
      const ticketBuyerCall = await wallet.startTicketAutoBuyer(requireTicketBuyerService(getState()), request);
      session.follow(ticketBuyerCall, {
        end: (error) => {
          const hasFailed = error && !hasReason(error, "CANCELLED");
          dispatch(
            hasFailed
              ? { type: "STARTTICKETBUYER_FAILED", error: errorText(error) }
              : { type: "STOPTICKETBUYER_SUCCESS" },
          );
          runInBackground(relock());
        },
      });
      dispatch(updateUsedVSPs(vsp));
      // from here on, locking the accounts skips those of the auto-buyer
      dispatch({ type: "STARTTICKETBUYER_SUCCESS", ticketBuyerCall, balanceToMaintain, account });
      return ticketBuyerCall;
    };

    dispatch({ type: "STARTTICKETBUYER_ATTEMPT" });
    try {
      return await dispatch(unlockAcctAndExecFn(passphrase, accounts, open, true));
    } catch (error) {
      dispatch({ type: "STARTTICKETBUYER_FAILED", error });
      await relock();
      return undefined;
    }
  };

export const ticketBuyerCancel = (): Command => async (dispatch, getState) => {
  dispatch({ type: "STOPTICKETBUYER_ATTEMPT" });
  getState().vsp.ticketBuyerCall?.cancel();
};
