import { wallet } from "#app/bridge.ts";
import { hasReason } from "#app/helpers/errors.ts";
import { type Command, ofApplication } from "#app/store/index.ts";
import { logoutDex } from "./exchangeClient.ts";

/** How long to wait for the client: one that never answers must not keep the application open. */
const LOGOUT_TIMEOUT_MS = 30_000;

/**
 * Logs the exchange client out before its wallet or the application closes. Returns false when active orders forbid
 * that, and shows why. Any other failure does not stop the closing; it is shown only when the user had logged in
 * through the page.
 *
 * The user can also log in through the exchange's own window, unnoticed by the page. So the client is always asked,
 * unless the open wallet has none; after a reload, the page doesn't know yet whether the client runs.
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
