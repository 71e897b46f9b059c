/** The economic parameters of the local network, chosen so that a new wallet can buy tickets with its first payment. */
import type { ChainParams } from "#app/constants/tavrel.ts";
import { UNIT_DIVISOR } from "#app/constants/tavrel.ts";

/** The block reward of the miner, and that of each ticket that votes on the block. */
export const BLOCK_REWARD = 8 * UNIT_DIVISOR;
export const VOTE_REWARD = 1.2 * UNIT_DIVISOR;

/** The ticket price in a block of this height; it changes with every window. */
export const ticketPrice = (height: number, { WorkDiffWindowSize }: ChainParams): number =>
  (20 + 0.5 * ((Math.floor(height / WorkDiffWindowSize) * 7) % 10)) * UNIT_DIVISOR;

/** The number of live tickets that belong to others. */
export const OTHER_TICKETS = 5120;

/** The newest version of the consensus rules that tickets vote on. */
export const voteVersion = ({ NetworkAddressPrefix }: ChainParams): number => (NetworkAddressPrefix === "T" ? 12 : 11);

/** How many blocks a ticket is live before it is selected to vote: up to 16, depending on its hash. */
const blocksUntilCalled = (ticket: string): number => 1 + (Number.parseInt(ticket.slice(0, 2), 16) % 16);

/** The height of the block that contains the ticket's vote. */
export const votingHeight = (ticket: string, mined: number, { TicketMaturity }: ChainParams): number =>
  mined + TicketMaturity + blocksUntilCalled(ticket);
