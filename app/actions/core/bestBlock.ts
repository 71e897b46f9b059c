import { wallet } from "#app/bridge.ts";
import { requireWalletService } from "#app/selectors/index.ts";
import { type Command, runRequest } from "#app/store/index.ts";

/** Reads how far the wallet has followed the chain. */
export const getBestBlockHeightAttempt = (): Command => async (dispatch, getState) => {
  await runRequest(dispatch, "GETBESTBLOCK", () => wallet.bestBlock(requireWalletService(getState())));
};
