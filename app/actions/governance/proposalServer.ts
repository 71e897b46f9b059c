import type { HttpAnswer } from "#app/constants/records.ts";
import { civaraEnabled, civaraURL } from "#app/selectors/index.ts";
import type { Command, GetState } from "#app/store/index.ts";

const requirePermission = (getState: GetState): void => {
  if (!civaraEnabled(getState())) throw new Error("Requests to the proposal system are not allowed");
};

/** Sends a request to the proposal server. The answer is dropped if the user has forbidden such requests meanwhile. */
export const askProposalServer =
  <Params extends object, Data>(
    call: (params: Params & { cvURL: string }) => Promise<HttpAnswer<Data>>,
    params: Params,
  ): Command<Data> =>
  async (_dispatch, getState) => {
    requirePermission(getState);
    const { data } = await call({ ...params, cvURL: civaraURL(getState()) });
    requirePermission(getState);
    return data;
  };

/** A token can be any text, also "constructor" or another key that every object inherits. */
export const ownValue = <Value>(answers: Readonly<Record<string, Value>>, token: string): Value => {
  if (!Object.hasOwn(answers, token)) throw new Error(`The proposal server does not know the proposal ${token}`);
  return answers[token] as Value;
};
