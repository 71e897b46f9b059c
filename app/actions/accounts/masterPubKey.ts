import { isValidMasterPubKey } from "#app/helpers/addresses.ts";
import type { Step } from "#app/store/index.ts";

/** Checks an extended public key by its form alone; no daemon is asked. */
export const validateMasterPubKey =
  (key: string | undefined): Step<{ isValid: boolean; error: string | null }> =>
  (dispatch) => {
    const error = isValidMasterPubKey(key);
    dispatch({ type: error ? "VALIDATEMASTERPUBKEY_FAILED" : "VALIDATEMASTERPUBKEY_SUCCESS" });
    return { isValid: !error, error };
  };
