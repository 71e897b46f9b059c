import type { State } from "#app/store/index.ts";

/** The coin's number among the exchange client's assets. */
export const COIN_ASSET = 42;

/** Calls the client of the open wallet. The main process answers `false` when it has stopped meanwhile. */
export const callExchange = async (state: State, call: () => Promise<unknown>): Promise<unknown> => {
  const answer = state.dex.active && (await call());
  if (answer === false) throw "Dex isn't active";
  return answer;
};
