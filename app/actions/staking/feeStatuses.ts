/** Reads which of the wallet's tickets have paid the fee of their VSP. */
import { wallet } from "#app/bridge.ts";
import {
  VSP_FEE_PROCESS_CONFIRMED,
  VSP_FEE_PROCESS_ERRORED,
  VSP_FEE_PROCESS_PAID,
  VSP_FEE_PROCESS_STARTED,
} from "#app/constants/quelmont.ts";
import type { NormalizedStakeTransaction, VSPFeeStatus } from "#app/reducers/grpc/normalizedTransactions.ts";
import { requireWalletService } from "#app/selectors/index.ts";
import type { Command } from "#app/store/index.ts";

/** Reads the tickets with one fee status, and sets it on those that are loaded. */
export const getVSPTicketsByFeeStatus =
  (feeStatus: VSPFeeStatus): Command<string[]> =>
  async (dispatch, getState) => {
    dispatch({ type: "GETVSPTICKETSTATUS_ATTEMPT" });
    try {
      // Requiring the service inside the `try` means that its failure is reported like one of the
      // request.
      const { ticketHashes } = await wallet.getVSPTicketsByFeeStatus(requireWalletService(getState()), feeStatus);
      // Read after the wait, so that tickets loaded in the meantime are marked too.
      const { stakeTransactions: loaded, olderTickets: older, recentStakeTransactions: recent } = getState().grpc;
      const isListed = new Set(ticketHashes);
      // Tickets that already have this status are left out, and the others are copied, not changed
      // in place. Of three listed tickets with two already paid, reading the paid ones yields one
      // new object.
      const marked = (tickets: readonly NormalizedStakeTransaction[]) =>
        tickets.filter((ticket) => ticket.feeStatus !== feeStatus).map((ticket) => ({ ...ticket, feeStatus }));
      // Only ever raises the flag: an empty answer does not clear it.
      if (feeStatus === VSP_FEE_PROCESS_ERRORED && ticketHashes.length > 0) {
        dispatch({ type: "HASVSPTICKETSERRORED", hasVSPTicketsError: true });
      }
      // Hashes of tickets that are not loaded yield an empty array, which `flatMap` drops. They
      // still appear in `vspTickets`.
      dispatch({
        type: "GETVSPTICKETSTATUS_SUCCESS",
        vspTickets: { [feeStatus]: ticketHashes },
        stakeTransactions: marked(ticketHashes.flatMap((hash) => loaded.get(hash) ?? older.get(hash) ?? [])),
        recentStakeTransactions: marked(recent.filter(({ txHash }) => isListed.has(txHash))),
      });
      return ticketHashes;
    } catch (error) {
      // Thrown on after being recorded, so reading all statuses ends at the first failure.
      dispatch({ type: "GETVSPTICKETSTATUS_FAILED", error });
      throw error;
    }
  };

/** Reads the tickets of every fee status, the failed ones first. */
export const getAllVSPTickets = (): Command => async (dispatch) => {
  // One after the other: a ticket whose fee moves from started to paid between two reads ends up
  // with the later status.
  await dispatch(getVSPTicketsByFeeStatus(VSP_FEE_PROCESS_ERRORED));
  await dispatch(getVSPTicketsByFeeStatus(VSP_FEE_PROCESS_STARTED));
  await dispatch(getVSPTicketsByFeeStatus(VSP_FEE_PROCESS_PAID));
  await dispatch(getVSPTicketsByFeeStatus(VSP_FEE_PROCESS_CONFIRMED));
};
