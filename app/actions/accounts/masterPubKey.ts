import { isValidMasterPubKey } from "#app/helpers/addresses.ts";
import type { Step } from "#app/store/index.ts";

/** Checks only the format of an extended public key, without the daemon. */
export const validateMasterPubKey =
  (key: string | undefined): Step<{ isValid: boolean; error: string | null }> =>
  (dispatch) => {
    const error = isValidMasterPubKey(key);
    dispatch({ type: error ? "VALIDATEMASTERPUBKEY_FAILED" : "VALIDATEMASTERPUBKEY_SUCCESS" });
    return { isValid: !error, error };
  };
