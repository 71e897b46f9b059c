import { NEEDS_BALLOTD_PROCESS_TICKETS } from "#app/constants/config.ts";
import type { Step } from "#app/store/index.ts";
import { walletConfigOf } from "../core/walletConnection.ts";

/** Whether the open wallet's tickets still have to be registered with their VSPs; read when the wallet starts. */
export const setNeedsBallotdProcessTickets =
  (isNeeded: boolean): Step =>
  (_dispatch, getState) => {
    walletConfigOf(getState()).set(NEEDS_BALLOTD_PROCESS_TICKETS, isNeeded);
  };
