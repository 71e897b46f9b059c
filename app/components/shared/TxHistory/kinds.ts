/** The labels and icons for the types and statuses in a record. */
import * as words from "#app/constants/quelmont.ts";
import type { NormalizedWalletTransaction, VSPFeeStatus } from "#app/reducers/grpc/normalizedTransactions.ts";

/**
 * These statuses serve as the kind themselves; a record with another status is classified by its
 * type.
 */
const ownKinds: readonly string[] = [words.MISSED, words.UNMINED, words.IMMATURE, words.LIVE];

/**
 * The result selects the row component, the icon class and the icon's name. A live ticket gives
 * "live"; a voted one gives "ticket", for which `isLive` is false, so it gets the row with the
 * reward.
 */
export const kindOf = (tx: NormalizedWalletTransaction): string => {
  if (tx.isStake) return ownKinds.includes(tx.status) ? tx.status : tx.txType;
  // Tested before `mixedTx`, so a transaction with both flags is a self transfer.
  if (tx.selfTx) return words.SELFTRANSFER;
  if (tx.mixedTx) return words.MIXED;
  // A regular transaction is told by its direction, such as "sent"; others keep their type, such
  // as "coinbase".
  return tx.txType === words.REGULAR ? tx.txDirection : tx.txType;
};

/** Tickets that have not voted yet. */
export const isLive = (kind: string): boolean =>
  kind === words.UNMINED || kind === words.IMMATURE || kind === words.LIVE;

type Text = { id: string; defaultMessage: string };

/**
 * Holds statuses and transaction types side by side. The type promises a text for any string, so a
 * reader must still expect undefined for an unknown key.
 */
export const messageByType: Readonly<Record<string, Text>> = {
  [words.TICKET]: { id: "transaction.type.ticket", defaultMessage: "Purchased" },
  [words.VOTED]: { id: "transaction.type.voted", defaultMessage: "Voted" },
  [words.REVOKED]: { id: "transaction.type.revoked", defaultMessage: "Revoked" },
  [words.VOTE]: { id: "transaction.type.vote", defaultMessage: "Vote" },
  [words.REVOCATION]: { id: "transaction.type.revocation", defaultMessage: "Revocation" },
  [words.UNMINED]: { id: "transaction.type.unmined", defaultMessage: "Unmined" },
  [words.IMMATURE]: { id: "transaction.type.immature", defaultMessage: "Immature" },
  [words.MISSED]: { id: "transaction.type.missed", defaultMessage: "Missed" },
  [words.EXPIRED]: { id: "transaction.type.expired", defaultMessage: "Expired" },
  [words.LIVE]: { id: "transaction.type.live", defaultMessage: "Live" },
};

/**
 * Looked up with the result of `kindOf` for transactions that are not tickets; kinds absent here
 * use `otherIconTooltip`.
 */
export const iconTooltipByType: Readonly<Record<string, Text>> = {
  [words.MIXED]: { id: "txhistory.icon.mixed", defaultMessage: "Mix" },
  [words.SELFTRANSFER]: { id: "txhistory.icon.self", defaultMessage: "Self transfer" },
  [words.TRANSACTION_DIR_RECEIVED]: { id: "txhistory.icon.received", defaultMessage: "Received" },
  [words.TRANSACTION_DIR_SENT]: { id: "txhistory.icon.sent", defaultMessage: "Sent" },
  [words.TICKET_FEE]: { id: "txhistory.icon.ticketfee", defaultMessage: "Ticket fee" },
};
export const otherIconTooltip: Text = { id: "txhistory.icon.transaction", defaultMessage: "Transaction" };

/**
 * The key type makes the compiler demand a label for each fee status.
 */
export const feeStatusToStringMap: Readonly<Record<VSPFeeStatus, Text>> = {
  [words.VSP_FEE_PROCESS_STARTED]: { id: "vsp.ticket.started", defaultMessage: "Processing" },
  [words.VSP_FEE_PROCESS_PAID]: { id: "vsp.ticket.paid", defaultMessage: "Paid" },
  [words.VSP_FEE_PROCESS_ERRORED]: { id: "vsp.ticket.error", defaultMessage: "Error" },
  [words.VSP_FEE_PROCESS_CONFIRMED]: { id: "vsp.ticket.confirmed", defaultMessage: "Confirmed" },
};

/**
 * These two keys are not statuses in a record: `feeStatusOf` derives them from the number of
 * inputs.
 */
export const OLD_VSP = "OLD_VSP";
export const SOLO_PURCHASE = "SOLO_PURCHASE";

/** The label for tickets without a fee status. */
export const ticketMap = {
  [OLD_VSP]: { id: "privacy.ticket.old", defaultMessage: "Old VSP" },
  [SOLO_PURCHASE]: { id: "privacy.ticket.solo", defaultMessage: "Solo" },
} as const;
