/** The autopilot opens channels by itself. */
import { ln } from "#app/bridge.ts";
import { type Command, runRequest } from "#app/store/index.ts";
import { logFailure } from "../core/backgroundWork.ts";
import { runChange } from "../core/runChange.ts";

/**
 * Does nothing while there is no autopilot client. Otherwise the request's outcome reaches the
 * store through the actions of `runRequest`.
 */
export const getAutopilotStatus = (): Command => async (dispatch, getState) => {
  const { apClient } = getState().ln;
  if (!apClient) return;
  await logFailure(runRequest(dispatch, "LNWALLET_GET_AUTOPILOT_STATUS", () => ln.getAutopilotStatus(apClient)));
};

/** The new status is read again before the success is dispatched. */
export const modifyAutopilotStatus =
  (isEnabled: boolean): Command =>
  async (dispatch, getState, session) => {
    const { apClient } = getState().ln;
    if (!apClient) return;
    const modify = async () => {
      // The last argument asks the node whether the change has taken effect. It gives true or
      // undefined, never false: if the autopilot is to be enabled and still reports inactive,
      // `false || undefined` yields undefined, which stands for "not seen".
      await runChange<unknown>(
        session,
        () => ln.modifyAutopilotStatus(apClient, isEnabled),
        async () => (await ln.getAutopilotStatus(apClient)).active === isEnabled || undefined,
      );
      await dispatch(getAutopilotStatus());
      return {};
    };
    await logFailure(runRequest(dispatch, "LNWALLET_MODIFY_AUTOPILOT_STATUS", modify));
  };
