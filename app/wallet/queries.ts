/** Queries about the chain, the accounts, the tickets and their votes. */
import type { TicketRecord } from "#app/constants/records.ts";
import { hexToBytes, rawHashToHex, rawToHex, strHashToRaw } from "#app/helpers/byteActions.ts";
import { mappedRequest, simpleRequest } from "#app/middleware/grpcClient.ts";
import { formatTicket } from "#app/middleware/transactionRecords.ts";
import { AccountMixerService, AgendaService, VotingService, WalletService } from "#proto/gen/walletrpc_pb.ts";
import type { CallLog } from "./callLog.ts";
import { eachMessage, streamedRequest } from "./streams.ts";
import type { QueryCalls } from "./surface/queries.ts";

const { method } = WalletService;
/**
 * Serves the choices on agendas and both kinds of treasury policy, while the agendas themselves
 * come from `AgendaService`.
 */
const voting = VotingService.method;

/**
 * Each entry but the last is wrapped by one of the log functions, which get the call and the label
 * under which it is logged; the call's first parameter is the client's key. Where bytes would
 * reach the page, a mapping turns them into text, and the setter has to undo just that: a hash
 * from `getTSpendPolicies` can go straight into `setTSpendPolicy`, as `rawHashToHex` and
 * `strHashToRaw` belong together. `abandonTransaction` takes a hash as text or as bytes, whereas
 * `getTicket` passes its hash on unchanged.
 */
export const queryCalls = ({ withLog, withLogNoResponseData, withLogNoData }: CallLog): QueryCalls => ({
  bestBlock: withLog((key) => simpleRequest(key, method.bestBlock, {}), "bestBlock"),
  getNetwork: withLog((key) => simpleRequest(key, method.network, {}), "network"),
  getStakeInfo: withLogNoData((key) => simpleRequest(key, method.stakeInfo, {}), "stakeInfo"),
  getTicketPrice: withLog((key) => simpleRequest(key, method.ticketPrice, {}), "ticketPrice"),
  getAccounts: withLogNoData((key) => simpleRequest(key, method.accounts, {}), "accounts"),
  getAgendas: withLog((key) => simpleRequest(key, AgendaService.method.agendas, {}), "agendas"),
  getVoteChoices: withLog((key) => simpleRequest(key, voting.voteChoices, {}), "voteChoices"),
  loadActiveDataFilters: withLog(
    (key) => simpleRequest(key, method.loadActiveDataFilters, {}),
    "loadActiveDataFilters",
  ),
  getBalance: withLogNoResponseData(
    (key, accountNumber, requiredConfirmations) =>
      simpleRequest(key, method.balance, { accountNumber, requiredConfirmations }),
    "Get Balance",
  ),
  getAccountNumber: withLog(
    (key, accountName) => simpleRequest(key, method.accountNumber, { accountName }),
    "Get Account Number",
  ),
  getTSpendPolicies: withLogNoResponseData(
    (key) =>
      mappedRequest(key, voting.tSpendPolicies, {}, ({ policiesList }) => ({
        policiesList: policiesList.map(({ hash, policy }) => ({ hash: rawHashToHex(hash), policy })),
      })),
    "Get TSpend Policies",
  ),
  setTSpendPolicy: withLog(
    (key, hash, policy) => simpleRequest(key, voting.setTSpendPolicy, { hash: strHashToRaw(hash), policy }),
    "Set TSpend Policy",
  ),
  // a treasury key is not reversed for display, unlike a hash
  getTreasuryPolicies: withLogNoResponseData(
    (key) =>
      mappedRequest(key, voting.treasuryPolicies, {}, ({ policiesList }) => ({
        policiesList: policiesList.map((entry) => ({ key: rawToHex(entry.key), policy: entry.policy })),
      })),
    "Get Treasury Policies",
  ),
  setTreasuryPolicy: withLog(
    (key, treasuryKey, policy) =>
      simpleRequest(key, voting.setTreasuryPolicy, { key: hexToBytes(treasuryKey), policy }),
    "Set Treasury Policy",
  ),
  setAgendaVote: withLog(
    (key, agendaId, choiceId) => simpleRequest(key, voting.setVoteChoices, { choices: [{ agendaId, choiceId }] }),
    "Set Agenda Vote",
  ),
  abandonTransaction: withLog(
    (key, hash) =>
      mappedRequest(
        key,
        method.abandonTransaction,
        { transactionHash: typeof hash === "string" ? strHashToRaw(hash) : hash },
        () => undefined,
      ),
    "Abandon Transaction",
  ),
  getTickets: withLogNoResponseData(async (key, startingBlockHeight, endingBlockHeight, targetTicketCount) => {
    // Belongs to this one call, so requests that overlap don't mix their tickets.
    const tickets: TicketRecord[] = [];
    // Has to be awaited, or the list would be returned before it is filled. If it rejects, the
    // tickets gathered until then are dropped with the call.
    await eachMessage(
      key,
      method.getTickets,
      { startingBlockHeight, endingBlockHeight, targetTicketCount },
      (message) => {
        // The same conversion as in `getTicket`, so a ticket has the same form whether it is read
        // alone or in a range.
        tickets.push(formatTicket(message));
      },
    );
    return tickets;
  }, "Get Tickets"),
  getTicket: withLogNoResponseData(
    (key, ticketHash) => mappedRequest(key, method.getTicket, { ticketHash }, formatTicket),
    "Get Ticket",
  ),
  // Hands over what `streamedRequest` returns instead of collecting messages as `getTickets` does.
  // Only the three named fields are copied into the request, whatever else the record holds. Since
  // the function is async, a missing record leads to a rejected promise, not to an exception at
  // the call.
  runAccountMixerRequest: async (key, { mixedAccount, mixedAccountBranch, changeAccount }) =>
    streamedRequest(key, AccountMixerService.method.runAccountMixer, {
      mixedAccount,
      mixedAccountBranch,
      changeAccount,
    }),
});
