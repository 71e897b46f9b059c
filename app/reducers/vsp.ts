/** The voting service providers, their tickets, and the choices for the next purchase. */

import type { AutoBuyerSettings, UsedVSP } from "#app/constants/config.ts";
import type { HttpAnswer, StreamedResponse, VSPTrackedTickets } from "#app/constants/records.ts";
import { errorText } from "#app/helpers/errors.ts";
import type { ListedVSP, VSPInfo, VSPTicketStatus } from "#app/helpers/serviceAnswers.ts";
import {
  type Bare,
  type Failure,
  none,
  type Requests,
  type Rules,
  request,
  type StateOf,
  slice,
} from "./core/slice.ts";
import type { VSPFeeStatus } from "./grpc/normalizedTransactions.ts";

/** One VSP of the public list; `label` and `value` are its host. */
export type AvailableVSP = ListedVSP & { label: string; value: string; outdated?: boolean; pubkey?: string };

/**
 * Either an entry of the public list or just a host with an optional key. Only `host` is certain
 * in both cases, so check for `label`, `value` or `pubkey` before using them.
 */
export type ChosenVSP = AvailableVSP | { host: string; pubkey?: string };

/** Hashes of tickets by the status of their fee. */
export type VSPFeeStatusLists = Partial<Record<VSPFeeStatus, string[]>>;

/** `host` includes its scheme. */
export type VSPTicketsByHost = { host: string; tickets: string[] };

/** With the accounts of the ticket's voting address and commitment address. */
export type TrackedTickets = Readonly<
  Record<
    string,
    {
      host: string;
      tickets: (VSPTrackedTickets["tickets"][number] & { votingAccount?: number; commitmentAccount?: number })[];
    }
  >
>;

/**
 * Both the initial state and the reset at `CLOSEDAEMON_SUCCESS`. The listing is kept from one
 * wallet to the next, so a field added here is cleared only when the daemon closes.
 */
const NO_LISTING = {
  availableVSPs: none<AvailableVSP[]>(),
  availableVSPsError: none<unknown>(),
  /** the listed VSPs that returned their public key */
  availableVSPsPubkeys: none<(AvailableVSP & { pubkey: string })[]>(),
  availableVSPsPubkeysError: none<string>(),
};

/**
 * Everything except the public listing belongs to one wallet. The casts widen what the initial
 * values would give: an empty array or object has no element type, and 1 alone would not admit the
 * blank field.
 */
const fields = {
  application: NO_LISTING,
  wallet: {
    ticketAutoBuyerRunning: false,
    ticketBuyerCall: none<StreamedResponse<unknown>>(),
    balanceToMaintain: none<number>(),
    /** accounts of the auto-buyer, by name */
    account: none<string>(),
    maxFeePercentage: none<number>(),

    usedVSPs: [] as readonly UsedVSP[],
    rememberedVspHost: none<{ host: string; pubkey?: string } | null>(),
    /** by host */
    trackedTickets: {} as TrackedTickets,
    vspTickets: none<VSPFeeStatusLists>(),
    hasVSPTicketsError: false,
    unspentUnexpiredVspTickets: none<VSPTicketsByHost[]>(),

    needsProcessManagedTickets: true,
    canDisableProcessManaged: true,
    processManagedTicketsAttempt: false,
    processManagedTicketsError: none<string>(),
    processUnmanagedTicketsAttempt: false,
    processUnmanagedTicketsError: none<string>(),
    syncVSPRequestAttempt: false,
    syncVSPRequestError: none<string>(),
    setBallotdVoteChoicesRequestAttempt: false,
    setBallotdVoteChoicesError: none<string>(),
    resendBALLOTDVoteChoicesAttempt: false,
    resendBALLOTDVoteChoicesAttemptError: none<string>(),
    getVSPAttempt: false,
    /** in percent, by host, from the VSPs' own answers */
    vspFees: {} as Readonly<Record<string, number | undefined>>,
    getVSPTicketStatusAttempt: false,
    getVSPTicketStatusError: none<string>(),
    getUnspentUnexpiredVspTicketsAttempt: false,
    getUnspentUnexpiredVspTicketsError: none<string>(),

    /** by name */
    selectedAccountForTicketPurchase: none<string>(),
    selectedVSP: none<ChosenVSP>(),
    /** empty while its field is blank */
    numVSPicketsToBuy: 1 as number | "",
  },
};

