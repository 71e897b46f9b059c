/**
 * Buys tickets, and has VSPs vote with them. As with all commands that change a wallet, nothing here is logged, and the
 * page unlocks the accounts first.
 */
import { base64 } from "@scure/base";
import type { MixingAccounts } from "#app/constants/records.ts";
import { rawHashToHex } from "#app/helpers/byteActions.ts";
import { mappedRequest, simpleRequest } from "#app/middleware/grpcClient.ts";
import {
  type GetVSPTicketsByFeeStatusRequest_FeeStatus as FeeStatus,
  TicketBuyerService,
  WalletService,
} from "#proto/gen/walletrpc_pb.ts";
import { streamedRequest } from "./streams.ts";
import type { TicketCalls } from "./surface/tickets.ts";
import type { VSPCalls } from "./surface/vsp.ts";

const { method } = WalletService;

/**
 * `enableMixing` can only be true: a request without mixing leaves out this whole group of fields
 * instead of setting it to false.
 */
type MixingFields = {
  mixedAccount: number;
  mixedSplitAccount: number;
  changeAccount: number;
  mixedAccountBranch: number;
  enableMixing: true;
};

/** Mixing needs both accounts and the branch; throws before anything is sent if one is missing. */
const mixingFields = ({ mixedAccount, changeAccount, mixedAcctBranch }: MixingAccounts): MixingFields => {
  // The accounts are tested for truthiness, so account 0 counts as missing, but the branch only
  // for null and undefined, so branch 0 is accepted. The thrown value is a plain string, not an
  // `Error`.
  if (!mixedAccount || !changeAccount || mixedAcctBranch == null) throw "missing cspp argument";
  return {
    mixedAccount,
    mixedSplitAccount: mixedAccount,
    changeAccount,
    mixedAccountBranch: mixedAcctBranch,
    enableMixing: true,
  };
};

/**
 * `trusted` is awaited while a request's fields are being built. If `allowVSPHost` rejects, the
 * call therefore rejects too, and the daemon never receives the host.
 */
export const ticketCalls = ({ allowVSPHost }: Pick<VSPCalls, "allowVSPHost">): TicketCalls => {
  /** A VSP gets a fee, and the keys with which it votes, so the user must trust it. */
  const trusted = async (host: string) => {
    // Parsing lower-cases the host and drops a path, so the origin that is checked is exactly the
    // one sent to the daemon. A malformed host throws here.
    const { origin } = new URL(`https://${host}`);
    await allowVSPHost(origin);
    return origin;
  };

  /** The fields of every request that has a VSP manage the wallet's tickets. */
  const vspFields = async (host: string, vspPubkey: string, feeAccount: number, changeAccount: number) => ({
    vspHost: await trusted(host),
    vspPubkey,
    feeAccount,
    changeAccount,
  });

  return {
    // One mixing account is enough to choose `mixingFields`, so half-filled settings throw instead
    // of buying unmixed tickets. With neither account set, the change goes back to the paying
    // account. The hashes are returned twice, as hexadecimal text and as base64 of the raw bytes.
    purchaseTickets: async (key, { value: account }, numTickets, isSigned, { pubkey, host }, mixing) =>
      mappedRequest(
        key,
        method.purchaseTickets,
        {
          account,
          numTickets,
          dontSignTx: !isSigned,
          vspPubkey: pubkey,
          vspHost: await trusted(host),
          ...(mixing.mixedAccount || mixing.changeAccount ? mixingFields(mixing) : { changeAccount: account }),
        },
        ({ ticketHashesList, ticketsList, splitTx }) => ({
          ticketHashes: ticketHashesList.map(rawHashToHex),
          ticketHashesList: ticketHashesList.map(base64.encode),
          ticketsList: ticketsList.map(base64.encode),
          splitTx: base64.encode(splitTx),
        }),
      ),
    startTicketAutoBuyer: async (key, request) => {
      const { mixedAccount, changeAccount, accountNum, balanceToMaintain, pubkey, host } = request;
      // The buying account also serves as voting account. The mixing fields are added only if both
      // accounts are set, and a missing branch then still throws. `BigInt` throws for a balance
      // with a fraction.
      return streamedRequest(key, TicketBuyerService.method.runTicketBuyer, {
        account: accountNum,
        votingAccount: accountNum,
        balanceToMaintain: BigInt(balanceToMaintain),
        vspHost: await trusted(host),
        vspPubkey: pubkey,
        limit: 1,
        ...(mixedAccount && changeAccount ? mixingFields(request) : {}),
      });
    },
    // The cast does not check anything at run time: `feeStatus` must already be a number of the
    // enum.
    getVSPTicketsByFeeStatus: async (key, feeStatus) =>
      mappedRequest(
        key,
        method.getVSPTicketsByFeeStatus,
        { feeStatus: feeStatus as FeeStatus },
        ({ ticketsHashesList }) => ({
          ticketHashes: ticketsHashesList.map(rawHashToHex),
        }),
      ),
    // The two hashes become text; the ticket's other fields pass through unchanged.
    getVSPTrackedTickets: async (key) =>
      mappedRequest(key, method.getTrackedVSPTickets, {}, ({ vspsList }) =>
        vspsList.map(({ host, ticketsList }) => ({
          host,
          tickets: ticketsList.map(({ ticketHash, feeHash, ...ticket }) => ({
            ...ticket,
            ticketHash: rawHashToHex(ticketHash),
            feeHash: rawHashToHex(feeHash),
          })),
        })),
      ),
    // Builds its fields without `vspFields`, because this request names the fee account `account`.
    syncVSPTickets: async (key, host, vspPubkey, account, changeAccount) =>
      simpleRequest(key, method.syncVSPFailedTickets, {
        vspHost: await trusted(host),
        vspPubkey,
        account,
        changeAccount,
      }),
    // `vsp` holds the host, key, fee account and change account in the order of `ProcessTickets`,
    // which is also the parameter order of `vspFields`; both must change together.
    processManagedTickets: async (key, ...vsp) =>
      simpleRequest(key, method.processManagedTickets, await vspFields(...vsp)),
    processUnmanagedTicketsStartup: async (key, ...vsp) =>
      simpleRequest(key, method.processUnmanagedTickets, await vspFields(...vsp)),
    setBallotdAgendaChoices: async (key, ...vsp) =>
      simpleRequest(key, method.setBallotdVoteChoices, await vspFields(...vsp)),
  };
};
