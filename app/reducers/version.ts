/** Whether the wallet daemon's interface has a compatible version; checked whenever a wallet starts. */

import type { ClientKey, VersionResponse } from "#app/constants/records.ts";
import { errorText } from "#app/helpers/errors.ts";
import { type Bare, type Failure, none, type Rules, type StateOf, slice } from "./core/slice.ts";

/** Kept until the next wallet starts: the page about an incompatible version is shown after the daemon has stopped. */
const UNCHECKED = {
  versionInvalid: false,
  versionInvalidError: none<string>(),
  getWalletRPCVersionResponse: none<VersionResponse>(),
};

/**
 * The result of the check is in the application group, which survives the start of a session, so
 * `SESSION_OPENED` has to reset it explicitly. The errors of the single requests belong to the
 * wallet. The cast on `getVersionServiceError` is needed because an attempt sets it to undefined,
 * which the type of a plain string would not allow.
 */
const fields = {
  application: { requiredVersion: "10.0.0", ...UNCHECKED },
  wallet: {
    versionService: none<ClientKey>(),
    getVersionServiceError: "" as string | undefined,
    getWalletRPCVersionError: none<string>(),
  },
};

export type VersionState = StateOf<typeof fields>;

export type VersionPayloads = {
  SESSION_OPENED: Bare;
  GETVERSIONSERVICE_ATTEMPT: Bare;
  GETVERSIONSERVICE_FAILED: Failure;
  GETVERSIONSERVICE_SUCCESS: { versionService: ClientKey };
  WALLETRPCVERSION_ATTEMPT: Bare;
  WALLETRPCVERSION_FAILED: Failure;
  WALLETRPCVERSION_SUCCESS: { getWalletRPCVersionResponse: VersionResponse };
  VERSION_NOT_VALID: Failure;
};

export const version = slice(fields, {
  SESSION_OPENED: UNCHECKED,
  GETVERSIONSERVICE_ATTEMPT: { getVersionServiceError: undefined },
  GETVERSIONSERVICE_FAILED: ({ error }) => ({ getVersionServiceError: errorText(error) }),
  // A new service also clears the error of the version request, since that error came from an
  // earlier service.
  GETVERSIONSERVICE_SUCCESS: ({ versionService }) => ({ versionService, getWalletRPCVersionError: undefined }),
  WALLETRPCVERSION_ATTEMPT: { getWalletRPCVersionError: undefined },
  // A failed request says nothing about compatibility, so `versionInvalid` and the last response
  // stay as they are.
  WALLETRPCVERSION_FAILED: ({ error }) => ({ getWalletRPCVersionError: errorText(error) }),
  WALLETRPCVERSION_SUCCESS: ({ getWalletRPCVersionResponse }) => ({
    getWalletRPCVersionError: "",
    getWalletRPCVersionResponse,
  }),
  // Only this action marks the version as invalid. The response stays in the state, so the version
  // that was found can still be shown next to the error.
  VERSION_NOT_VALID: ({ error }) => ({ versionInvalid: true, versionInvalidError: errorText(error) }),
} satisfies Rules<VersionState, VersionPayloads>);