/**
 * Follows from `fields`, including the widened types of its casts.
 */
export type VspState = StateOf<typeof fields>;

/**
 * Where a name of a family is declared again in the last part, the two types are intersected, so
 * the action carries what both ask for. Some of these actions, such as `GETAVAILABLEVSP_ATTEMPT`,
 * have no rule in this reducer.
 */
export type VspPayloads = Requests<
  | "SYNCVSPTICKETS"
  | "PROCESSMANAGEDTICKETS"
  | "PROCESSUNMANAGEDTICKETS"
  | "SETBALLOTDVOTECHOICE"
  | "RESENDBALLOTDVOTECHOICES"
  | "DISCOVERAVAILABLEVSPS"
  | "GETVSPTRACKEDTICKETS"
  | "STOPTICKETBUYER"
> &
  Requests<"GETVSP", { host: string; info: HttpAnswer<VSPInfo> }> &
  Requests<"GETVSP_TICKET_STATUS", { ticketStatus: VSPTicketStatus }> &
  Requests<"GETUNSPENTUNEXPIREDVSPTICKETS", { vsps: VSPTicketsByHost[] }> & {
    DISCOVERAVAILABLEVSPS_SUCCESS: { availableVSPs: AvailableVSP[] };
    DISCOVERAVAILABLEVSPS_FAILED: Failure;
    GETVSPSPUBKEYS_SUCCESS: { availableVSPsPubkeys: (AvailableVSP & { pubkey: string })[] };
    GETVSPSPUBKEYS_FAILED: Failure;
    CLOSEDAEMON_SUCCESS: Bare;
    STARTTICKETBUYER_ATTEMPT: Bare;
    STARTTICKETBUYER_SUCCESS: {
      ticketBuyerCall: StreamedResponse<unknown>;
      balanceToMaintain: number;
      account: { name: string };
    };
    STARTTICKETBUYER_FAILED: Failure;
    STOPTICKETBUYER_SUCCESS: Bare;
    SET_AUTOBUYER_SETTINGS: { autobuyerSettings?: AutoBuyerSettings | null };
    /** the lists of one or more fee statuses; the others stay unchanged */
    GETVSPTICKETSTATUS_SUCCESS: { vspTickets: VSPFeeStatusLists };
    HASVSPTICKETSERRORED: { hasVSPTicketsError: boolean };
    GETVSPTRACKEDTICKETS_SUCCESS: { trackedTickets: TrackedTickets };
    UPDATE_USED_VSPS: { usedVSPs: UsedVSP[] };
    SET_REMEMBERED_VSP_HOST: { rememberedVspHost?: { host: string; pubkey?: string } | null };
    SET_CANDISABLEPROCESSMANAGED: { value: boolean };
    /**
     * The same action also fills the state of the wallet loader. Only the field that is read here
     * is declared.
     */
    WALLET_LOADER_SETTINGS: { needsBallotdProcessManaged: boolean };
    SET_ACCOUNT_FOR_TICKET_PURCHASE: { account?: { name: string } };
    SET_SELECTED_VSP: { selectedVSP?: ChosenVSP };
    SET_NUM_TICKETS_TO_BUY: { numVSPicketsToBuy: number | "" };
    /** dispatched before `GETVSPSPUBKEYS_SUCCESS` or `_FAILED`, in place of an attempt of that name */
    GETAVAILABLEVSP_ATTEMPT: Bare;
  };

/**
 * Returns the same array unless a key really changes, so repeated answers from one VSP don't cause
 * new calculations. With hosts a and b and a new key for b, the result is a new array with the
 * same object for a and a copy of b that has the key. An answer without a key never erases a known
 * one, and a list that isn't loaded stays undefined.
 */
