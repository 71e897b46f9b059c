/**
 * The voting service providers (VSPs), which vote with the wallet's tickets for a fee: all commands for them, and the
 * user's settings for the next purchase.
 *
 * Hosts are bare in the public listing and wherever a VSP is chosen; those of tickets carry "https://".
 */

export { getVSPTicketsByFeeStatus } from "./staking/feeStatuses.ts";
export { getUnspentUnexpiredVspTickets } from "./staking/ownVSPs.ts";
export { saveAutoBuyerSettings, setCanDisableProcessManaged, setRememberedVspHost } from "./staking/ticketSettings.ts";
export { getVSPTrackedTickets } from "./staking/trackedTickets.ts";
export { updateUsedVSPs } from "./staking/usedVSPs.ts";
export {
  discoverAvailableVSPs,
  getRandomVSP,
  getVSPInfo,
  getVSPsPubkeys,
  isVSPOutdated,
  isVSPTimeout,
  type VSPWithPubkey,
} from "./staking/vspListing.ts";
export {
  processManagedTickets,
  processUnmanagedTickets,
  syncVSPTicketsRequest,
} from "./staking/vspTicketFees.ts";
export {
  getTicketSignature,
  getVSPTicketStatus,
} from "./staking/vspTicketStatus.ts";
export {
  getNotAbstainVotes,
  getRecentlyUpdatedUsedVSPs,
  resendBALLOTDVoteChoices,
  setBALLOTDVoteChoices,
} from "./staking/vspVoteChoices.ts";
