/** Votes that the wallet stores and the VSPs cast for it: on agendas and on treasury spending. */
import type { Command } from "#app/store/index.ts";
import { enqueue } from "../core/enqueue.ts";
import { holdWalletOpen } from "../core/walletChanges.ts";
import { setBALLOTDVoteChoices } from "../staking/vspVoteChoices.ts";

/**
 * Resolves once the vote is stored, with a promise that resolves when the VSPs have answered. The wallet can't close in
 * between, because nothing would send them the vote later. Votes are stored one after the other: if an answer is lost,
 * the wallet is asked whether it has that vote, and a newer one must not have replaced it.
 */
export const storeVote =
  (passphrase: string, store: () => Promise<unknown>): Command<{ vspsAnswered: Promise<unknown> }> =>
  (dispatch, _getState, session) => {
    const storing = enqueue(session, "votes", store).then(() => ({
      vspsAnswered: dispatch(setBALLOTDVoteChoices(passphrase)),
    }));
    dispatch(holdWalletOpen(storing));
    return storing;
  };