const withPubkey = (listing: AvailableVSP[] | undefined, host: string, pubkey: string | undefined) =>
  pubkey && listing?.some((vsp) => vsp.host === host && vsp.pubkey !== pubkey)
    ? listing.map((vsp) => (vsp.host === host ? { ...vsp, pubkey } : vsp))
    : listing;

/** The lists are read one after the other, so a ticket whose fee was paid meanwhile would stand in two of them. */
const withoutTickets = (lists: VSPFeeStatusLists | undefined, hashes: readonly string[]): VSPFeeStatusLists => {
  // A set, because each hash of each list is looked up in it, twice where a list has to be
  // filtered.
  const moved = new Set(hashes);
  // an unchanged list stays the same array, so that nothing is calculated again
  const rest = (list: string[]) =>
    list.some((hash) => moved.has(hash)) ? list.filter((hash) => !moved.has(hash)) : list;
  // A status whose tickets have all moved keeps its key with an empty list. Before the first
  // answer `lists` is undefined, and the result is an empty object.
  return Object.fromEntries(Object.entries(lists ?? {}).map(([status, list]) => [status, rest(list)]));
};

/**
 * A row written after a spread replaces the general row completely. `GETVSP_SUCCESS` and
 * `GETUNSPENTUNEXPIREDVSPTICKETS_SUCCESS` must therefore stay below their families and end the
 * attempt themselves, or its flag would remain true. `GETVSP_SUCCESS` also copies the earlier
 * fees, so the answer of one host doesn't remove those of the others.
 */
