import type { State } from "#app/store/index.ts";

/** Calls the open wallet's exchange client. The main process returns `false` when the client has stopped. */
export const callExchange = async (state: State, call: () => Promise<unknown>): Promise<unknown> => {
  const answer = state.dex.active && (await call());
  if (answer === false) throw "Dex isn't active";
  return answer;
};
