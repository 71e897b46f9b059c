import type { Payloads } from "./actions.ts";
import type { Dispatch } from "./commands.ts";

type Family = keyof Payloads extends infer Type ? (Type extends `${infer Name}_SUCCESS` ? Name : never) : never;
type Answer<Name extends Family> = Payloads[`${Name}_SUCCESS` & keyof Payloads];

/**
 * Runs a request between its actions: dispatches `…_ATTEMPT` first, then `…_SUCCESS` with the returned record, or
 * `…_FAILED` with the error, which is thrown again.
 */
export const runRequest = async <Name extends Family>(
  dispatch: Dispatch,
  family: Name,
  work: () => Promise<Answer<Name>>,
): Promise<Answer<Name>> => {
  const announce = dispatch as (action: { type: string }) => unknown;
  announce({ type: `${family}_ATTEMPT` });
  let answer: Answer<Name>;
  try {
    answer = await work();
  } catch (error) {
    announce({ type: `${family}_FAILED`, ...{ error } });
    throw error;
  }
  announce({ ...(answer as object), type: `${family}_SUCCESS` });
  return answer;
};
