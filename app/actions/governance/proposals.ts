/** The proposals, as far as a wallet's opening and the settings need them. */
import type { Command, Step } from "#app/store/index.ts";

/** Fails: no proposals are loaded yet. */
export const getTokenAndInitialBatch = (): Command => async () => {
  throw new Error("Proposals cannot be loaded yet");
};

export const resetInventoryAndProposals = (): Step => (dispatch) => {
  dispatch({ type: "DISABLE_CIVARA_SUCCESS" });
};
