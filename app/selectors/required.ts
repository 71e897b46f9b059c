/** State that a command can't do without: these selectors throw an error that names what is missing. */
import { required } from "#app/helpers/required.ts";
import type { State } from "#app/store/index.ts";
import {
  accountMixerService,
  agendaService,
  decodeMessageService,
  getChangeAccount,
  getWalletName,
  messageVerificationService,
  ticketBuyerService,
  votingService,
  walletService,
} from "./accounts.ts";

/**
 * Builds a selector that runs `select` and passes the result to `required` together with a name
 * for the error. The check happens at each call with the state given then, not when the selector
 * is built, so these can be defined before any service exists. The result type has neither null
 * nor undefined, which spares callers a check of their own.
 */
const need =
  <T>(select: (state: State) => T | null | undefined, name: string) =>
  (state: State): T =>
    required(select(state), name);

export const requireWalletService = need(walletService, "wallet service");
export const requireAgendaService = need(agendaService, "agenda service");
export const requireVotingService = need(votingService, "voting service");
export const requireMixerService = need(accountMixerService, "account mixer service");
export const requireDecodeMessageService = need(decodeMessageService, "message decoding service");
export const requireMessageVerificationService = need(messageVerificationService, "message verification service");
export const requireTicketBuyerService = need(ticketBuyerService, "ticket buyer service");
/** The service that opens, creates and synchronises wallets. */
export const requireLoader = need(({ walletLoader }) => walletLoader.loader, "wallet loader");
/**
 * Read directly from the `walletLoader` slice, like the loader, since no selector for it is
 * imported here.
 */
export const requireSeedService = need(({ walletLoader }) => walletLoader.seedService, "seed service");
/**
 * The error speaks of an open wallet because a missing name is taken to mean that none is open.
 */
export const requireWalletName = need(getWalletName, "open wallet");
export const requireChangeAccount = need(getChangeAccount, "unmixed account");
