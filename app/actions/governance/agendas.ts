/** What the network votes on, and how the wallet's tickets vote. */
import { wallet } from "#app/bridge.ts";
import { getAdendasInfo } from "#app/middleware/dazoruvapi.ts";
import { agendaService, dazoruvURL, requireAgendaService, requireVotingService } from "#app/selectors/index.ts";
import { type Command, push, runRequest } from "#app/store/index.ts";
import { logFailure, runInBackground } from "../core/backgroundWork.ts";
import { openAgendaService } from "../core/walletServiceConnections.ts";
import { setBALLOTDVoteChoices } from "../staking/vspVoteChoices.ts";

export const viewAgendaDetails = (name: string) => push(`/agenda/details/${encodeURIComponent(name)}`);

/** Opens the daemon's agenda service, and asks it. */
export const getAgendaServiceAttempt = (): Command => async (dispatch, getState) => {
  await dispatch(openAgendaService());
  if (agendaService(getState())) await dispatch(getAgendasAttempt());
};

export const getAgendasAttempt = (): Command => async (dispatch, getState) => {
  const asking = runRequest(dispatch, "GETAGENDAS", async () => ({
    agendas: await wallet.getAgendas(requireAgendaService(getState())),
  }));
  await logFailure(asking);
};

/** The block explorer knows the past ones too. */
export const getAllAgendasAttempt = (): Command => async (dispatch, getState) => {
  const asking = runRequest(dispatch, "GETALLAGENDAS", async () => ({
    allAgendas: (await getAdendasInfo(dazoruvURL(getState()))).data,
  }));
  await logFailure(asking);
};

export const getVoteChoicesAttempt = (): Command => async (dispatch, getState) => {
  const asking = runRequest(dispatch, "GETVOTECHOICES", async () => ({
    voteChoicesConfig: (await wallet.getVoteChoices(requireVotingService(getState()))).choicesList,
  }));
  await logFailure(asking);
};

/** Votes on one agenda. The VSPs, which vote for the wallet, are told next; that command announces the success. */
export const setVoteChoicesAttempt =
  (agendaId: string, choiceId: string, passphrase: string): Command =>
  async (dispatch, getState) => {
    dispatch({ type: "SETVOTECHOICES_ATTEMPT" });
    try {
      await wallet.setAgendaVote(requireVotingService(getState()), agendaId, choiceId);
    } catch (error) {
      dispatch({ type: "SETVOTECHOICES_FAILED", error });
      return;
    }
    runInBackground(dispatch(setBALLOTDVoteChoices(passphrase)));
    runInBackground(dispatch(getVoteChoicesAttempt()));
  };
