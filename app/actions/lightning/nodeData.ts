import type { ClientKey } from "#app/constants/records.ts";
import type { Action, Command, State } from "#app/store/index.ts";
import { newestAnswer } from "../core/answerOrder.ts";
import { retryInBackground } from "../core/retryInWallet.ts";

/**
 * Returns a command that loads one kind of the node's data for the screens. A failed request is repeated in the
 * background, and a late answer replaces no newer one: both would show old balances, or hide a payment.
 */
export const loading =
  <Answer>(
    about: string,
    request: (client: ClientKey, state: State) => Promise<Answer>,
    toAction: (answer: Answer, state: State) => Action,
  ) =>
  (): Command =>
  (dispatch, getState, session) =>
    retryInBackground(session, `${about} of the node`, async () => {
      const { client } = getState().ln;
      if (!client) return;
      const answer = await newestAnswer(session, `${about} of the node`, () => request(client, getState()));
      if (answer) dispatch(toAction(answer, getState()));
    });
