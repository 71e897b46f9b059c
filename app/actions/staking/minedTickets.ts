import { wallet } from "#app/bridge.ts";
import type { TicketRecord } from "#app/constants/records.ts";
import { currentBlockHeight, requireWalletService } from "#app/selectors/index.ts";
import type { Command } from "#app/store/index.ts";

/** Tens of thousands at once would freeze the page while they cross the bridge. */
const BATCH_LENGTH = 100;

/** Every ticket in a block, oldest first. */
export const eachMinedTicket =
  (take: (record: TicketRecord) => void): Command =>
  async (_dispatch, getState, session) => {
    const tip = currentBlockHeight(getState());
    let from = 1;
    while (from <= tip) {
      const records = await wallet.getTickets(requireWalletService(getState()), from, tip, BATCH_LENGTH);
      session.check();
      records.forEach(take);
      // the daemon ends with the block that completes the batch
      const reached = records.length < BATCH_LENGTH ? tip : (records.at(-1)?.block?.height ?? tip);
      from = reached + 1;
    }
  };
