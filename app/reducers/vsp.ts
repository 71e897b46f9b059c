/** The voting service providers, the tickets they serve, and what is chosen for the next purchase. */
import type { AutoBuyerSettings } from "#app/constants/config.ts";
import type { ListedVSP, StreamedResponse, VSPTrackedTickets } from "#app/constants/records.ts";
import {
  type Bare,
  type Failure,
  none,
  type Requests,
  type Rules,
  request,
  type StateOf,
  slice,
} from "#app/store/slice.ts";
import type { VSPFeeStatus } from "./grpc.ts";

/** One VSP of the public listing; `label` and `value` are its host. */
export type AvailableVSP = ListedVSP & { label: string; value: string; outdated?: boolean; pubkey?: string };

export type ChosenVSP = AvailableVSP | { host: string; pubkey?: string };

/** Hashes of tickets by the state of their fee. */
export type VSPFeeStatusLists = Partial<Record<VSPFeeStatus, string[]>>;

/** `host` carries its scheme. */
export type VSPTicketsByHost = { host: string; tickets: string[] };

/** With the accounts that the ticket's two addresses belong to. */
export type TrackedTickets = Readonly<
  Record<
    string,
    {
      host: string;
      tickets: (VSPTrackedTickets["tickets"][number] & { votingAccount?: number; commitmentAccount?: number })[];
    }
  >
>;

const NO_LISTING = {
  availableVSPs: none<AvailableVSP[]>(),
  availableVSPsError: none<unknown>(),
  /** the listed ones that gave their key */
  availableVSPsPubkeys: none<AvailableVSP[]>(),
};

const fields = {
  application: NO_LISTING,
  wallet: {
    ticketAutoBuyerRunning: false,
    ticketBuyerCall: none<StreamedResponse<unknown>>(),
    balanceToMaintain: none<number>(),
    /** the auto-buyer's, by name */
    account: none<string>(),
    maxFeePercentage: none<number>(),

    rememberedVspHost: none<{ host: string; pubkey?: string } | null>(),
    /** by host */
    trackedTickets: {} as TrackedTickets,
    vspTickets: none<VSPFeeStatusLists>(),
    hasVSPTicketsError: false,
    unspentUnexpiredVspTickets: none<VSPTicketsByHost[]>(),

    needsProcessManagedTickets: true,
    canDisableProcessManaged: true,
    processManagedTicketsAttempt: false,
    processUnmanagedTicketsAttempt: false,
    syncVSPRequestAttempt: false,
    setBallotdVoteChoicesRequestAttempt: false,
    resendBALLOTDVoteChoicesAttempt: false,
    getVSPAttempt: false,
    getVSPTicketStatusAttempt: false,

    /** by name */
    selectedAccountForTicketPurchase: none<string>(),
    selectedVSP: none<ChosenVSP>(),
    numVSPicketsToBuy: 1,
  },
};

export type VspState = StateOf<typeof fields>;

export type VspPayloads = Requests<
  | "SYNCVSPTICKETS"
  | "PROCESSMANAGEDTICKETS"
  | "PROCESSUNMANAGEDTICKETS"
  | "SETBALLOTDVOTECHOICE"
  | "GETVSP"
  | "RESENDBALLOTDVOTECHOICES"
  | "GETVSP_TICKET_STATUS"
> & {
  DISCOVERAVAILABLEVSPS_SUCCESS: { availableVSPs: AvailableVSP[] };
  DISCOVERAVAILABLEVSPS_FAILED: Failure;
  GETVSPSPUBKEYS_SUCCESS: { availableVSPsPubkeys: AvailableVSP[] };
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
  /** the lists of one fee state or more; the others stay */
  GETVSPTICKETSTATUS_SUCCESS: { vspTickets: VSPFeeStatusLists };
  HASVSPTICKETSERRORED: { hasVSPTicketsError: boolean };
  GETVSPTRACKEDTICKETS_SUCCESS: { trackedTickets: TrackedTickets };
  GETUNSPENTUNEXPIREDVSPTICKETS_SUCCESS: { vsps: VSPTicketsByHost[] };
  SET_REMEMBERED_VSP_HOST: { rememberedVspHost?: { host: string; pubkey?: string } | null };
  SET_CANDISABLEPROCESSMANAGED: { value: boolean };
  WALLET_LOADER_SETTINGS: { needsBallotdProcessManaged: boolean };
  SET_ACCOUNT_FOR_TICKET_PURCHASE: { account?: { name: string } };
  SET_SELECTED_VSP: { selectedVSP?: ChosenVSP };
  SET_NUM_TICKETS_TO_BUY: { numVSPicketsToBuy: number };
};