export const vsp = slice(fields, {
  DISCOVERAVAILABLEVSPS_SUCCESS: ({ availableVSPs }) => ({ availableVSPs, availableVSPsError: undefined }),
  // The old list is dropped, so a list and its error never stand side by side. The error is stored
  // as it comes and not as text, so its readers have to convert it.
  DISCOVERAVAILABLEVSPS_FAILED: ({ error }) => ({ availableVSPs: undefined, availableVSPsError: error }),
  GETVSPSPUBKEYS_SUCCESS: ({ availableVSPsPubkeys }) => ({
    availableVSPsPubkeys,
    availableVSPsPubkeysError: undefined,
  }),
  // Unlike a failed listing, this keeps the keys from an earlier success.
  GETVSPSPUBKEYS_FAILED: ({ error }) => ({ availableVSPsPubkeysError: errorText(error) }),
  // VSPs of another network don't accept tickets of this one
  CLOSEDAEMON_SUCCESS: NO_LISTING,

  STARTTICKETBUYER_ATTEMPT: { ticketAutoBuyerRunning: false },
  // The only row that sets the flag to true. Stopping or failing clears just the flag and leaves
  // `ticketBuyerCall` in place, so `ticketAutoBuyerRunning` tells whether the buyer runs, not the
  // presence of a call. The account is kept by name only.
  STARTTICKETBUYER_SUCCESS: ({ ticketBuyerCall, balanceToMaintain, account }) => ({
    ticketAutoBuyerRunning: true,
    ticketBuyerCall,
    balanceToMaintain,
    account: account.name,
  }),
  STARTTICKETBUYER_FAILED: { ticketAutoBuyerRunning: false },
  STOPTICKETBUYER_SUCCESS: { ticketAutoBuyerRunning: false },
  // Null or absent settings clear all three values. A later start of the buyer overwrites the
  // balance and the account with those it really uses, but not `maxFeePercentage`.
  SET_AUTOBUYER_SETTINGS: ({ autobuyerSettings }) => ({
    balanceToMaintain: autobuyerSettings?.balanceToMaintain,
    account: autobuyerSettings?.account,
    maxFeePercentage: autobuyerSettings?.maxFeePercentage,
  }),

  // The new lists must be spread last. Take A: [t1, t2] and B: [t3] in the state, and B: [t3, t2]
  // in the action: t2 and t3 are first taken out of the old lists, which leaves A: [t1] and B: [],
  // and then the new B replaces the empty one. In the other order B would end up empty. Lists that
  // arrive in the same action are not compared with each other.
  GETVSPTICKETSTATUS_SUCCESS: (changed, { vspTickets }) => ({
    vspTickets: { ...withoutTickets(vspTickets, Object.values(changed.vspTickets).flat()), ...changed.vspTickets },
  }),
  HASVSPTICKETSERRORED: ({ hasVSPTicketsError }) => ({ hasVSPTicketsError }),
  GETVSPTRACKEDTICKETS_SUCCESS: ({ trackedTickets }) => ({ trackedTickets }),
  UPDATE_USED_VSPS: ({ usedVSPs }) => ({ usedVSPs }),
  // Both null and undefined are stored as they come, so a reader must treat either as no
  // remembered host.
  SET_REMEMBERED_VSP_HOST: ({ rememberedVspHost }) => ({ rememberedVspHost }),
  SET_CANDISABLEPROCESSMANAGED: ({ value }) => ({ canDisableProcessManaged: value }),
  // `canDisableProcessManaged` goes back to true whenever settings are loaded, which undoes an
  // earlier `SET_CANDISABLEPROCESSMANAGED`.
  WALLET_LOADER_SETTINGS: ({ needsBallotdProcessManaged }) => ({
    needsProcessManagedTickets: needsBallotdProcessManaged,
    canDisableProcessManaged: true,
  }),

  ...request("SYNCVSPTICKETS", "syncVSPRequestAttempt", { error: "syncVSPRequestError" }),
  ...request("PROCESSMANAGEDTICKETS", "processManagedTicketsAttempt", { error: "processManagedTicketsError" }),
  ...request("PROCESSUNMANAGEDTICKETS", "processUnmanagedTicketsAttempt", { error: "processUnmanagedTicketsError" }),
  ...request("SETBALLOTDVOTECHOICE", "setBallotdVoteChoicesRequestAttempt", { error: "setBallotdVoteChoicesError" }),
  ...request("RESENDBALLOTDVOTECHOICES", "resendBALLOTDVoteChoicesAttempt", {
    error: "resendBALLOTDVoteChoicesAttemptError",
  }),
  ...request("GETVSP_TICKET_STATUS", "getVSPTicketStatusAttempt", { error: "getVSPTicketStatusError" }),
  ...request("GETUNSPENTUNEXPIREDVSPTICKETS", "getUnspentUnexpiredVspTicketsAttempt", {
    error: "getUnspentUnexpiredVspTicketsError",
  }),
  // Replaces the general success row, so it repeats the end of the attempt and the removal of the
  // error. The list arrives as `vsps` and is stored under a longer name.
  GETUNSPENTUNEXPIREDVSPTICKETS_SUCCESS: ({ vsps }) => ({
    getUnspentUnexpiredVspTicketsAttempt: false,
    getUnspentUnexpiredVspTicketsError: undefined,
    unspentUnexpiredVspTickets: vsps,
  }),
  ...request("GETVSP", "getVSPAttempt"),
  // a known key need not be requested again
  GETVSP_SUCCESS: ({ host, info }, { availableVSPs, vspFees }) => ({
    getVSPAttempt: false,
    vspFees: { ...vspFees, [host]: info.data.feepercentage },
    availableVSPs: withPubkey(availableVSPs, host, info.data.pubkey),
  }),

  // Without an account the choice is cleared. Only the name is kept, so the account itself has to
  // be looked up again for the purchase.
  SET_ACCOUNT_FOR_TICKET_PURCHASE: ({ account }) => ({ selectedAccountForTicketPurchase: account?.name }),
  // Undefined removes the choice. The object is stored as it is chosen, so a key that
  // `GETVSP_SUCCESS` adds to the listing later doesn't appear in it.
  SET_SELECTED_VSP: ({ selectedVSP }) => ({ selectedVSP }),
  // The blank field is stored as an empty string and not as 0, so check for a number before
  // calculating with it.
  SET_NUM_TICKETS_TO_BUY: ({ numVSPicketsToBuy }) => ({ numVSPicketsToBuy }),
} satisfies Rules<VspState, VspPayloads>);
