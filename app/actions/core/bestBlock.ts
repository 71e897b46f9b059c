import { wallet } from "#app/bridge.ts";
import { currentBlockHeight, requireWalletService } from "#app/selectors/index.ts";
import { type Command, runRequest } from "#app/store/index.ts";
import { answerOrderOf } from "./answerOrder.ts";

/** The name under which the order of all answers and notifications about the wallet's newest block is kept. */
export const NEWEST_BLOCK = "the newest block";

/** Reads the height of the wallet's newest block. */
export const getBestBlockHeightAttempt = (): Command => async (dispatch, getState, session) => {
  const order = answerOrderOf(session);
  const question = order.ask();
  await runRequest(dispatch, "GETBESTBLOCK", async () => {
    const { height } = await wallet.bestBlock(requireWalletService(getState()));
    return { height: order.accept(NEWEST_BLOCK, question) ? height : currentBlockHeight(getState()) };
  });
};
