/** The figures by which the network lives, small enough that a new wallet can buy tickets with its first payment. */
import type { ChainParams } from "#app/constants/tavrel.ts";
import { UNIT_DIVISOR } from "#app/constants/tavrel.ts";

/** What a block pays to whoever made it, and to each ticket that votes on it. */
export const BLOCK_REWARD = 8 * UNIT_DIVISOR;
export const VOTE_REWARD = 1.2 * UNIT_DIVISOR;

/** The price of a ticket in a block of this height: another one in every window. */
export const ticketPrice = (height: number, { WorkDiffWindowSize }: ChainParams): number =>
  (20 + 0.5 * ((Math.floor(height / WorkDiffWindowSize) * 7) % 10)) * UNIT_DIVISOR;

/** Live tickets that others hold. */
export const OTHER_TICKETS = 5120;

/** The newest version of the consensus rules that tickets vote on. */
export const voteVersion = ({ NetworkAddressPrefix }: ChainParams): number => (NetworkAddressPrefix === "T" ? 12 : 11);

/** How long a ticket stays live before it is called: up to 16 blocks, by its hash. */
const blocksUntilCalled = (ticket: string): number => 1 + (Number.parseInt(ticket.slice(0, 2), 16) % 16);

/** The height of the block that holds the ticket's vote. */
export const votingHeight = (ticket: string, mined: number, { TicketMaturity }: ChainParams): number =>
  mined + TicketMaturity + blocksUntilCalled(ticket);
