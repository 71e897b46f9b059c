import { wallet } from "#app/bridge.ts";
import { requireWalletService } from "#app/selectors/index.ts";
import { type Command, runRequest } from "#app/store/index.ts";

/** Reads the height of the wallet's newest block. */
export const getBestBlockHeightAttempt = (): Command => async (dispatch, getState) => {
  await runRequest(dispatch, "GETBESTBLOCK", () => wallet.bestBlock(requireWalletService(getState())));
};
