/** Buys tickets, and registers each with a VSP that votes with it. */

import { wallet } from "#app/bridge.ts";
import type { MixingAccounts, PurchasedTickets } from "#app/constants/records.ts";
import { hasReason } from "#app/helpers/errors.ts";
import { required } from "#app/helpers/required.ts";
import {
  currentBlockHeight,
  getAccountMixerRunning,
  getChangeAccount,
  getMixedAccount,
  getMixedAccountBranch,
  isWatchingOnly,
  requireWalletService,
  ticketPrice,
} from "#app/selectors/index.ts";
import { type Command, type State, WalletClosed } from "#app/store/index.ts";
import { unlockAcctAndExecFn } from "../accounts/accountLocks.ts";
import { logFailure, runInBackground } from "../core/backgroundWork.ts";
import { retryInWallet } from "../core/retryInWallet.ts";
import { runChange } from "../core/runChange.ts";
import { listUnminedTransactions } from "../notifications/newTransactions.ts";
import { runAccountMixer, stopAccountMixer } from "../privacy/accountMixer.ts";
import { listUnspentOutputs } from "../transactions/transactionInputs.ts";
import { setNeedsBallotdProcessTickets } from "./ticketProcessing.ts";
import { getVSPTrackedTickets } from "./trackedTickets.ts";
import { updateUsedVSPs } from "./usedVSPs.ts";

/** An account in the form that the account pickers return. */
export type BuyingAccount = { value: number; name: string; spendable: number; encrypted: boolean };
export type BuyingVSP = { host: string; pubkey: string };

const NOT_ENOUGH_OUTPUTS = `Not enough utxo. Need to break the input so one can be reserved
            for paying the fee.`;

export const mixingAccounts = (state: State): MixingAccounts => ({
  mixedAccount: getMixedAccount(state),
  changeAccount: getChangeAccount(state),
  mixedAcctBranch: getMixedAccountBranch(state),
});

/**
 * Buys tickets. A running mixer is paused meanwhile, but not for a wrong passphrase, with which it could not continue. A
 * watching-only wallet receives the unsigned transactions. Never throws.
 */
export const purchaseTicketsAttempt =
  (passphrase: string, account: BuyingAccount, numTickets: number, vsp: BuyingVSP): Command =>
  async (dispatch, getState) => {
    let isMixerPaused = false;
    const buy = async () => {
      isMixerPaused = getAccountMixerRunning(getState());
      if (isMixerPaused) await dispatch(stopAccountMixer());
      await dispatch(buyTickets(account, numTickets, vsp));
    };
    // the first account pays the VSP's fees
    const accounts = account.value === 0 ? [0] : [account.value, 0];
    try {
      // a watching-only wallet has no passphrases
      await (isWatchingOnly(getState()) ? buy() : dispatch(unlockAcctAndExecFn(passphrase, accounts, buy)));
    } catch (error) {
      dispatch({ type: "PURCHASETICKETS_FAILED", error });
    }
    if (!isMixerPaused) return;
    const { mixedAccount, changeAccount, mixedAcctBranch } = mixingAccounts(getState());
    runInBackground(
      dispatch(
        runAccountMixer({
          passphrase,
          mixedAccount: required(mixedAccount, "mixed account"),
          changeAccount: required(changeAccount, "unmixed account"),
          mixedAccountBranch: mixedAcctBranch ?? 0,
        }),
      ),
    );
  };

/** How often a failed request is repeated before the purchase. */
const RETRIES = 2;

/** If the daemon's answer is lost, finds the tickets that it has bought all the same. */
const requestTickets =
  (account: BuyingAccount, numTickets: number, vsp: BuyingVSP): Command<PurchasedTickets> =>
  async (_dispatch, getState, session) => {
    const state = getState();
    const service = requireWalletService(state);
    const height = currentBlockHeight(state);
    const listRecent = async () =>
      (await wallet.getTickets(service, height, -1)).flatMap(({ ticket }) => ticket.txHash ?? []);
    const earlier = new Set(await retryInWallet(listRecent, RETRIES));
    let bought: PurchasedTickets | undefined;
    const readBought = async () => {
      const ticketHashes = (await listRecent()).filter((hash) => !earlier.has(hash));
      bought =
        ticketHashes.length > 0 ? { ticketHashes, ticketHashesList: [], ticketsList: [], splitTx: "" } : undefined;
      return ticketHashes.length >= numTickets ? bought : undefined;
    };
    const buy = () =>
      wallet.purchaseTickets(service, account, numTickets, !isWatchingOnly(state), vsp, mixingAccounts(state));
    try {
      return await runChange(session, buy, readBought);
    } catch (error) {
      // the daemon has bought fewer tickets, and will buy no more
      if (bought && hasReason(error, "CHANGE_NOT_MADE")) return bought;
      throw error;
    }
  };

const buyTickets =
  (account: BuyingAccount, numTickets: number, vsp: BuyingVSP): Command =>
  async (dispatch, getState) => {
    dispatch({ type: "PURCHASETICKETS_ATTEMPT" });
    const isSigned = !isWatchingOnly(getState());
    let purchaseTicketsResponse: PurchasedTickets;
    try {
      dispatch(setNeedsBallotdProcessTickets(true));
      purchaseTicketsResponse = await dispatch(requestTickets(account, numTickets, vsp));
    } catch (error) {
      if (error instanceof WalletClosed) throw error;
      const isForOutputs = await dispatch(lacksOutputs(error, account, numTickets));
      dispatch({ type: "PURCHASETICKETS_FAILED", error: isForOutputs ? NOT_ENOUGH_OUTPUTS : error });
      return;
    }
    await dispatch(getVSPTrackedTickets());
    if (!isSigned) {
      dispatch({ type: "CREATE_UNSIGNEDTICKETS_SUCCESS", purchaseTicketsResponse });
      return;
    }
    // the user looks at the new tickets next, and closing the application must warn of their unpaid fees
    await logFailure(dispatch(listUnminedTransactions()));
    const isLess = purchaseTicketsResponse.ticketHashes.length < numTickets;
    dispatch(
      isLess
        ? { type: "PURCHASETICKETS_SUCCESS_LESS", purchaseTicketsResponse, numAttempted: numTickets }
        : { type: "PURCHASETICKETS_SUCCESS", purchaseTicketsResponse },
    );
    dispatch(updateUsedVSPs(vsp));
  };

/** Whether the account holds enough, but in too few coins: each ticket spends one coin, and its fee another. */
const lacksOutputs =
  (error: unknown, account: BuyingAccount, numTickets: number): Command<boolean> =>
  async (dispatch, getState) => {
    if (!hasReason(error, "INSUFFICIENT_BALANCE")) return false;
    const outputs = await dispatch(listUnspentOutputs(account.value));
    const price = ticketPrice(getState());
    return price !== undefined && outputs.length < 2 * numTickets && account.spendable > price * numTickets;
  };
