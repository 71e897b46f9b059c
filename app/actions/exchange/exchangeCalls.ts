import type { State } from "#app/store/index.ts";

/** The coin's asset id in the exchange client. */
export const COIN_ASSET = 42;

/** Calls the open wallet's exchange client. The main process returns `false` when the client has stopped. */
export const callExchange = async (state: State, call: () => Promise<unknown>): Promise<unknown> => {
  const answer = state.dex.active && (await call());
  if (answer === false) throw "Dex isn't active";
  return answer;
};
