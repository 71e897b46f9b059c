/** The icon and name of each transaction type and ticket status. */
import type { ReactNode } from "react";
import {
  IMMATURE_ICON,
  IN_ICON,
  MISSED_ICON,
  MIXED_ICON,
  OUT_ICON,
  REVOCATION_ICON,
  SELF_ICON,
  TICKET_ICON,
  TICKETFEE_ICON,
  UNMINED_ICON,
  VOTE_ICON,
} from "#app/constants/quelmont.ts";
import { T } from "#app/i18n/T.tsx";

/**
 * One table serves directions, types and statuses, along with the special cases "mixed" and
 * "self", so a key must mean the same in each of these roles. Coinbase shares the icon of received
 * payments.
 */
export const headerIcons: Readonly<Record<string, string>> = {
  received: IN_ICON,
  sent: OUT_ICON,
  ticketfee: TICKETFEE_ICON,
  coinbase: IN_ICON,
  ticket: TICKET_ICON,
  vote: VOTE_ICON,
  immature: IMMATURE_ICON,
  unmined: UNMINED_ICON,
  missed: MISSED_ICON,
  revocation: REVOCATION_ICON,
  mixed: MIXED_ICON,
  self: SELF_ICON,
};

/**
 * Holds names for both types and ticket statuses. A key without an entry gives undefined, which
 * lets the title fall back from the type to the status. The elements are created once, when the
 * module loads.
 */
export const messages: Readonly<Record<string, ReactNode>> = {
  ticket: <T id="txDetails.type.ticket" m="Ticket" />,
  vote: <T id="txDetails.type.vote" m="Vote" />,
  revocation: <T id="txDetails.type.revocation" m="Revocation" />,
  coinbase: <T id="txDetails.type.coinbase" m="Coinbase" />,
  missed: <T id="txDetails.type.missed" m="Missed" />,
  unmined: <T id="txDetails.type.unmined" m="Unmined" />,
  immature: <T id="txDetails.type.immature" m="Immature" />,
  live: <T id="txDetails.type.live" m="Live" />,
  voted: <T id="txDetails.type.voted" m="Voted" />,
  revoked: <T id="txDetails.type.revoked" m="Revoked" />,
  expired: <T id="txDetails.type.expired" m="Expired" />,
};
