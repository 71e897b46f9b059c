/** The network's agendas, and how the wallet's tickets vote on them. */
import { wallet } from "#app/bridge.ts";
import { getAdendasInfo } from "#app/middleware/dazoruvapi.ts";
import { agendaService, dazoruvURL, requireAgendaService, requireVotingService } from "#app/selectors/index.ts";
import { type Command, push, runRequest } from "#app/store/index.ts";
import { logFailure, runInBackground } from "../core/backgroundWork.ts";
import { runChange } from "../core/runChange.ts";
import { openAgendaService } from "../core/walletServiceConnections.ts";
import { storeVote } from "./walletVotes.ts";

/**
 * Encoding keeps a name with reserved characters in one path segment: "a/b" becomes "a%2Fb" and
 * adds no level to the route.
 */
export const viewAgendaDetails = (name: string) => push(`/agenda/details/${encodeURIComponent(name)}`);

/** Connects to the daemon's agenda service, and lists the agendas. */
export const getAgendaServiceAttempt = (): Command => async (dispatch, getState) => {
  await dispatch(openAgendaService());
  // The state is read anew, because the attempt to connect may have put the service there. Without
  // a service, no request for agendas is sent.
  if (agendaService(getState())) await dispatch(getAgendasAttempt());
};

export const getAgendasAttempt = (): Command => async (dispatch, getState) => {
  // The service is looked up inside the callback, so an error from that lookup becomes a failure
  // of the request and passes through logFailure like one from the daemon.
  const asking = runRequest(dispatch, "GETAGENDAS", async () => ({
    agendas: await wallet.getAgendas(requireAgendaService(getState())),
  }));
  await logFailure(asking);
};

/** Loads past agendas too, which only the block explorer knows. */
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

/** Votes on one agenda. Its success is reported once the VSPs know of it. */
export const setVoteChoicesAttempt =
  (agendaId: string, choiceId: string, passphrase: string): Command =>
  async (dispatch, getState, session) => {
    dispatch({ type: "SETVOTECHOICES_ATTEMPT" });
    try {
      const service = requireVotingService(getState());
      const store = () =>
        runChange<unknown>(
          session,
          () => wallet.setAgendaVote(service, agendaId, choiceId),
          async () => {
            // Looks whether the daemon already has this very choice. If the agenda still has "no"
            // while "yes" is being set, find returns undefined, and the change counts as not made.
            const { choicesList } = await wallet.getVoteChoices(service);
            return choicesList.find((choice) => choice.agendaId === agendaId && choice.choiceId === choiceId);
          },
        );
      // The promise comes inside an object: returned bare, it would be unwrapped by await and hold
      // up this command until the VSPs had answered.
      const { vspsAnswered } = await dispatch(storeVote(passphrase, store));
      runInBackground(vspsAnswered);
    } catch (error) {
      // The error goes to the store and isn't thrown again, so the returned promise doesn't tell a
      // caller of the failure. The return also skips reloading the choices.
      dispatch({ type: "SETVOTECHOICES_FAILED", error });
      return;
    }
    runInBackground(dispatch(getVoteChoicesAttempt()));
  };
