/** `WalletService`: tickets, their price and their status at VSPs. */

import type { MessageInitShape } from "@bufbuild/protobuf";
import { status } from "@grpc/grpc-js";
import { rawHashToHex, strHashToRaw } from "#app/helpers/byteActions.ts";
import { decodeRawTransaction } from "#app/helpers/msgTx.ts";
import { required } from "#app/helpers/required.ts";
import { addrFromSStxPkScrCommitment } from "#app/helpers/tickets.ts";
import type { GetTicketsResponseSchema, WalletService } from "#proto/gen/walletrpc_pb.ts";
import { GetTicketsResponse_TicketDetails_TicketStatus as Status } from "#proto/gen/walletrpc_pb.ts";
import { serialize } from "#simnet/chain/build.ts";
import type { VspTicket } from "#simnet/chain/chain.ts";
import { OTHER_TICKETS, ticketPrice } from "#simnet/chain/economy.ts";
import type { Functions } from "#simnet/daemon/server.ts";
import { Failure } from "#simnet/daemon/server.ts";
import { votingPreferences } from "../agendas.ts";
import { transactionDetails } from "../details.ts";
import type { TicketStatus, WalletTransaction } from "../history.ts";
import { heights } from "../range.ts";
import type { Session } from "../session.ts";
import { buyTickets, payFees, unmanagedTickets, vspTickets } from "../tickets.ts";
import type { Wallet } from "../wallet.ts";

/**
 * The `Record` type demands an entry for each `TicketStatus`, so a new status does not compile
 * until it is mapped here.
 */
const STATUSES: Record<TicketStatus, Status> = {
  unmined: Status.UNMINED,
  immature: Status.IMMATURE,
  live: Status.LIVE,
  voted: Status.VOTED,
  missed: Status.MISSED,
  expired: Status.EXPIRED,
  revoked: Status.REVOKED,
};

/** Keyed by the numbers in the schema. */
const FEE_STATUSES: readonly VspTicket["feeStatus"][] = ["started", "paid", "errored", "confirmed"];

/**
 * Builds the one answer that `getTickets` and `getTicket` share. It combines the wallet's view of
 * the ticket, its status and its spender, with the chain's view, its block and its VSP.
 */
const ticketDetails = (
  { history, height, network }: Wallet,
  transaction: WalletTransaction,
): MessageInitShape<typeof GetTicketsResponseSchema> => {
  const { chain } = transaction;
  // Undefined while the ticket is unspent, and the field then stays unset. A spender has to be in
  // the wallet's own history as well, which `required` insists on.
  const spender = history.spenderOf(chain.hash);
  // An unmined transaction has a negative height, so the lookup finds nothing and `block` is left
  // out.
  const block = network.chain.blocks[chain.height];
  return {
    ticket: {
      ticket: transactionDetails(transaction),
      spender:
        spender &&
        transactionDetails(required(history.transactions.get(spender.hash), "transaction that spends the ticket")),
      ticketStatus: STATUSES[history.ticketStatus(chain, height)],
    },
    block: block && { hash: strHashToRaw(block.hash), height: block.height, timestamp: BigInt(block.timestamp) },
    vspHost: network.chain.vspTickets.get(chain.hash)?.host,
  };
};

const isTicket = ({ chain }: WalletTransaction): boolean => chain.kind === "ticket";

