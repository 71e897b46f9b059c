/** The network's current agendas, and the conversion of a wallet's choices to vote bits. */
import { required } from "#app/helpers/required.ts";
import type { AgendasResponse_Agenda } from "#proto/gen/walletrpc_pb.ts";
import type { VspTicket } from "#simnet/chain/chain.ts";
import type { WalletRecord } from "./record.ts";

export type Agenda = Pick<AgendasResponse_Agenda, "id" | "description" | "mask"> & {
  choices: { id: string; description: string; bits: number; isAbstain: boolean; isNo: boolean }[];
};

export const AGENDAS: readonly Agenda[] = [
  {
    id: "maxtreasuryspend",
    description: "Change maximum treasury expenditure policy",
    mask: 6,
    choices: [
      { id: "abstain", description: "abstain voting for change", bits: 0, isAbstain: true, isNo: false },
      { id: "no", description: "keep the existing consensus rules", bits: 2, isAbstain: false, isNo: true },
      { id: "yes", description: "change to the new consensus rules", bits: 4, isAbstain: false, isNo: false },
    ],
  },
];

const PREVIOUS_BLOCK_VALID = 1;

/** The choice for each agenda, of one ticket or of all that have none of their own. */
export const choicesOf = (record: WalletRecord, ticket = "") =>
  AGENDAS.map((agenda) => {
    const id = record.ticketChoices[ticket]?.[agenda.id] ?? record.choices[agenda.id] ?? "abstain";
    return {
      agenda,
      choice: required(
        agenda.choices.find((choice) => choice.id === id),
        `choice ${id}`,
      ),
    };
  });

export const voteBits = (record: WalletRecord, ticket?: string): number =>
  choicesOf(record, ticket).reduce((bits, { choice }) => bits | choice.bits, PREVIOUS_BLOCK_VALID);

/** A policy for the ticket itself overrides one for all tickets. */
const policiesOf = (policies: Readonly<Record<string, string>>, ticket: string): Record<string, string> => {
  const of = (isWanted: (ownTicket?: string) => boolean) =>
    Object.entries(policies).flatMap(([place, policy]) => {
      const [subject, ownTicket] = place.split("/");
      return isWanted(ownTicket) ? [[subject, policy]] : [];
    });
  return Object.fromEntries([...of((own) => !own), ...of((own) => own === ticket)]);
};

/** The voting preferences for a ticket that are sent to its VSP. */
export const votingPreferences = (
  record: WalletRecord,
  ticket: string,
): Pick<VspTicket, "voteBits" | "treasuryPolicies" | "tspendPolicies"> => ({
  voteBits: voteBits(record, ticket),
  treasuryPolicies: policiesOf(record.treasuryPolicies, ticket),
  tspendPolicies: policiesOf(record.tspendPolicies, ticket),
});
