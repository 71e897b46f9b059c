/** Checks that the wallet runs on the chosen network. If not, opens the page that explains it. */
import { wallet } from "#app/bridge.ts";
import { network, requireWalletService } from "#app/selectors/index.ts";
import { type Command, push, type Step } from "#app/store/index.ts";

/**
 * In milliseconds, counted from the failure to the opening of the error page.
 */
const ERROR_PAGE_DELAY = 1000;

export const getNetworkAttempt = (): Command => async (dispatch, getState) => {
  dispatch({ type: "GETNETWORK_ATTEMPT" });
  let answer: { activeNetwork: number };
  try {
    answer = await wallet.getNetwork(requireWalletService(getState()));
  } catch (error) {
    // A request that fails is handled like a wrong network: both end on the error page. The return
    // keeps the comparison from running without an answer.
    dispatch(refuseNetwork(error));
    return;
  }
  dispatch(getNetworkSuccess(answer));
};

export const getNetworkSuccess =
  ({ activeNetwork }: { activeNetwork: number }): Step =>
  (dispatch, getState) => {
    const chosen = network(getState());
    // The state holds the expected number under the chosen network's name. The comparison is
    // strict, so a missing entry counts as a wrong network too.
    if (activeNetwork !== getState().grpc[chosen]) {
      dispatch(refuseNetwork("Invalid network detected"));
      return;
    }
    dispatch({ type: "GETNETWORK_SUCCESS", getNetworkResponse: { activeNetwork, networkStr: chosen } });
  };

const refuseNetwork =
  (error: unknown): Step =>
  (dispatch, _getState, session) => {
    dispatch({ type: "GETNETWORK_FAILED", error });
    session.after(ERROR_PAGE_DELAY, () => dispatch(push("/walletError")));
  };