export const ticketFunctions = (session: Session) => {
  const { network, orderHandler } = session;

  type FeeRequest = { vspHost: string; feeAccount: number; changeAccount: number };

  /** Pays the VSP's fee for each of its tickets whose fee has one of the states in `due`. */
  const retryFees = ({ vspHost, ...accounts }: FeeRequest, due: readonly VspTicket["feeStatus"][]): Promise<void> => {
    // A ticket has to match both the host and one of the due states; the rest of the request, the
    // accounts for fee and change, goes to `payFees` as it is.
    const { wallet } = session;
    const tickets = vspTickets(wallet).filter(({ host, feeStatus }) => host === vspHost && due.includes(feeStatus));
    return payFees(wallet, orderHandler, vspHost, tickets, accounts);
  };

  return {
    stakeInfo: () => {
      const { history, height } = session.wallet;
      const tickets = [...history.transactions.values()].filter(isTicket);
      // The keys are the names of `TicketStatus`, so each ticket can be counted by its status
      // directly. Four of them are also field names of the answer and are copied with `...ended`
      // below.
      const counts = { unmined: 0, immature: 0, live: 0, voted: 0, missed: 0, expired: 0, revoked: 0 };
      let subsidy = 0;
      for (const { chain } of tickets) {
        counts[history.ticketStatus(chain, height)] += 1;
        const vote = history.spenderOf(chain.hash);
        // Only a vote earns a subsidy, which is the value of its first input. A ticket that was
        // spent in another way adds nothing.
        if (vote?.kind === "vote") subsidy += decodeRawTransaction(vote.raw).inputs[0].valueIn ?? 0;
      }
      const { unmined, immature, live, ...ended } = counts;
      // `allMempoolTix` counts the tickets of the whole network, `ownMempoolTix` those of this
      // wallet. For `unspent`, 2 live, 1 missed and 1 expired ticket give 4, however many are
      // immature.
      return {
        poolSize: OTHER_TICKETS + network.chain.liveTickets.size,
        allMempoolTix: [...network.chain.unmined.values()].filter(({ kind }) => kind === "ticket").length,
        ownMempoolTix: unmined,
        immature,
        live,
        ...ended,
        totalSubsidy: BigInt(subsidy),
        // immature tickets are counted separately
        unspent: live + ended.missed + ended.expired,
      };
    },
    ticketPrice: () => {
      const { height, params } = session.wallet;
      // The price applies to the next block, while `height` is that of the wallet: at height 100
      // the price for block 101 is returned together with 100.
      return { ticketPrice: BigInt(ticketPrice(height + 1, params)), height };
    },

    getTickets: async (request, { send, signal }) => {
      const { wallet } = session;
      const range = heights(network.chain, wallet.height, request);
      // 0 means no limit.
      const wanted = request.targetTicketCount;
      const unmined = async (): Promise<void> => {
        // Sent one by one and not added to `count`, so unmined tickets do not use up the wanted
        // number.
        for (const ticket of wallet.history.unmined().filter(isTicket)) await send(ticketDetails(wallet, ticket));
      };
      let count = 0;
      if (range.unmined === "first") await unmined();
      for (const height of range.blocks) {
        for (const ticket of wallet.history.at(height).filter(isTicket)) {
          await send(ticketDetails(wallet, ticket));
          count += 1;
        }
        // The limit is checked after a complete block, so more tickets than wanted may be sent:
        // with 5 wanted and blocks that hold 4 and 3, the caller gets 7. Returning here also skips
        // unmined tickets that would come last.
        if (signal.aborted || (wanted > 0 && count >= wanted)) return;
      }
      if (range.unmined === "last") await unmined();
    },
    getTicket: ({ ticketHash }) => {
      const hash = rawHashToHex(ticketHash);
      const ticket = session.wallet.history.transactions.get(hash);
      // the caller looks for the status' name in the text
      if (!ticket || !isTicket(ticket)) throw new Failure(`ticket ${hash} not found`, status.NOT_FOUND);
      return ticketDetails(session.wallet, ticket);
    },
    committedTickets: ({ tickets }) => {
      const { history, params } = session.wallet;
      // Hashes that are unknown or do not belong to a ticket are dropped without an error. The
      // answer can be shorter than the request, which is why each address is returned with its
      // ticket.
      const ticketaddresses = tickets.flatMap((ticket) => {
        const known = history.transactions.get(rawHashToHex(ticket));
        if (!known || !isTicket(known)) return [];
        // Output 1 is the ticket's first commitment; its script holds the address as data.
        const { address } = addrFromSStxPkScrCommitment(
          decodeRawTransaction(known.chain.raw).outputs[1].script,
          params,
        );
        return address ? [{ ticket, address }] : [];
      });
      return { ticketaddresses };
    },

    purchaseTickets: async (request) => {
      const { numTickets, enableMixing, mixedAccount, mixedAccountBranch } = request;
      if (numTickets === 0) throw new Failure("number of tickets must be positive", status.INVALID_ARGUMENT);
      // The voting account is passed on only with its flag, because 0 is a valid account number
      // and can not mean "none". With mixing, a branch other than 1 is treated as 0.
      const { hashes, tickets, split } = await buyTickets(session.wallet, orderHandler, {
        account: request.account,
        count: numTickets,
        changeAccount: request.changeAccount,
        mixing: enableMixing ? { account: mixedAccount, branch: mixedAccountBranch === 1 ? 1 : 0 } : undefined,
        votingAccount: request.useVotingAccount ? request.votingAccount : undefined,
        vspHost: request.vspHost,
        expiry: request.expiry,
        confirmations: request.requiredConfirmations,
        passphrase: request.passphrase,
        unsigned: request.dontSignTx,
      });
      return { ticketHashes: hashes.map(strHashToRaw), tickets: tickets.map(serialize), splitTx: serialize(split) };
    },

    // The requested number is an index into `FEE_STATUSES`: 1 selects the paid ones. A number
    // above 3 finds no name and matches no ticket.
    getVSPTicketsByFeeStatus: ({ feeStatus }) => ({
      ticketsHashes: vspTickets(session.wallet)
        .filter((ticket) => ticket.feeStatus === FEE_STATUSES[feeStatus])
        .map(({ ticket }) => strHashToRaw(ticket)),
    }),
    /** Tickets whose fee payment is not confirmed. */
    getTrackedVSPTickets: () => {
      const { wallet } = session;
      // Spent tickets are left out too, even if their fee was never confirmed.
      const tracked = vspTickets(wallet).filter(
        ({ ticket, feeStatus }) => feeStatus !== "confirmed" && !wallet.history.spenderOf(ticket),
      );
      // Each host once, in the order of its first ticket; the tickets are then grouped under it.
      // `state` is the reverse of the lookup above: "errored" becomes 2.
      const hosts = [...new Set(tracked.map(({ host }) => host))];
      return {
        vsps: hosts.map((host) => ({
          host,
          tickets: tracked
            .filter((ticket) => ticket.host === host)
            .map(({ ticket, votingAddress, commitmentAddress, feeStatus, feeAtoms, feeHash }) => ({
              ticketHash: strHashToRaw(ticket),
              votingAddress,
              commitmentAddress,
              state: FEE_STATUSES.indexOf(feeStatus),
              fee: BigInt(feeAtoms),
              feeHash: strHashToRaw(feeHash),
            })),
        })),
      };
    },
    // Repeats failed payments only, whereas `processManagedTickets` also takes up those that were
    // started and not completed.
    syncVSPFailedTickets: ({ vspHost, account, changeAccount }) =>
      retryFees({ vspHost, feeAccount: account, changeAccount }, ["errored"]),
    processManagedTickets: (request) => retryFees(request, ["started", "errored"]),
    // Takes the tickets that `unmanagedTickets` finds instead of filtering the known ones by their
    // fee, so `retryFees` does not fit here.
    processUnmanagedTickets: ({ vspHost, ...accounts }) =>
      payFees(session.wallet, orderHandler, vspHost, unmanagedTickets(session.wallet), accounts),
    setBallotdVoteChoices: async ({ vspHost }) => {
      const { wallet } = session;
      // A spent ticket can not vote any more, so its choices are not sent.
      const tickets = vspTickets(wallet).filter(
        ({ host, ticket }) => host === vspHost && !wallet.history.spenderOf(ticket),
      );
      for (const ticket of tickets) {
        // the VSP requires a signature with the key of the ticket's commitment address
        const account = wallet.history.output(ticket.ticket, 0)?.owner.account;
        // Compared with `undefined` because account 0 is valid. An output that the wallet's
        // history does not know demands nothing.
        if (account !== undefined) wallet.demandUnlocked(account);
        // The preferences are spread last, so they replace fields of the same name in the stored
        // ticket. The tickets are updated one after another: a failure leaves the earlier ones
        // changed and the later ones as they were.
        await network.ask("putVspTicket", { ...ticket, ...votingPreferences(wallet.record, ticket.ticket) });
      }
    },
  } satisfies Partial<Functions<typeof WalletService>>;
};
