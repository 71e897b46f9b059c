import { NEEDS_BALLOTD_PROCESS_TICKETS } from "#app/constants/config.ts";
import type { Step } from "#app/store/index.ts";
import { walletConfigOf } from "../core/walletConnection.ts";

/** Stores whether the open wallet's tickets still have to be registered with their VSPs. Read at its next start. */
export const setNeedsBallotdProcessTickets =
  (isNeeded: boolean): Step =>
  (_dispatch, getState) => {
    walletConfigOf(getState()).set(NEEDS_BALLOTD_PROCESS_TICKETS, isNeeded);
  };
