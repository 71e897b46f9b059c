/*
 * Types of the calls that buy tickets, once or continuously, and that have a VSP manage them. A
 * purchase resolves once with its tickets, whereas the auto buyer uses a service of its own and
 * resolves to a stream.
 */
import type {
  AutoBuyerRequest,
  ClientKey,
  MixingAccounts,
  PurchasedTickets,
  StreamedResponse,
  VSPTrackedTickets,
} from "#app/constants/records.ts";
import type { EmptyRecord } from "./common.ts";

/**
 * Host and key are both strings and the two accounts both numbers, so arguments swapped within a
 * pair still compile.
 */
type ProcessTickets = (
  walletService: ClientKey,
  vspHost: string,
  vspPubkey: string,
  feeAccount: number,
  changeAccount: number,
) => Promise<EmptyRecord>;

/** VSP hosts are given without scheme. Unlock the accounts that sign or spend before these calls. */
export type TicketCalls = {
  purchaseTickets: (
    walletService: ClientKey,
    account: { value: number },
    ticketCount: number,
    isSigned: boolean,
    vsp: { pubkey: string; host: string },
    mixing: MixingAccounts,
  ) => Promise<PurchasedTickets>;
  startTicketAutoBuyer: (
    ticketBuyerService: ClientKey,
    request: AutoBuyerRequest,
  ) => Promise<StreamedResponse<EmptyRecord>>;
  /** Hashes in display form. */
  getVSPTicketsByFeeStatus: (walletService: ClientKey, feeStatus: number) => Promise<{ ticketHashes: string[] }>;
  getVSPTrackedTickets: (walletService: ClientKey) => Promise<VSPTrackedTickets[]>;
  syncVSPTickets: ProcessTickets;
  processManagedTickets: ProcessTickets;
  processUnmanagedTicketsStartup: ProcessTickets;
  setBallotdAgendaChoices: ProcessTickets;
};
