import { hasReason } from "#app/helpers/errors.ts";
import { type Command, ofApplication } from "#app/store/index.ts";
import { logoutDex } from "./exchangeClient.ts";

/**
 * Logs the exchange client out, if it is logged in, before its wallet or the application closes. Gives false when active
 * orders forbid that, and shows why. Any other failure is shown too, but holds nothing up.
 */
export const logoutExchange = (): Command<boolean> =>
  ofApplication(async (dispatch, getState) => {
    if (!getState().dex.loggedIn) return true;
    dispatch({ type: "DEX_LOGOUT_ATTEMPT" });
    try {
      await dispatch(logoutDex());
      dispatch({ type: "DEX_LOGOUT_SUCCESS" });
      return true;
    } catch (error) {
      const openOrder = hasReason(error, "ACTIVE_ORDERS");
      dispatch({ type: "DEX_LOGOUT_FAILED", error, openOrder });
      if (openOrder) dispatch({ type: "SHOW_CANTCLOSE_MODAL" });
      return !openOrder;
    }
  });
