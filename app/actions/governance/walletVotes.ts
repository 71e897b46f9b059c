/** Votes that the wallet stores and the VSPs cast for it: on agendas and on treasury spending. */
import type { Command } from "#app/store/index.ts";
import { holdWalletOpen } from "../core/walletChanges.ts";
import { setBALLOTDVoteChoices } from "../staking/vspVoteChoices.ts";

/**
 * Resolves once the vote is stored; `telling` resolves when the VSPs have answered. The wallet can't close in between,
 * because nothing would send them the vote later.
 */
export const storeVote =
  (passphrase: string, store: () => Promise<unknown>): Command<{ telling: Promise<unknown> }> =>
  (dispatch) => {
    const storing = store().then(() => ({ telling: dispatch(setBALLOTDVoteChoices(passphrase)) }));
    dispatch(holdWalletOpen(storing));
    return storing;
  };
