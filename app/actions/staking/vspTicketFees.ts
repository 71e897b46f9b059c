/**
 * Has the wallet daemon pay VSPs and hand them tickets, and reads how far it is.
 *
 * The daemon pays from accounts that must be unlocked. Which tickets a VSP serves, and what is due, is the daemon's to
 * know; the page only says which VSP, and which accounts pay.
 */
import { wallet } from "#app/bridge.ts";
import {
  VSP_FEE_PROCESS_CONFIRMED,
  VSP_FEE_PROCESS_ERRORED,
  VSP_FEE_PROCESS_PAID,
  VSP_FEE_PROCESS_STARTED,
} from "#app/constants/quelmont.ts";
import type { NormalizedStakeTransaction, VSPFeeStatus } from "#app/reducers/grpc/normalizedTransactions.ts";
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
import { getVSPTrackedTickets } from "../tickets/trackedTickets.ts";
import { reviseTicketsTakenOver } from "../transactions/transactionRevision.ts";
import { getVSPsPubkeys } from "./vspListing.ts";

const PAUSE_AFTER_RETRY = 500;

/** Who pays a VSP, and where the change goes: mixed coins stay apart from the others. */
export const vspFeeAccounts = (state: State): [feeAccount: number, changeAccount: number] => {
  const mixedAccount = getMixedAccount(state);
  if (mixedAccount) return [mixedAccount, requireChangeAccount(state)];
  const account = defaultSpendingAccount(state)?.value ?? 0;
  return [account, account];
};

/** Reads which tickets are in one state of their fee, and marks those that are loaded. */
export const getVSPTicketsByFeeStatus =
  (feeStatus: VSPFeeStatus): Command<string[]> =>
  async (dispatch, getState) => {
    dispatch({ type: "GETVSPTICKETSTATUS_ATTEMPT" });
    try {
      const { ticketHashes } = await wallet.getVSPTicketsByFeeStatus(requireWalletService(getState()), feeStatus);
      const { stakeTransactions: loaded, olderTickets: older, recentStakeTransactions: recent } = getState().grpc;
      const isListed = new Set(ticketHashes);
      const marked = (tickets: readonly NormalizedStakeTransaction[]) =>
        tickets.filter((ticket) => ticket.feeStatus !== feeStatus).map((ticket) => ({ ...ticket, feeStatus }));
      if (feeStatus === VSP_FEE_PROCESS_ERRORED && ticketHashes.length > 0) {
        dispatch({ type: "HASVSPTICKETSERRORED", hasVSPTicketsError: true });
      }
      dispatch({
        type: "GETVSPTICKETSTATUS_SUCCESS",
        vspTickets: { [feeStatus]: ticketHashes },
        stakeTransactions: marked(ticketHashes.flatMap((hash) => loaded.get(hash) ?? older.get(hash) ?? [])),
        recentStakeTransactions: marked(recent.filter(({ txHash }) => isListed.has(txHash))),
      });
      return ticketHashes;
    } catch (error) {
      dispatch({ type: "GETVSPTICKETSTATUS_FAILED", error });
      throw error;
    }
  };

const getAllVSPTickets = (): Command => async (dispatch) => {
  await dispatch(getVSPTicketsByFeeStatus(VSP_FEE_PROCESS_ERRORED));
  await dispatch(getVSPTicketsByFeeStatus(VSP_FEE_PROCESS_STARTED));
  await dispatch(getVSPTicketsByFeeStatus(VSP_FEE_PROCESS_PAID));
  await dispatch(getVSPTicketsByFeeStatus(VSP_FEE_PROCESS_CONFIRMED));
};

/**
 * Has every listed VSP look after the tickets that it has, and pays what is due. One that fails stops none of the others,
 * which still pay from the unlocked accounts; then the first failure is thrown.
 */
export const processManagedTickets =
  (passphrase: string): Command =>
  async (dispatch, getState) => {
    await runRequest(dispatch, "PROCESSMANAGEDTICKETS", async () => {
      const known = getAvailableVSPsPubkeys(getState());
      // when none could be reached the last time, it is not yet done
      const vsps = known?.length ? known : await dispatch(getVSPsPubkeys());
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
 * Hands the tickets that no VSP looks after to this one. Gives null, or its failure instead of raising it. Without a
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

export type SyncVSPTickets = { passphrase: string; vspHost: string; vspPubkey: string; account: number };

/** Pays again, to this VSP, the fees that could not be paid. The account pays if the wallet mixes no coins. Never fails. */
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
    if (await logFailure(retrying)) runInBackground(dispatch(getVSPTicketsByFeeStatus(VSP_FEE_PROCESS_ERRORED)));
    // the other VSPs may have tickets in error too
    session.after(PAUSE_AFTER_RETRY, () => runInBackground(dispatch(processManagedTickets(passphrase))));
  };
