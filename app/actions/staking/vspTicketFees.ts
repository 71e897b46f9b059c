/**
 * Has the wallet daemon pay VSP fees and register tickets, and reads the progress.
 *
 * The daemon pays from accounts that must be unlocked. It knows itself which tickets a VSP has and what is due; the
 * page only names the VSP and the accounts that pay.
 */
import { wallet } from "#app/bridge.ts";
import {
  defaultSpendingAccount,
  getAvailableVSPsPubkeys,
  getChangeAccount,
  getMixedAccount,
  requireChangeAccount,
  requireWalletService,
} from "#app/selectors/index.ts";
import { type Command, runRequest, type State, WalletClosed } from "#app/store/index.ts";
import { unlockAllAcctAndExecFn } from "../accounts/accountLocks.ts";
import { logFailure, runInBackground } from "../core/backgroundWork.ts";
import { reviseTicketsTakenOver } from "../transactions/transactionRevision.ts";
import { getAllVSPTickets } from "./feeStatuses.ts";
import { addOwnVSPs } from "./ownVSPs.ts";
import { getVSPTrackedTickets } from "./trackedTickets.ts";
import { getVSPsPubkeys, withPubkey } from "./vspListing.ts";

const PAUSE_AFTER_RETRY = 500;

/** The account that pays a VSP, and the account that receives the change: mixed coins are kept apart from others. */
export const vspFeeAccounts = (state: State): [feeAccount: number, changeAccount: number] => {
  const mixedAccount = getMixedAccount(state);
  if (mixedAccount) return [mixedAccount, requireChangeAccount(state)];
  const account = defaultSpendingAccount(state)?.value ?? 0;
  return [account, account];
};

/**
 * Has the daemon check the wallet's tickets at every VSP, listed or not, and pay what is due. If one VSP fails, the
 * others still continue with the unlocked accounts; then the first failure is thrown.
 */
export const processManagedTickets =
  (passphrase: string): Command =>
  async (dispatch, getState) => {
    await runRequest(dispatch, "PROCESSMANAGEDTICKETS", async () => {
      const known = getAvailableVSPsPubkeys(getState());
      // if no VSP could be reached the last time, the work is still to be done
      const listed = known?.length ? known : await logFailure(dispatch(getVSPsPubkeys()));
      const all = await dispatch(addOwnVSPs(listed));
      const vsps = (await Promise.all(all.map((vsp) => dispatch(withPubkey(vsp))))).filter((vsp) => vsp !== undefined);
      const service = requireWalletService(getState());
      const accounts = vspFeeAccounts(getState());
      const process = async () => {
        const outcomes = await Promise.allSettled(
          vsps.map(({ host, pubkey }) => wallet.processManagedTickets(service, host, pubkey, ...accounts)),
        );
        await dispatch(getVSPTrackedTickets());
        return outcomes.find((outcome) => outcome.status === "rejected");
      };
      const failure = await dispatch(unlockAllAcctAndExecFn(passphrase, process));
      await dispatch(getAllVSPTickets());
      if (failure) throw failure.reason;
      return {};
    });
  };

/**
 * Registers all tickets without a VSP with this one. Returns null, or the error instead of throwing it. Without a
 * passphrase no account is unlocked.
 */
export const processUnmanagedTickets =
  (passphrase: string | undefined, vspHost: string, vspPubkey: string): Command<unknown> =>
  async (dispatch, getState) => {
    const processing = runRequest(dispatch, "PROCESSUNMANAGEDTICKETS", async () => {
      const service = requireWalletService(getState());
      const accounts = vspFeeAccounts(getState());
      const process = () => wallet.processUnmanagedTicketsStartup(service, vspHost, vspPubkey, ...accounts);
      await (passphrase ? dispatch(unlockAllAcctAndExecFn(passphrase, process)) : process());
      await dispatch(getAllVSPTickets());
      runInBackground(dispatch(reviseTicketsTakenOver()));
      return {};
    });
    try {
      await processing;
      return null;
    } catch (error) {
      if (error instanceof WalletClosed) throw error;
      return error;
    }
  };

type SyncVSPTickets = { passphrase: string; vspHost: string; vspPubkey: string; account: number };

/** Retries the failed fee payments to this VSP. `account` pays if the wallet has no mixed account. Never throws. */
export const syncVSPTicketsRequest =
  ({ passphrase, vspHost, vspPubkey, account }: SyncVSPTickets): Command =>
  async (dispatch, getState, session) => {
    const retrying = runRequest(dispatch, "SYNCVSPTICKETS", async () => {
      const state = getState();
      const feeAccount = getMixedAccount(state) || account;
      const changeAccount = getChangeAccount(state) || account;
      const retry = () =>
        wallet.syncVSPTickets(requireWalletService(state), vspHost, vspPubkey, feeAccount, changeAccount);
      await dispatch(unlockAllAcctAndExecFn(passphrase, retry));
      return {};
    });
    // reads the tickets of every status: a ticket whose fee is paid now has moved to another list
    if (await logFailure(retrying)) runInBackground(dispatch(getAllVSPTickets()));
    // the other VSPs may have failed fee payments too
    session.after(PAUSE_AFTER_RETRY, () => runInBackground(dispatch(processManagedTickets(passphrase))));
  };
