/**
 * Reads the version of a started wallet daemon's interface before the wallet opens. With a compatible version the
 * loader and seed services are opened; with any other, the page that explains it.
 */
import { wallet } from "#app/bridge.ts";
import type { ClientKey } from "#app/constants/records.ts";
import { requiredWalletRPCVersion } from "#app/selectors/index.ts";
import { type Command, push } from "#app/store/index.ts";
import { connectionOf } from "../core/walletConnection.ts";
import { getWalletSeedService, loaderRequest } from "./walletLoader.ts";

const partsOf = (version: string) => {
  const parts = /^(\d+)\.(\d+)\.(\d+)$/.exec(version);
  return parts && { major: Number(parts[1]), minor: Number(parts[2]), patch: Number(parts[3]) };
};

/** Whether the actual version is compatible with the required one. */
export const semverCompatible = (required: string, actual: string): boolean => {
  const [needed, given] = [partsOf(required), partsOf(actual)];
  if (!needed || !given || needed.major !== given.major) return false;
  return needed.minor === given.minor ? given.patch >= needed.patch : given.minor > needed.minor;
};

const mismatch = (required: string, actual: string): string | undefined => {
  if (!actual) return "Unable to obtain Vavidurid API version";
  if (semverCompatible(required, actual)) return undefined;
  return (
    `API versions not compatible..  Quelmont requires ${required} but wallet ${actual} does not satisfy the ` +
    "requirement. Please check your installation, Quelmont and Vavidurid versions should match."
  );
};

/** Rejects with the text of the mismatch, or with the error of the step that failed. */
export const getWalletRPCVersionAttempt =
  (versionService: ClientKey): Command =>
  async (dispatch, getState) => {
    dispatch({ type: "WALLETRPCVERSION_ATTEMPT" });
    const requiredVersion = requiredWalletRPCVersion(getState());
    let error: string | undefined;
    try {
      const response = await wallet.getVersionResponse(versionService);
      dispatch({ type: "WALLETRPCVERSION_SUCCESS", getWalletRPCVersionResponse: response });
      const walletVersion = response.versionString;
      wallet.grpcVersionsDetermined({ requiredVersion, walletVersion });
      error = mismatch(requiredVersion, walletVersion);
      if (!error) {
        await dispatch(loaderRequest());
        await dispatch(getWalletSeedService());
        return;
      }
    } catch (failure) {
      dispatch({ type: "WALLETRPCVERSION_FAILED", error: failure });
      throw failure;
    }
    dispatch({ type: "VERSION_NOT_VALID", error });
    dispatch(push("/invalidRPCVersion"));
    throw error;
  };

export const getVersionServiceAttempt = (): Command<true> => async (dispatch, getState) => {
  dispatch({ type: "GETVERSIONSERVICE_ATTEMPT" });
  try {
    const versionService = await wallet.getVersionService(...connectionOf(getState()));
    dispatch({ type: "GETVERSIONSERVICE_SUCCESS", versionService });
    await dispatch(getWalletRPCVersionAttempt(versionService));
    return true;
  } catch (error) {
    dispatch({ type: "GETVERSIONSERVICE_FAILED", error });
    throw error;
  }
};
