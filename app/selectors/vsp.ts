/** The voting service providers and their tickets, the next purchase, and the ticket auto-buyer. */
import { weakMapMemoize } from "reselect";
import {
  UNSPENT_TICKETS,
  VSP_FEE_PROCESS_CONFIRMED,
  VSP_FEE_PROCESS_ERRORED,
  VSP_FEE_PROCESS_PAID,
  VSP_FEE_PROCESS_STARTED,
} from "#app/constants/quelmont.ts";
import { UNIT_DIVISOR } from "#app/constants/tavrel.ts";
import type { NormalizedStakeTransaction, VSPFeeStatus } from "#app/reducers/grpc/normalizedTransactions.ts";
import type { State } from "#app/store/index.ts";
import { getAccountMixerRunning, visibleAccounts } from "./accounts.ts";
import { createSelector } from "./createSelector.ts";
import { field } from "./field.ts";
import { bool, createSelectorEager, or, uniq } from "./fp.ts";
import { purchaseTicketsRequestAttempt } from "./staking.ts";
import { olderTickets, stakeTransactions } from "./transactions.ts";

export const getAvailableVSPs = field("vsp", "availableVSPs");
export const getDiscoverAvailableVSPError = field("vsp", "availableVSPsError");
export const getAvailableVSPsPubkeys = field("vsp", "availableVSPsPubkeys");
export const isGetVSPAttempt = field("vsp", "getVSPAttempt");
export const getVSPFees = field("vsp", "vspFees");
/** The timeout of a request for a VSP's information, in milliseconds. */
export const getVSPInfoTimeoutTime = () => 5_000;

// the next purchase
export const getRememberedVspHost = field("vsp", "rememberedVspHost");
export const selectedVSP = field("vsp", "selectedVSP");
export const selectedAccountForTicketPurchase = field("vsp", "selectedAccountForTicketPurchase");
export const numVSPicketsToBuy = field("vsp", "numVSPicketsToBuy");

// tickets at VSPs
export const getVSPTicketsHashes = field("vsp", "vspTickets");
export const getVSPTicketStatusAttempt = field("vsp", "getVSPTicketStatusAttempt");
export const getHasVSPTicketsError = field("vsp", "hasVSPTicketsError");
export const isSyncingTickets = field("vsp", "syncVSPRequestAttempt");
export const needsProcessManagedTickets = field("vsp", "needsProcessManagedTickets");
export const canDisableProcessManaged = field("vsp", "canDisableProcessManaged");
export const isProcessingManaged = field("vsp", "processManagedTicketsAttempt");
export const isProcessingUnmanaged = field("vsp", "processUnmanagedTicketsAttempt");
export const unspentUnexpiredVspTickets = field("vsp", "unspentUnexpiredVspTickets");
export const setBallotdVoteChoicesAttempt = field("vsp", "setBallotdVoteChoicesRequestAttempt");
export const resendBALLOTDVoteChoicesAttempt = field("vsp", "resendBALLOTDVoteChoicesAttempt");
export const getVSPTrackedTickets = field("vsp", "trackedTickets");
/** The accounts that pay the fees of tracked tickets, without duplicates. */
export const getVSPTrackedTicketsCommitAccounts = createSelector([getVSPTrackedTickets], (tracked) =>
  uniq(
    Object.values(tracked)
      .flatMap(({ tickets }) => tickets.map(({ commitmentAccount }) => commitmentAccount))
      .filter((account) => account !== undefined),
  ),
);

/** Reuses the record of an unchanged ticket, so that its row does not render again. */
const withFeeStatus = weakMapMemoize((ticket: NormalizedStakeTransaction, feeStatus: VSPFeeStatus) => ({
  ...ticket,
  feeStatus,
}));

const unspentOfPage = weakMapMemoize((page: readonly NormalizedStakeTransaction[]) =>
  page.filter(({ status }) => UNSPENT_TICKETS.includes(status)),
);
/** Cached by page: only changed pages of a long history are searched again. */
export const unspentTickets = createSelector([stakeTransactions, olderTickets], (listed, older) =>
  [...listed.pages, ...older.pages].flatMap((page) => unspentOfPage(page)),
);

/** The unspent tickets with this fee status, the last listed first; undefined when none is listed. */
const unspentWithFee = (feeStatus: VSPFeeStatus) => {
  const places = createSelector([(state) => getVSPTicketsHashes(state)?.[feeStatus]], (hashes) =>
    hashes?.length ? new Map(hashes.map((hash, place) => [hash, place])) : undefined,
  );
  return createSelector(
    [places, unspentTickets],
    (placeOf, tickets) =>
      placeOf &&
      tickets
        .filter(({ txHash }) => placeOf.has(txHash))
        .sort((a, b) => (placeOf.get(b.txHash) ?? 0) - (placeOf.get(a.txHash) ?? 0))
        .map((ticket) => withFeeStatus(ticket, feeStatus)),
  );
};

const ticketsWithFailedFee = unspentWithFee(VSP_FEE_PROCESS_ERRORED);
export const hasTicketFeeError = (state: State) => Boolean(ticketsWithFailedFee(state)?.length);

/** The VSPs' unspent tickets by the status of their fees, once these are loaded. */
export const vspTicketsByFeeStatus = createSelector(
  [
    bool(getVSPTicketsHashes),
    unspentWithFee(VSP_FEE_PROCESS_STARTED),
    unspentWithFee(VSP_FEE_PROCESS_PAID),
    ticketsWithFailedFee,
    unspentWithFee(VSP_FEE_PROCESS_CONFIRMED),
  ],
  (isKnown, ...lists) =>
    isKnown
      ? (Object.fromEntries(lists.flatMap((list, feeStatus) => (list ? [[feeStatus, list]] : []))) as Partial<
          Record<VSPFeeStatus, NormalizedStakeTransaction[]>
        >)
      : undefined,
);

// the auto-buyer
export const getTicketAutoBuyerRunning = field("vsp", "ticketAutoBuyerRunning");
/** The account's name. */
export const getVSPTicketBuyerAccount = field("vsp", "account");
export const buyerAccount = createSelectorEager([visibleAccounts, getVSPTicketBuyerAccount], (visible, account) =>
  visible.find(({ name }) => name === account),
);
export const buyerMaxFeePercentage = field("vsp", "maxFeePercentage");
/** `value` is in coins, whatever the display unit. */
export const buyerBalanceToMaintain = createSelector([field("vsp", "balanceToMaintain")], (atomValue) =>
  atomValue === undefined ? undefined : { atomValue, value: atomValue / UNIT_DIVISOR },
);

/**
 * Services that must not be interrupted: while one runs, the application does not close and its accounts stay unlocked.
 */
export const getRunningIndicator = or(getAccountMixerRunning, getTicketAutoBuyerRunning, purchaseTicketsRequestAttempt);