export const vsp = slice(fields, {
  DISCOVERAVAILABLEVSPS_SUCCESS: ({ availableVSPs }) => ({ availableVSPs, availableVSPsError: undefined }),
  DISCOVERAVAILABLEVSPS_FAILED: ({ error }) => ({ availableVSPs: undefined, availableVSPsError: error }),
  GETVSPSPUBKEYS_SUCCESS: ({ availableVSPsPubkeys }) => ({ availableVSPsPubkeys }),
  // those of another network take no tickets of this one
  CLOSEDAEMON_SUCCESS: NO_LISTING,

  STARTTICKETBUYER_ATTEMPT: { ticketAutoBuyerRunning: false },
  STARTTICKETBUYER_SUCCESS: ({ ticketBuyerCall, balanceToMaintain, account }) => ({
    ticketAutoBuyerRunning: true,
    ticketBuyerCall,
    balanceToMaintain,
    account: account.name,
  }),
  STARTTICKETBUYER_FAILED: { ticketAutoBuyerRunning: false },
  STOPTICKETBUYER_SUCCESS: { ticketAutoBuyerRunning: false },
  SET_AUTOBUYER_SETTINGS: ({ autobuyerSettings }) => ({
    balanceToMaintain: autobuyerSettings?.balanceToMaintain,
    account: autobuyerSettings?.account,
    maxFeePercentage: autobuyerSettings?.maxFeePercentage,
  }),

  GETVSPTICKETSTATUS_SUCCESS: (changed, { vspTickets }) => ({ vspTickets: { ...vspTickets, ...changed.vspTickets } }),
  HASVSPTICKETSERRORED: ({ hasVSPTicketsError }) => ({ hasVSPTicketsError }),
  GETVSPTRACKEDTICKETS_SUCCESS: ({ trackedTickets }) => ({ trackedTickets }),
  GETUNSPENTUNEXPIREDVSPTICKETS_SUCCESS: ({ vsps }) => ({ unspentUnexpiredVspTickets: vsps }),
  SET_REMEMBERED_VSP_HOST: ({ rememberedVspHost }) => ({ rememberedVspHost }),
  SET_CANDISABLEPROCESSMANAGED: ({ value }) => ({ canDisableProcessManaged: value }),
  WALLET_LOADER_SETTINGS: ({ needsBallotdProcessManaged }) => ({
    needsProcessManagedTickets: needsBallotdProcessManaged,
    canDisableProcessManaged: true,
  }),

  ...request("SYNCVSPTICKETS", "syncVSPRequestAttempt"),
  ...request("PROCESSMANAGEDTICKETS", "processManagedTicketsAttempt"),
  ...request("PROCESSUNMANAGEDTICKETS", "processUnmanagedTicketsAttempt"),
  ...request("SETBALLOTDVOTECHOICE", "setBallotdVoteChoicesRequestAttempt"),
  ...request("GETVSP", "getVSPAttempt"),
  ...request("RESENDBALLOTDVOTECHOICES", "resendBALLOTDVoteChoicesAttempt"),
  ...request("GETVSP_TICKET_STATUS", "getVSPTicketStatusAttempt"),

  SET_ACCOUNT_FOR_TICKET_PURCHASE: ({ account }) => ({ selectedAccountForTicketPurchase: account?.name }),
  SET_SELECTED_VSP: ({ selectedVSP }) => ({ selectedVSP }),
  SET_NUM_TICKETS_TO_BUY: ({ numVSPicketsToBuy }) => ({ numVSPicketsToBuy }),
} satisfies Rules<VspState, VspPayloads>);
