/** `VotingService`: the wallet's votes on agendas and on treasury spending. */

import { status } from "@grpc/grpc-js";
import { rawHashToHex, rawToHex, strHashToRaw } from "#app/helpers/byteActions.ts";
import { blake256 } from "#app/helpers/walletCryptoModule.ts";
import type { VotingService } from "#proto/gen/walletrpc_pb.ts";
import { voteVersion } from "#simnet/chain/economy.ts";
import type { Functions } from "#simnet/daemon/server.ts";
import { Failure } from "#simnet/daemon/server.ts";
import { AGENDAS, choicesOf, voteBits } from "../agendas.ts";
import type { Session } from "../session.ts";

const ABSTAIN = "abstain";
const POLICIES = ["yes", "no", ABSTAIN];

/** A treasury spend that is open for voting, so that a policy can be set. */
const proposedSpend = rawHashToHex(blake256(new TextEncoder().encode("the network's first treasury spend")));

/**
 * Each handler reads session.wallet when it is called, not when this object is built, so it works
 * on the wallet open at that moment and throws while there is none.
 */
export const votingFunctions = (session: Session): Functions<typeof VotingService> => {
  /** The key of a policy; for a single ticket, its hash is appended. */
  const place = (subject: string, ticketHash: Uint8Array): string =>
    ticketHash.length > 0 ? `${subject}/${rawHashToHex(ticketHash)}` : subject;

  // Changes the given map in place, so callers must pass a map that belongs to the wallet's record
  // for the save to store it. Both checks come before the write: a locked account 0 or an unknown
  // policy leaves the old entry as it was.
  const setPolicy = (policies: Record<string, string>, subject: string, policy: string): void => {
    const { wallet } = session;
    wallet.demandUnlocked(0);
    if (!POLICIES.includes(policy)) throw new Failure(`unknown policy "${policy}"`, status.INVALID_ARGUMENT);
    policies[subject] = policy;
    wallet.save();
  };

  // The entries of the second argument come first, then the stored ones, and the Set drops
  // repeats. An entry without a stored policy reads as abstain. Given A, and stored policies for A
  // and A/T, the result has two entries: one for A in general and one for A with ticket T.
  const listed = (policies: Record<string, string>, always: readonly string[]) =>
    [...new Set([...always, ...Object.keys(policies)])].map((entry) => {
      const [subject, ticket = ""] = entry.split("/");
      return { subject, policy: policies[entry] ?? ABSTAIN, ticketHash: strHashToRaw(ticket) };
    });

  return {
    voteChoices: ({ ticketHash }) => {
      const { record, params } = session.wallet;
      const ticket = rawHashToHex(ticketHash);
      return {
        version: voteVersion(params),
        votebits: voteBits(record, ticket),
        choices: choicesOf(record, ticket).map(({ agenda, choice }) => ({
          agendaId: agenda.id,
          agendaDescription: agenda.description,
          choiceId: choice.id,
          choiceDescription: choice.description,
        })),
      };
    },
    setVoteChoices: ({ choices, ticketHash }) => {
      const { wallet } = session;
      const ticket = rawHashToHex(ticketHash);
      const chosen: Record<string, string> = {};
      // The record is touched only after this loop, so one bad pair rejects the whole request. An
      // unknown agenda fails the same check as an unknown choice.
      for (const { agendaId, choiceId } of choices) {
        const agenda = AGENDAS.find(({ id }) => id === agendaId);
        if (!agenda?.choices.some(({ id }) => id === choiceId)) {
          throw new Failure(`no choice "${choiceId}" for agenda "${agendaId}"`, status.INVALID_ARGUMENT);
        }
        chosen[agendaId] = choiceId;
      }
      const { record } = wallet;
      // Merges instead of replacing, so agendas that the request does not name keep their choice.
      // Spreading the undefined entry of a ticket without choices adds nothing.
      if (ticket) record.ticketChoices[ticket] = { ...record.ticketChoices[ticket], ...chosen };
      else record.choices = { ...record.choices, ...chosen };
      wallet.save();
      return { votebits: voteBits(record, ticket) };
    },
    tSpendPolicies: () => ({
      policies: listed(session.wallet.record.tspendPolicies, [proposedSpend]).map(({ subject, ...rest }) => ({
        hash: strHashToRaw(subject),
        ...rest,
      })),
    }),
    // The listing turns the stored text back with strHashToRaw, while treasury keys go through
    // rawToHex and Buffer.from; each pair must stay matched.
    setTSpendPolicy: ({ hash, policy, ticketHash }) =>
      setPolicy(session.wallet.record.tspendPolicies, place(rawHashToHex(hash), ticketHash), policy),
    treasuryPolicies: () => {
      const { record, params } = session.wallet;
      return {
        policies: listed(record.treasuryPolicies, params.CvKeys).map(({ subject, ...rest }) => ({
          key: Buffer.from(subject, "hex"),
          ...rest,
        })),
      };
    },
    setTreasuryPolicy: ({ key, policy, ticketHash }) =>
      setPolicy(session.wallet.record.treasuryPolicies, place(rawToHex(key), ticketHash), policy),
  };
};
