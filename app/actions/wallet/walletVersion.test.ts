/*
 * Checks which daemon versions the wallet accepts, first through the comparison alone and then
 * through the whole command run on a store with a mocked bridge. The second part follows an
 * unusable version from the daemon's answer to the rejection, the page shown and the stored
 * errors.
 */
import { expect, it, vi } from "vitest";
import { configureStore, createPageHistory } from "#app/store/index.ts";
import { putBridge } from "#test/page/bridge.ts";
import { getVersionServiceAttempt, semverCompatible } from "./walletVersion.ts";

vi.mock("#app/bridge.ts", () => import("#test/page/bridge.ts"));

it.each([
  {
    required: "10.0.0",
    accepted: ["10.0.0", "10.0.7", "10.3.0", "10.10.0"],
    refused: ["9.9.9", "11.0.0", "10.0", "10.0.0.1", ""],
  },
  { required: "10.2.5", accepted: ["10.2.5", "10.3.0", "10.10.1"], refused: ["10.2.4", "10.1.9"] },
])("$required is satisfied by $accepted", ({ required, accepted, refused }) => {
  expect([...accepted, ...refused].filter((version) => semverCompatible(required, version))).toEqual(accepted);
});

it.each([
  { versionString: "", error: "Unable to obtain Vavidurid API version" },
  {
    versionString: "9.0.0",
    error:
      "API versions not compatible..  Quelmont requires 10.0.0 but wallet 9.0.0 does not satisfy the requirement. " +
      "Please check your installation, Quelmont and Vavidurid versions should match.",
  },
])(
  "shows both versions on the error page for '$versionString', and opens no service",
  async ({ versionString, error }) => {
    const getLoader = vi.fn();
    const told = vi.fn();
    putBridge({
      wallet: {
        getVaviduridGrpcKeyCert: () => new Uint8Array(),
        getVersionService: async () => "key",
        // Only versionString decides the outcome; the separate number fields stay at 9.0.0 even in
        // the case with the empty string.
        getVersionResponse: async () => ({
          versionString,
          major: 9,
          minor: 0,
          patch: 0,
          prerelease: "",
          buildMetadata: "",
        }),
        grpcVersionsDetermined: told,
        getLoader,
      },
    });
    const store = configureStore({}, createPageHistory());
    // The command throws the message itself and not an Error, so toBe can compare the plain text.
    await expect(store.dispatch(getVersionServiceAttempt())).rejects.toBe(error);
    expect(store.getState().router.location.pathname).toBe("/invalidRPCVersion");
    // The same text lands in two fields, because the outer command catches what the version check
    // throws, records it as its own failure and throws it on.
    expect(store.getState().version).toMatchObject({ versionInvalidError: error, getVersionServiceError: error });
    expect(told).toHaveBeenCalledWith({ requiredVersion: "10.0.0", walletVersion: versionString });
    expect(getLoader).not.toHaveBeenCalled();
  },
);
