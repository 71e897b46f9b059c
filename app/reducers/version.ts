/** Whether the wallet daemon speaks the version that the page needs; checked whenever a wallet starts. */
import type { ClientKey, VersionResponse } from "#app/constants/records.ts";
import { type Bare, errorText, type Failure, none, type Rules, type StateOf, slice } from "#app/store/slice.ts";

const fields = {
  application: { requiredVersion: "10.0.0" },
  wallet: {
    versionService: none<ClientKey>(),
    versionInvalid: false,
    versionInvalidError: none<string>(),
    getVersionServiceError: "" as string | undefined,
    getWalletRPCVersionError: none<string>(),
    getWalletRPCVersionResponse: none<VersionResponse>(),
  },
};

export type VersionState = StateOf<typeof fields>;

export type VersionPayloads = {
  GETVERSIONSERVICE_ATTEMPT: Bare;
  GETVERSIONSERVICE_FAILED: Failure;
  GETVERSIONSERVICE_SUCCESS: { versionService: ClientKey };
  WALLETRPCVERSION_ATTEMPT: Bare;
  WALLETRPCVERSION_FAILED: Failure;
  WALLETRPCVERSION_SUCCESS: { getWalletRPCVersionResponse: VersionResponse };
  VERSION_NOT_VALID: Failure;
};

export const version = slice(fields, {
  GETVERSIONSERVICE_ATTEMPT: { getVersionServiceError: undefined },
  GETVERSIONSERVICE_FAILED: ({ error }) => ({ getVersionServiceError: errorText(error) }),
  GETVERSIONSERVICE_SUCCESS: ({ versionService }) => ({ versionService, getWalletRPCVersionError: undefined }),
  WALLETRPCVERSION_ATTEMPT: { getWalletRPCVersionError: undefined },
  WALLETRPCVERSION_FAILED: ({ error }) => ({ getWalletRPCVersionError: errorText(error) }),
  WALLETRPCVERSION_SUCCESS: ({ getWalletRPCVersionResponse }) => ({
    getWalletRPCVersionError: "",
    getWalletRPCVersionResponse,
  }),
  VERSION_NOT_VALID: ({ error }) => ({ versionInvalid: true, versionInvalidError: errorText(error) }),
} satisfies Rules<VersionState, VersionPayloads>);
