import { type Step, WalletClosed } from "#app/store/index.ts";

/**
 * Stores a choice of the user. If that fails, for example because the disk is full, the error is shown as a notice.
 * Returns whether it was stored.
 */
export const storeChoice =
  (write: () => void): Step<boolean> =>
  (dispatch) => {
    try {
      write();
      return true;
    } catch (error) {
      if (error instanceof WalletClosed) throw error;
      dispatch({ type: "SETTINGS_SAVE_FAILED", error });
      return false;
    }
  };
