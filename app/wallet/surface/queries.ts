/*
 * Types of the calls that read the wallet's state, set its votes, abandon a transaction and run
 * the account mixer. Each takes a `ClientKey` first, and the parameter's name tells which service
 * it must belong to: wallet, agenda, voting or mixer. The policy setters answer with an empty
 * record, so a caller that needs the stored state reads the policies again.
 */
import type {
  Accounts,
  Agendas,
  Balance,
  BestBlock,
  ClientKey,
  StakeInfo,
  StreamedResponse,
  TicketPrice,
  TicketRecord,
  TreasuryPolicy,
  TSpendPolicy,
  VoteChoices,
} from "#app/constants/records.ts";
import type { EmptyRecord } from "./common.ts";

export type QueryCalls = {
  bestBlock: (walletService: ClientKey) => Promise<BestBlock>;
  getNetwork: (walletService: ClientKey) => Promise<{ activeNetwork: number }>;
  getStakeInfo: (walletService: ClientKey) => Promise<StakeInfo>;
  getTicketPrice: (walletService: ClientKey) => Promise<TicketPrice>;
  getAccounts: (walletService: ClientKey) => Promise<Accounts>;
  getAgendas: (agendaService: ClientKey) => Promise<Agendas>;
  getVoteChoices: (votingService: ClientKey) => Promise<VoteChoices>;
  loadActiveDataFilters: (walletService: ClientKey) => Promise<EmptyRecord>;
  /**
   * Takes the account's number, not its name; `getAccountNumber` turns a name into the number.
   */
  getBalance: (walletService: ClientKey, accountNumber: number, requiredConfirmations: number) => Promise<Balance>;
  getAccountNumber: (walletService: ClientKey, accountName: string) => Promise<{ accountNumber: number }>;
  getTSpendPolicies: (votingService: ClientKey) => Promise<{ policiesList: TSpendPolicy[] }>;
  /** `hash` in display form */
  setTSpendPolicy: (votingService: ClientKey, hash: string, policy: string) => Promise<EmptyRecord>;
  getTreasuryPolicies: (votingService: ClientKey) => Promise<{ policiesList: TreasuryPolicy[] }>;
  setTreasuryPolicy: (votingService: ClientKey, treasuryKey: string, policy: string) => Promise<EmptyRecord>;
  /**
   * Unlike the policy setters, this one answers with data: the vote bits.
   */
  setAgendaVote: (votingService: ClientKey, agendaId: string, choiceId: string) => Promise<{ votebits: number }>;
  /** The hash in display form, or its bytes in wire order. */
  abandonTransaction: (walletService: ClientKey, hash: string | Uint8Array) => Promise<void>;
  /**
   * The tickets arrive as one array, so a caller sees none of them before the whole range is read.
   */
  getTickets: (
    walletService: ClientKey,
    startHeight: number,
    endHeight: number,
    targetCount?: number,
  ) => Promise<TicketRecord[]>;
  /** The ticket's hash in wire order. */
  getTicket: (walletService: ClientKey, ticketHash: Uint8Array) => Promise<TicketRecord>;
  /** The stream's first message reports that mixing has started. */
  runAccountMixerRequest: (
    mixerService: ClientKey,
    request: { mixedAccount: number; mixedAccountBranch: number; changeAccount: number },
  ) => Promise<StreamedResponse<EmptyRecord>>;
};
