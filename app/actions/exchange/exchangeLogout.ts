import { wallet } from "#app/bridge.ts";
import { hasReason } from "#app/helpers/errors.ts";
import { type Command, ofApplication } from "#app/store/index.ts";
import { logoutDex } from "./exchangeClient.ts";

/** A client that never answers must not keep the application open. */
const LOGOUT_TIMEOUT_MS = 30_000;

/**
 * Logs the exchange client out before its wallet or the application closes. Gives false when active orders forbid that,
 * and shows why. Any other failure holds nothing up; it is shown when the user had logged in through the page.
 *
 * In the exchange's own window the user logs in without the page. So the client is asked unless the open wallet has none;
 * a page that was loaded anew doesn't know yet whether it runs.
 */
export const logoutExchange = (): Command<boolean> =>
  ofApplication(async (dispatch, getState, application) => {
    const { loggedIn } = getState().dex;
    if (!loggedIn && getState().walletLoader.dexEnabled === false) return true;
    if (loggedIn) dispatch({ type: "DEX_LOGOUT_ATTEMPT" });
    try {
      const answered = dispatch(logoutDex()).then(() => true);
      const gaveUp = application.pause(LOGOUT_TIMEOUT_MS).then(() => false);
      if (!(await Promise.race([answered, gaveUp]))) {
        wallet.log("error", "the exchange doesn't say whether it has active orders");
      }
      if (loggedIn) dispatch({ type: "DEX_LOGOUT_SUCCESS" });
      return true;
    } catch (error) {
      const openOrder = hasReason(error, "ACTIVE_ORDERS");
      if (loggedIn || openOrder) dispatch({ type: "DEX_LOGOUT_FAILED", error, openOrder });
      if (openOrder) dispatch({ type: "SHOW_CANTCLOSE_MODAL" });
      return !openOrder;
    }
  });
