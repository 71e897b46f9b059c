/** Commands for the wallet's peers. */
import { wallet } from "#app/bridge.ts";
import { requireWalletService } from "#app/selectors/index.ts";
import { type Command, runRequest } from "#app/store/index.ts";
import { logFailure } from "../core/backgroundWork.ts";

export const getPeerInfo = (): Command => async (dispatch, getState) => {
  // Only the length of the peer list is kept as the result; the peers themselves are dropped.
  const asking = runRequest(dispatch, "GETPEERINFO", async () => ({
    peersCount: (await wallet.getPeerInfo(requireWalletService(getState()))).peerInfoList.length,
  }));
  await logFailure(asking);
};

/** Publishes all unconfirmed transactions again, if there are any. */
export const publishUnminedTransactionsAttempt = (): Command => async (dispatch, getState) => {
  dispatch({ type: "PUBLISHUNMINEDTRANSACTIONS_ATTEMPT" });
  if (getState().grpc.unminedTransactions.length === 0) return;
  try {
    // The list in the state only decides whether to ask. The call gets no transactions, so the
    // wallet itself determines which ones to publish. A rejection ends in the FAILED action and
    // doesn't reach the caller.
    await wallet.publishUnminedTransactions(requireWalletService(getState()));
    dispatch({ type: "PUBLISHUNMINEDTRANSACTIONS_SUCCESS" });
  } catch (error) {
    dispatch({ type: "PUBLISHUNMINEDTRANSACTIONS_FAILED", error });
  }
};
