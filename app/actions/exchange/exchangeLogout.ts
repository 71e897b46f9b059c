import { type Command, ofApplication } from "#app/store/index.ts";
import { logoutDex } from "./exchangeClient.ts";

const ORDERS_ARE_ACTIVE = "cannot log out with active orders";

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
      const openOrder = String(error).includes(ORDERS_ARE_ACTIVE);
      dispatch({ type: "DEX_LOGOUT_FAILED", error, openOrder });
      if (openOrder) dispatch({ type: "SHOW_CANTCLOSE_MODAL" });
      return !openOrder;
    }
  });
